using App.Configuration;
using App.Counts;
using App.Data.UserData;
using App.Figures.Connecting;
using App.Toys;
using AssetPacks;
using DeviceSdk.Devices;
using DeviceSdk.Messages;
using Engine.Content;
using Engine.Time;
using Foundation.Logging;

namespace App.Figures.Updating;

/// <summary>Compares the versions of a connected figure with those included in the app, and asks the user before an update.</summary>
internal sealed class VersionStates
{
    private readonly IMoskLogger logger = new MoskLogger<VersionStates>();
    private readonly StateHandler states;
    private readonly FigureFlashConfig config;
    private readonly FigureRoom figures;
    private readonly Action<FigureFlashContainer> onFlashingRequired;

    /// <summary>The figures that have had too old a game engine in other firmware than the latest.</summary>
    private readonly HashSet<string> outdated = [];
    private IFigureModel? figure;

    /// <summary>Whether the user has been asked about the figure's update, and has not answered.</summary>
    private bool isAsked;

    public VersionStates(StateHandler states, FigureFlashConfig config, FigureRoom figures, Action onConnectionFailed,
        Action<FigureFlashContainer> onFlashingRequired)
    {
        (this.states, this.config, this.figures, this.onFlashingRequired) = (states, config, figures, onFlashingRequired);

        states.Configure(State.EnsuringDeviceVersions).SubstateOf(State.Connecting)
            .Permit(Command.CheckVersions, State.CheckingVersions)
            .OnEntryFrom(StateHandler.With<IFigureModel>(Command.EnsureDeviceVersions), linked =>
                Begin(linked, shouldRestore: figures.IsRestorationUnfinished(linked.DeviceID)))
            .OnEntryFrom(StateHandler.With<IFigureModel>(Command.RestoreDevice), connected => Begin(connected, shouldRestore: true))
            .OnExit(() =>
            {
                logger.Info("EnsureVersionsState.OnExit");
                figure?.EndFlashingProcess();
            });

        states.Configure(State.CheckingVersions).SubstateOf(State.EnsuringDeviceVersions)
            .Permit(Command.FlashDevice, State.FlashingDevice)
            .Permit(Command.ConnectServices, State.ConnectingServices)
            // A search may find the figure again, and the user is asked again.
            .InternalTransitionIf(Command.Activate, _ => isAsked, () => states.TryFire(Command.AwaitPermissions))
            .OnEntryFrom(StateHandler.With<IFigureModel>(Command.CheckVersions), Check)
            .OnExit(transition =>
            {
                logger.Debug("CheckVersionState.OnExit");
                figure!.OnDisconnect -= FigureDisconnected;
                if (transition.IsBrokenOff && !isAsked) onConnectionFailed();
            });
    }

    private void Begin(IFigureModel next, bool shouldRestore)
    {
        logger.Info("EnsureVersionsState.OnEntry");
        figure = next;
        figure.InitiateFlashingProcess(shouldRestore);
        states.TryFire(Command.CheckVersions, figure);
    }

    private void FigureDisconnected(IZEKODevice device) => states.TryFire(Command.Cancel);

    private void Check(IFigureModel figure)
    {
        logger.Debug("CheckVersionState.OnEntry");
        var isHere = states.Here();
        isAsked = false;
        var firmware = figure.Device.DeviceInfo?.FirmwareRevision ?? ZEKORevision.Empty;
        var hasWrongBackupFirmware = !(firmware >= config.BackupFirmwareRevision);
        var assetPackNeedsUpdateAfterFirmware = false;
        figure.OnDisconnect += FigureDisconnected;
        logger.Info(
            $"Firmware version: {firmware}. Latest firmware revision: {config.LatestFirmwareRevision}. "
            + $"Backup firmware revision: {config.BackupFirmwareRevision}");

        AddFirmware(figure, firmware, hasWrongBackupFirmware).Then(figure.TryActivateGameEngineService).Then(versions =>
        {
            if (!isHere()) return;
            StoreFigureInfo(figure);
            NoteEngine(figure, firmware, versions);
            if (firmware >= config.MinimumFirmwareRevisionForAssetPackUpgrades)
            {
                var payload = MakeAssetPackPayload(figure, versions);
                // The latest firmware follows the backup firmware, as for an older figure.
                hasWrongBackupFirmware |= payload is { Type: PayloadType.Firmware } && !figure.DeviceFlashingProcess.HasFirmwarePayload;
                figure.DeviceFlashingProcess.AddPayload(payload);
            }
            else assetPackNeedsUpdateAfterFirmware = NeedsFullPack(figure, versions) || NeedsNewerPack(figure, versions);
            if (assetPackNeedsUpdateAfterFirmware)
                logger.Debug("Asset pack update needed after firmware update, but not added to payload this time around.");
        }).Catch(error =>
        {
            // A figure with old firmware may not be able to report its versions; it gets new firmware.
            if (firmware >= config.MinimumFirmwareRevisionForAssetPackUpgrades) throw error;
            logger.Warning($"Failed activating game engine with error: {error.Message}");
        }).Then(() =>
        {
            if (!isHere()) return;
            if (figure.DeviceFlashingProcess.IsFlashingRequired) AskUser(figure, assetPackNeedsUpdateAfterFirmware, hasWrongBackupFirmware);
            else states.TryFire(Command.ConnectServices, figure);
        }).Catch(error =>
        {
            if (!isHere()) return;
            logger.Error("Failed to establish GameEngine", error);
            states.TryFire(Command.Cancel);
        });
    }

    private void AskUser(IFigureModel figure, bool assetPackNeedsUpdateAfterFirmware, bool hasWrongBackupFirmware)
    {
        isAsked = true;
        onFlashingRequired(new(
            figure, config, assetPackNeedsUpdateAfterFirmware, hasWrongBackupFirmware,
            () => states.TryFire(Command.FlashDevice, figure),
            shouldDisconnect =>
            {
                figures.EndRestoration(figure.DeviceID);
                states.TryFire(shouldDisconnect ? Command.Cancel : Command.CancelRestore);
            }));
    }

    /// <summary>
    /// Adds at most one firmware image: after the backup firmware, the latest one is installed during the next connection.
    /// </summary>
    private Promise AddFirmware(IFigureModel figure, ZEKORevision firmware, bool hasWrongBackupFirmware) => Promise.Resolved().Then(() =>
    {
        var isForced = DebugStateUtility.GetInstance().GetState(DebugStateUtility.FeatureFlipType.FORCE_FIRMWARE_UPDATE) != 0;
        if (isForced || hasWrongBackupFirmware) figure.DeviceFlashingProcess.AddPayload(MakeFirmwarePayload(config.BackupFirmwarePath));
        else if (!firmware.Equals(config.LatestFirmwareRevision))
            figure.DeviceFlashingProcess.AddPayload(MakeFirmwarePayload(config.FirmwarePath));
    });

    /// <summary>
    /// Notes whether even the latest firmware has too old a game engine for the figure, because a newer app has given it its games. The
    /// update would begin again for ever.
    /// </summary>
    private void NoteEngine(IFigureModel figure, ZEKORevision firmware, FigureVersionComposite versions)
    {
        if (!versions.NeedsNewerGameEngine) figures.ForgetUpdateInVain(figure.DeviceID);
        else if (!firmware.Equals(config.LatestFirmwareRevision)) outdated.Add(figure.DeviceID);
        else if (outdated.Contains(figure.DeviceID)) figures.NoteUpdateInVain(figure.DeviceID, firmware);
    }

    private static Payload MakeFirmwarePayload(string path) => new(PayloadType.Firmware, Read(path));

    private Payload? MakeAssetPackPayload(IFigureModel figure, FigureVersionComposite versions)
    {
        if (versions.NeedsNewerGameEngine && !figures.IsUpdatedInVain(figure.DeviceID, config.LatestFirmwareRevision))
            return MakeFirmwarePayload(config.BackupFirmwarePath);
        var needsFullPack = NeedsFullPack(figure, versions);
        if (!needsFullPack && !NeedsNewerPack(figure, versions)) return null;
        var (path, id) = (figure.FigureConstants.AssetPackPath, figure.FigureConstants.ByteId);
        if (!AssetPackModel.TryDeserialize(Read(path), out var pack)) throw new InvalidDataException($"Asset pack is not valid: {path}.");
        var image = needsFullPack ? pack!.GetFullOad(id) : pack!.GetOadUpdate(versions.AssetVersionNumber, id);
        return image is null ? null : new(PayloadType.AssetPack, image);
    }

    private static bool NeedsFullPack(IFigureModel figure, FigureVersionComposite versions) =>
        versions.IsAssetPackCorrupted || figure.DeviceFlashingProcess.ShouldRestore
        || versions.AssetVersionNumber < FigureConstants.FullAssetPackUpgradeCutoff
        || figure.FigureConstants.AssetPackVersion < versions.AssetVersionNumber;

    private static bool NeedsNewerPack(IFigureModel figure, FigureVersionComposite versions) =>
        figure.FigureConstants.AssetPackVersion > versions.AssetVersionNumber;

    private static byte[] Read(string path) =>
        File.ReadAllBytes(Packaged.File(path) ?? throw new FileNotFoundException("A figure's update is missing.", path));

    private void StoreFigureInfo(IFigureModel figure)
    {
        try
        {
            AnalyticsEventBus.DeviceConnectionSucceededEvent.Publish(figure.ForAnalytics());
            figures.AddFigureModelInfo(new(figure));
        }
        catch (Exception error) { logger.Info($"Failed to read and store figure info with exception: {error.Message}"); }
    }
}
