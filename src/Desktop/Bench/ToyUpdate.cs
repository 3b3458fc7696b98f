using App.Figures.Connecting;
using App.Toys;
using AssetPacks;
using DeviceSdk.Devices;
using DeviceSdk.Manager;
using DeviceSdk.Messages;
using Engine.Content;
using Engine.Injection;
using Engine.Time;
using FigureSimulator.Figures;
using FigureSimulator.Hubs;

namespace Desktop.Bench;

/// <summary>
/// Gives toys new software, one at a time and in the same way as the app, and reports the progress. The app's own updates take
/// precedence, as the device manager sends only one image at a time.
/// </summary>
internal sealed class ToyUpdate : IDisposable
{
    private const double PatienceToConnect = 20, PatienceToLetGo = 10;

    /// <summary>The seconds without progress after which a toy counts as lost although its link stays.</summary>
    private const double LongestSilence = 30;
    private const int FirmwareSize = 120_000;
    private const string Taking = "Takes the new software", Stopped = "Stopped", Silent = "It does not answer";

    private static readonly ZEKORevision oldestFigureFirmware = new(5, 0, 0, 0), oldFigureFirmware = new(5, 1, 0, 0),
        newFigureFirmware = new(5, 1, 7, 0),
        oldHubFirmware = new(1, 0, 0, 0), newHubFirmware = new(1, 1, 0, 0);

    private IConnectionStateManager? app;
    private IZEKODeviceManager? manager; // null before the first update: the app decides when it needs Bluetooth
    private CancellationTokenSource? stopping; // null while no update runs
    private bool isSending;
    private double lastNews;

    /// <summary>Raised when the words or the progress have changed.</summary>
    public event Action? Changed;

    /// <summary>Whether an update of the bench or of the app is under way. Only one at a time can be.</summary>
    public bool IsRoadTaken =>
        ZEKODeviceManager.Instance is { FlashState: not DeviceFlashState.Idle } || App?.CurrentState == State.FlashingDevice;

    public bool IsRunning => stopping is not null;

    /// <summary>The toy that was updated last, or is being updated.</summary>
    public HubToy? Toy { get; private set; }
    public float Percent { get; private set; }
    public string Words { get; private set; } = "";
    public bool HasFailed { get; private set; }

    private IConnectionStateManager? App => app ??= Services.Current?.Find<IConnectionStateManager>();

    public void Dispose() => Stop();

    /// <summary>
    /// Puts a toy back to the software with which it left the factory. A second call gives a figure the firmware of the
    /// first ones.
    /// </summary>
    public static void MakeOld(HubToy toy)
    {
        toy.Firmware = toy is not Figure ? oldHubFirmware
            : toy.Firmware.Equals(oldFigureFirmware) ? oldestFigureFirmware
            : oldFigureFirmware;
        if (toy is not Figure figure || PackOf(figure.Kind) is not { } pack) return;
        var first = pack.Content.Keys.First().ToUInt32();
        figure.Versions = figure.Versions with { AssetPack = first, LastAttemptedAssetPack = first, ExpectedAssetPack = first };
    }

    /// <summary>What the figure's asset pack lacks, or all of it when it lacks nothing.</summary>
    public static byte[]? NewAssetPack(Figure figure) =>
        PackOf(figure.Kind) is not { } pack ? null
        : pack.GetOadUpdate(VersionModel.FromUInt32(figure.Versions.AssetPack), figure.Kind.TovanId)
            ?? pack.GetFullOad(figure.Kind.TovanId);

    public static byte[] NewFirmware(HubToy toy) =>
        toy is Figure ? FigureFirmware.Image(newFigureFirmware, FirmwareSize) : HubFirmware.Image(toy.Type, newHubFirmware, FirmwareSize);

    public async Task Start(HubToy toy, byte[] image)
    {
        if (IsRunning || IsRoadTaken) return;
        manager = ZEKODeviceManager.Instance ?? ZEKODeviceManager.Initialize();
        using var stop = stopping = new();
        var (wasSearching, wasLinked) = (manager.ScanState == DeviceManagerState.Scanning, IsLinked(manager, toy));
        if (app is not null) app.OnStateChanged += GiveWay;
        (Toy, Percent, HasFailed) = (toy, 0, false);
        Say("Is being connected");
        var isLinked = await Connect(manager, toy, stop.Token);
        if (stop.IsCancellationRequested) Fail(Stopped);
        else if (!isLinked) Fail(Silent);
        else await Send(manager, toy, image);

        if (!wasLinked) await LetGo(manager, toy);
        if (wasSearching || app?.CurrentState == State.Scanning) manager.Scan();
        else manager.StopScanning();
        if (app is not null) app.OnStateChanged -= GiveWay;
        stopping = null;
        Changed?.Invoke();
    }

    public void Stop()
    {
        stopping?.Cancel();
        Abort(Stopped);
    }

    private void GiveWay(State appState)
    {
        if (appState == State.FlashingDevice) Stop();
    }

    private static AssetPackModel? PackOf(FigureKind kind)
    {
        var version = VersionModel.FromUInt32(kind.AssetPack).ToShortString(useDashes: true);
        var file = Packaged.File($"AssetPack/{kind.Name}/{kind.Name}_AssetPack-{version}.bin");
        return file is not null && AssetPackModel.TryDeserialize(File.ReadAllBytes(file), out var pack) ? pack : null;
    }

    /// <summary>Null until the toy is in range, which is no fault here.</summary>
    private static IZEKODevice? Find(IZEKODeviceManager manager, HubToy toy) =>
        manager.Devices.FirstOrDefault(device => device.DeviceID == toy.Id);

    private static bool IsLinked(IZEKODeviceManager manager, HubToy toy) =>
        Find(manager, toy)?.State is DeviceState.Connecting or DeviceState.Interrogating or DeviceState.InterrogationFinished;

    /// <summary>Returns false if the toy does not answer in time, or if the update has been stopped.</summary>
    private static async Task<bool> Connect(IZEKODeviceManager manager, HubToy toy, CancellationToken stop)
    {
        var end = Clock.Now + PatienceToConnect;
        manager.Scan();
        while (Clock.Now < end && !stop.IsCancellationRequested)
        {
            var device = Find(manager, toy);
            if (device?.State == DeviceState.InterrogationFinished) return true;
            if (device?.State == DeviceState.DisconnectedAdvertising) manager.ConnectToDevice(device);
            await Frames.Delay(0.25);
        }
        return false;
    }

    /// <summary>
    /// Disconnects a toy that was connected only for its update: the app finds no figure that is connected already. A hub is first
    /// interrogated after its restart.
    /// </summary>
    private static async Task LetGo(IZEKODeviceManager manager, HubToy toy)
    {
        var end = Clock.Now + PatienceToLetGo;
        await Frames.Until(() => Find(manager, toy)?.State is not (DeviceState.Connecting or DeviceState.Interrogating)
            || Clock.Now > end);
        var isUsedByApp = Services.Current?.Find<IFigureModelManager>()?.IsDeviceConnected(toy.Id) ?? false;
        if (IsLinked(manager, toy) && !isUsedByApp) manager.DisconnectDevice(Find(manager, toy)!);
    }

    private async Task Send(IZEKODeviceManager manager, HubToy toy, byte[] image)
    {
        isSending = true;
        lastNews = Clock.Now;
        manager.OnDeviceFlashStateUpdated += HandleState;
        manager.OnDeviceFlashFailed += HandleFailure;
        manager.OnFlashProgressPercentageUpdated += HandleProgress;
        manager.FlashFirmware(toy.Id, FlashCompletionAction.AdvertiseAndAutoConnect, image, toy.Type.DeviceSystemType,
            toy.Type.SystemDeviceNumber, null);
        await Frames.Until(() => !isSending || manager.FlashState == DeviceFlashState.Flashing && Clock.Now - lastNews > LongestSilence);
        Abort(Silent);
    }

    /// <summary>Ends the transfer from this side; has no effect when it has ended already.</summary>
    private void Abort(string words)
    {
        if (!isSending) return;
        End();
        manager!.StopFirmwareUpgradeProcess();
        Fail(words);
    }

    /// <summary>Stops listening: later reports of the device manager are about updates by the app.</summary>
    private void End()
    {
        isSending = false;
        manager!.OnDeviceFlashStateUpdated -= HandleState;
        manager.OnDeviceFlashFailed -= HandleFailure;
        manager.OnFlashProgressPercentageUpdated -= HandleProgress;
    }

    private void HandleState(DeviceFlashState state)
    {
        lastNews = Clock.Now;
        switch (state)
        {
            case DeviceFlashState.WaitingToConnectToBootLoader or DeviceFlashState.ConnectingToBootLoader:
                Say("Restarts into its flash loader"); break;
            case DeviceFlashState.Flashing: Say(Taking); break;
            case DeviceFlashState.FlashingCompleted: Say("Updated"); break;
            case DeviceFlashState.WaitingForNewlyFlashedDeviceToAdvertise or DeviceFlashState.ConnectingToNewlyFlashedDevice:
                Say("Updated, and restarts"); break;
            case DeviceFlashState.Idle:
                End();
                if (Words == Taking) Fail("The link was lost");
                else Say("Updated");
                break;
        }
    }

    private void HandleFailure(FlashErrorCode code, string message)
    {
        End();
        Fail(code switch
        {
            FlashErrorCode.TransferFailed => "It refuses the image",
            FlashErrorCode.DisconnectedDuringDownload => "The link was lost",
            FlashErrorCode.TransferCancelled => Stopped,
            FlashErrorCode.TimedOutConnectingToBootLoader or FlashErrorCode.TimeOutConnectingToFlashedDevice => Silent,
            _ => "The update failed",
        });
    }

    private void HandleProgress(float percent)
    {
        (Percent, lastNews) = (percent, Clock.Now);
        Changed?.Invoke();
    }

    private void Fail(string words)
    {
        HasFailed = true;
        Say(words);
    }

    private void Say(string words)
    {
        Words = words;
        Changed?.Invoke();
    }
}
