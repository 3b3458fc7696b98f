using App.Figures.Connecting;
using AssetPacks;
using DeviceSdk.Devices;
using DeviceSdk.FirmwareUpgrade;
using DeviceSdk.Manager;
using Engine.Content;
using Engine.Injection;
using Engine.Time;
using FigureSimulator.Figures;
using FigureSimulator.Hubs;

namespace Desktop.Bench;

/// <summary>Gives toys new software, one at a time and in the same way as the app, and reports the progress.</summary>
internal sealed class ToyUpdate : IDisposable
{
    private const double PatienceToConnect = 20;
    private const int FirmwareSize = 120_000;
    private const string Taking = "Takes the new software";

    private static readonly ZEKORevision oldestFigureFirmware = new(5, 0, 0, 0), oldFigureFirmware = new(5, 1, 0, 0),
        newFigureFirmware = new(5, 1, 7, 0),
        oldHubFirmware = new(1, 0, 0, 0), newHubFirmware = new(1, 1, 0, 0);

    private IZEKODeviceManager? manager; // null before the first update: the app decides when it needs Bluetooth
    private CancellationTokenSource? connecting;
    private bool isAboutToBegin; // hubs take a moment

    /// <summary>Raised when the words or the progress have changed.</summary>
    public event Action? Changed;

    /// <summary>Whether an image is being sent, by the bench or by the app. Only one at a time can be.</summary>
    public static bool IsRoadTaken => ZEKODeviceManager.Instance is { FlashState: not DeviceFlashState.Idle };

    public bool IsRunning => connecting is not null || isAboutToBegin || manager is { FlashState: not DeviceFlashState.Idle };

    /// <summary>The toy that was updated last, or is being updated.</summary>
    public HubToy? Toy { get; private set; }
    public float Percent { get; private set; }
    public string Words { get; private set; } = "";
    public bool HasFailed { get; private set; }

    public void Dispose()
    {
        connecting?.Cancel();
        if (manager is null) return;
        manager.OnDeviceFlashStateUpdated -= HandleState;
        manager.OnDeviceFlashFailed -= HandleFailure;
        manager.OnFlashProgressPercentageUpdated -= HandleProgress;
    }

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
        if (IsRunning || Services.Current?.Find<IConnectionStateManager>()?.CurrentState == State.FlashingDevice) return;
        var road = manager ??= Listen();
        using var stop = connecting = new();
        (Toy, Percent, HasFailed) = (toy, 0, false);
        Say("Is being connected");
        var device = await Connect(road, toy, stop.Token);
        connecting = null;
        isAboutToBegin = device is not null && !stop.IsCancellationRequested;
        if (stop.IsCancellationRequested) Fail("Stopped");
        else if (device is null) Fail("It does not answer");
        else road.FlashFirmware(toy.Id, FlashCompletionAction.AdvertiseAndAutoConnect, image, toy.Type.DeviceSystemType,
            toy.Type.SystemDeviceNumber, null);
    }

    public void Stop()
    {
        if (connecting is not null) connecting.Cancel();
        else if (IsRunning) manager!.StopFirmwareUpgradeProcess();
    }

    private IZEKODeviceManager Listen()
    {
        var found = ZEKODeviceManager.Instance ?? ZEKODeviceManager.Initialize();
        found.OnDeviceFlashStateUpdated += HandleState;
        found.OnDeviceFlashFailed += HandleFailure;
        found.OnFlashProgressPercentageUpdated += HandleProgress;
        return found;
    }

    private static AssetPackModel? PackOf(FigureKind kind)
    {
        var version = VersionModel.FromUInt32(kind.AssetPack).ToShortString(useDashes: true);
        var file = Packaged.File($"AssetPack/{kind.Name}/{kind.Name}_AssetPack-{version}.bin");
        return file is not null && AssetPackModel.TryDeserialize(File.ReadAllBytes(file), out var pack) ? pack : null;
    }

    private static async Task<IZEKODevice?> Connect(IZEKODeviceManager manager, HubToy toy, CancellationToken stop)
    {
        var end = Clock.Now + PatienceToConnect;
        manager.Scan();
        while (Clock.Now < end && !stop.IsCancellationRequested)
        {
            var device = manager.Devices.FirstOrDefault(device => device.DeviceID == toy.Id);
            if (device?.State == DeviceState.InterrogationFinished) return device;
            if (device?.State == DeviceState.DisconnectedAdvertising) manager.ConnectToDevice(device);
            await Frames.Delay(0.25);
        }
        return null;
    }

    private void HandleState(DeviceFlashState state)
    {
        isAboutToBegin = false;
        switch (state)
        {
            case DeviceFlashState.WaitingToConnectToBootLoader or DeviceFlashState.ConnectingToBootLoader:
                Say("Restarts into its flash loader"); break;
            case DeviceFlashState.Flashing: Say(Taking); break;
            case DeviceFlashState.FlashingCompleted: Say("Updated"); break;
            case DeviceFlashState.WaitingForNewlyFlashedDeviceToAdvertise or DeviceFlashState.ConnectingToNewlyFlashedDevice:
                Say("Updated, and restarts"); break;
            case DeviceFlashState.Idle when Words == Taking: Fail("The link was lost"); break;
            case DeviceFlashState.Idle when !HasFailed: Say("Updated"); break;
        }
    }

    private void HandleFailure(FlashErrorCode code, string message) => Fail(code switch
    {
        FlashErrorCode.TransferFailed => "It refuses the image",
        FlashErrorCode.DisconnectedDuringDownload => "The link was lost",
        FlashErrorCode.TransferCancelled => "Stopped",
        FlashErrorCode.TimedOutConnectingToBootLoader or FlashErrorCode.TimeOutConnectingToFlashedDevice => "It does not answer",
        _ => "The update failed",
    });

    private void HandleProgress(float percent)
    {
        Percent = percent;
        Changed?.Invoke();
    }

    private void Fail(string words)
    {
        (HasFailed, isAboutToBegin) = (true, false);
        Say(words);
    }

    private void Say(string words)
    {
        Words = words;
        Changed?.Invoke();
    }
}
