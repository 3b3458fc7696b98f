using System.Buffers.Binary;
using App.Toys.Levels;
using AssetPacks;
using DeviceSdk.Commands;
using DeviceSdk.Devices;
using DeviceSdk.Figures;
using DeviceSdk.Messages;
using DeviceSdk.Services;
using Engine.Time;
using Foundation.Logging;
using Foundation.Timing;

namespace App.Toys;

/// <summary>Access to the game engine of a figure: its versions, its events and its game modes.</summary>
public sealed class GameEngineServiceAccess(IFigureModel figureModel) : IZEKOMOSKGameEngineDelegate
{
    private const double DefaultTimeoutDuration = 2;
    private const int Interval = 1;
    private const string ReplayCommand = "01F0";
    private const byte StartGameMode = 1, EndGameMode = 2;

    /// <summary>The last service revision that reports only two versions; newer ones report five.</summary>
    private static readonly ZEKORevision LastWithShortRecord = new(1, 1, 0, 0);

    private readonly IMoskLogger logger = new MoskLogger<GameEngineServiceAccess>();
    private ZEKOMOSKGameEngine? gameEngineService;
    private Action<ZEKOValue>? versionsArrived;
    private bool tellsEvents;
    private int requestedReports;

    public event Action<FigureEgressEventWrapper>? OnGameEngineEgressEvent;

    /// <summary>Raised with whether the figure accepts the requested game mode.</summary>
    public event Action<bool>? OnGameModeUpdateEvent;

    /// <summary>The last reported versions; kept after the service is disconnected.</summary>
    public FigureVersionComposite? FigureVersions { get; private set; }
    public VersionModel? AssetPackVersion => FigureVersions?.AssetVersionNumber;
    public VersionModel? GameEngineVersion => FigureVersions?.GameEngineVersion;
    public bool IsReporting => requestedReports > 0;

    public Promise<FigureVersionComposite> TryActivate()
    {
        if (FigureVersions is { } known)
        {
            logger.Debug("GameEngineServiceAccess.TryActivate - Versions already exists... returning");
            return Promise<FigureVersionComposite>.Resolved(known);
        }
        var device = figureModel.Device;
        if (!DeviceTypeGroup.MOSK.Contains(device.DeviceType))
            return Promise<FigureVersionComposite>.Rejected(new ArgumentException($"Zeko device: {device.DeviceID} is not a MOSK device"));
        if (device.Services.OfType<ZEKOMOSKGameEngine>().FirstOrDefault() is not { } service)
            return Promise<FigureVersionComposite>
                .Rejected(new InvalidOperationException($"Unable to find game engine service for device: {device.DeviceID}"));
        gameEngineService = service;
        return FetchVersions(service).Then(versions =>
        {
            FigureVersions = versions;
            logger.Debug("FIGURE VERSIONS FOUND: ");
            logger.Debug($"GAME ENGINE VERSION: {versions.GameEngineVersion}");
            logger.Debug($"ASSET PACK VERSION: {versions.AssetVersionNumber}");
            logger.Debug($"ASSET PACK CORRUPTED?: {versions.IsAssetPackCorrupted}");
            logger.Debug($"GAME ENGINE EXPECTS NEWER GAME ENGINE?: {versions.GameExpectsNewerGameEngine}");
            logger.Debug($"ASSET VERSION NUMBER EXPECTED BY GAME ENGINE: {versions.AssetVersionNumberExpectedByGame}");
            return versions;
        });
    }

    /// <summary>Starts the events. Further calls have no effect.</summary>
    public void ActivateEventMode()
    {
        if (gameEngineService is null)
            throw new InvalidOperationException("GameEngineServiceAccess is not activated, call TryActivate first");
        SetMode(gameEngineService, ZEKOMOSKGameEngineMode.EVENTS);
        gameEngineService.RegisterDelegate(this);
        tellsEvents = true;
    }

    /// <summary>Makes the figure report its whole state again. Resolves after the last event.</summary>
    public Promise RequestOnConnectEvents()
    {
        var told = new Promise();
        requestedReports++;
        OnGameEngineEgressEvent += Listen;
        SendRaw(ReplayCommand);
        PromiseTimerAccessor.Timeout(DefaultTimeoutDuration, told.Reject,
            "Never received last game engine event used as confirmation of successful request");
        return told.Finally(() =>
        {
            requestedReports--;
            OnGameEngineEgressEvent -= Listen;
        });

        void Listen(FigureEgressEventWrapper happened)
        {
            if (happened.IsGameEngineReadyEvent) told.Resolve();
        }
    }

    public Promise<bool> RequestStartGameMode(GameModeEventData gameMode)
    {
        logger.Info($"Request StartGameMode: {gameMode}");
        var answer = new Promise<bool>();
        OnGameModeUpdateEvent += answer.Resolve;
        SendRaw(BuildHexStringCommand((byte)EventSystemType.AppGameModeCommonIngress, StartGameMode, (ushort)gameMode.GameModeActiveHex));
        PromiseTimerAccessor.Timeout(DefaultTimeoutDuration, answer.Reject, "Never received game mode update response");
        return answer.Finally(() => OnGameModeUpdateEvent -= answer.Resolve);
    }

    public void EndCurrentGameMode()
    {
        logger.Info("Request EndGameMode");
        SendRaw(BuildHexStringCommand((byte)EventSystemType.AppGameModeCommonIngress, EndGameMode, 0));
    }

    public void Deactivate()
    {
        logger.Info("GameEngineService deactivated");
        tellsEvents = false;
        if (gameEngineService is not { } service) return;
        gameEngineService = null;
        service.UnregisterDelegate(this);
        service.UpdateInputFormat(service.DefaultInputFormat);
    }

    /// <summary>Encodes a command: the descriptor comes before the type, and the value is big-endian.</summary>
    public static string BuildHexStringCommand(byte type, byte descriptor, ushort value) =>
        Convert.ToHexString([descriptor, type, (byte)(value >> 8), (byte)value]);

    void IZEKOMOSKGameEngineDelegate.DidUpdateChallenges(ZEKOMOSKGameEngine gameEngine, ZEKOValue? oldChallenges, ZEKOValue newChallenges)
    {
    }

    void IZEKOMOSKGameEngineDelegate.DidUpdateVersions(ZEKOMOSKGameEngine gameEngine, ZEKOValue? oldAssets, ZEKOValue newAssets)
    {
        logger.Debug($"Assets updated. Old: {Hex(oldAssets)} New: {Hex(newAssets)}");
        versionsArrived?.Invoke(newAssets);
    }

    void IZEKOMOSKGameEngineDelegate.DidUpdateEvents(ZEKOMOSKGameEngine gameEngine, ZEKOValue? oldEvents, ZEKOValue newEvents)
    {
        if (!tellsEvents) return;
        if (FigureEgressEventWrapper.Read(newEvents.RawData.Span) is { } happened) UpdateFigureModel(happened);
        else logger.Warning($"Half an event of a figure: {Hex(newEvents)}");
    }

    private void UpdateFigureModel(FigureEgressEventWrapper happened)
    {
        if (happened is { SystemType: EventSystemType.AppGameModeCommonEgress, Descriptor: (int)AppGameModeCommonEgressDescriptors.Ready })
            OnGameModeUpdateEvent?.Invoke((ushort)happened.Value != GameModeConstants.GameModeRequestRejected);
        OnGameEngineEgressEvent?.Invoke(happened);
    }

    private Promise<FigureVersionComposite> FetchVersions(ZEKOMOSKGameEngine service)
    {
        var fetched = new Promise<FigureVersionComposite>();
        versionsArrived = value =>
        {
            try { fetched.Resolve(ParseVersions(value.RawData.Span, service.ConnectInfo.HardwareRevision)); }
            catch (ArgumentOutOfRangeException error)
            {
                logger.Error("EXCEPTION triggered: Failed to read version information", error);
                fetched.Reject(error);
            }
        };
        service.RegisterDelegate(this);
        SetMode(service, ZEKOMOSKGameEngineMode.VERS);
        service.SendReadValueRequest();
        PromiseTimerAccessor.Timeout(DefaultTimeoutDuration, fetched.Reject, "Never received figure versions");
        return fetched.Finally(() => versionsArrived = null);
    }

    /// <param name="revision">The revision of the figure's game engine port.</param>
    internal static FigureVersionComposite ParseVersions(ReadOnlySpan<byte> record, ZEKORevision revision)
    {
        var current = VersionModel.FromUInt32(BinaryPrimitives.ReadUInt32LittleEndian(record));
        var attempted = VersionModel.FromUInt32(BinaryPrimitives.ReadUInt32LittleEndian(record[4..]));
        if (revision <= LastWithShortRecord)
            return new(current, attempted, FigureVersionComposite.InvalidVersion, FigureVersionComposite.InvalidVersion,
                FigureVersionComposite.InvalidVersion);
        return new(current, attempted, VersionModel.FromUInt32(BinaryPrimitives.ReadUInt32LittleEndian(record[8..])),
            VersionModel.FromUInt16(BinaryPrimitives.ReadUInt16LittleEndian(record[12..])),
            VersionModel.FromUInt16(BinaryPrimitives.ReadUInt16LittleEndian(record[14..])));
    }

    private static void SetMode(ZEKOMOSKGameEngine service, ZEKOMOSKGameEngineMode mode) => service.UpdateInputFormat(new(
        service.ConnectInfo.PortID, service.ioType, (int)mode, Interval, ZEKOInputFormat.InputFormatUnit.ZEInputFormatUnitRaw,
        NotificationsEnabled: true));

    private static string Hex(ZEKOValue? value) => value is null ? "" : Convert.ToHexString(value.RawData.Span);

    private void SendRaw(string hexDataString)
    {
        if (gameEngineService is null) return;
        const int mode = (int)ZEKOMOSKGameEngineMode.EVENTS;
        logger.Debug($"Sending command: {hexDataString} mode: {mode} to figure");
        gameEngineService.SendCommand(new WriteDataDirectForModeCommand
        {
            HexDataString = hexDataString,
            Mode = mode,
            RequestFeedback = false,
        });
    }
}
