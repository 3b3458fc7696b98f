using System.Collections;
using DeviceSdk.BootloaderMessages;
using DeviceSdk.Devices;
using DeviceSdk.Hubs;
using Engine.Time;
using Foundation.Logging;
using static DeviceSdk.Devices.DeviceFlashState;
using static DeviceSdk.Devices.FlashErrorCode;

namespace DeviceSdk.FirmwareUpgrade;

/// <summary>
/// Puts firmware on a hub: lets it restart into its flash loader, finds it again, erases, programs and verifies, and
/// starts the new firmware. One object serves one upgrade; whatever fails leaves the hub where it is.
/// </summary>
public sealed partial class FirmwareUpgradeProcess : IFirmwareUpgradeProcess
{
    public const double REAPPEAR_PATIENCE_SECONDS = 65;
    public const double CONNECT_PATIENCE_SECONDS = 10;
    public const double INTERROGATE_PATIENCE_SECONDS = 20;
    private const double CHECK_PERIOD_SECONDS = 0.1;

    private static readonly ILog log = LogManager.GetLogger<FirmwareUpgradeProcess>();

    private readonly IZEKODeviceManager manager;
    private readonly string originalDeviceID;
    private readonly DeviceType originalType, imageType;
    private readonly byte[] firmwareData;
    private readonly FlashCompletionAction completionAction;
    private readonly Action<IFirmwareUpgradeProcess>? onCompletion;
    private readonly DateTime startTime = Clock.UtcNow;

    private Routine? routine;
    private IZEKODevice device;
    private V3BootloaderDevice? flashLoaderDevice;
    private IZEKODevice? lastAppearedDevice;
    private string? originalDeviceName;
    private int? originalDeviceNetworkID;
    private DeviceFlashState _flashState = Idle;
    private bool seekingFlashloader, isOver;

    public FirmwareUpgradeProcess(
        IZEKODeviceManager manager, IZEKODevice device, byte[] firmwareData, DeviceType imageType, FlashCompletionAction completionAction,
        Action<IFirmwareUpgradeProcess>? onCompletion)
    {
        this.manager = manager;
        this.device = device;
        this.firmwareData = firmwareData;
        this.imageType = imageType;
        this.onCompletion = onCompletion;
        (originalDeviceID, originalType) = (device.DeviceID, device.DeviceType);
        this.completionAction = SanitizeCompletionAction(completionAction);
    }

    public event Action<IFirmwareUpgradeProcess, DeviceFlashState>? OnDeviceFlashStateUpdated;
    public event Action<IFirmwareUpgradeProcess, FlashErrorCode, string>? OnDeviceFlashFailed;
    public event Action<IFirmwareUpgradeProcess, float>? OnFlashProgressPercentageUpdated;

    public DeviceFlashState FlashState
    {
        get => _flashState;
        private set
        {
            _flashState = value;
            OnDeviceFlashStateUpdated?.Invoke(this, value);
        }
    }

    public void StartProcess() => routine = Routine.Start(Run());

    public void StopProcess()
    {
        routine?.Stop();
        CleanAndWrapUp();
    }

    private static bool IsConnected(IZEKODevice device) => device.State is DeviceState.Interrogating or DeviceState.InterrogationFinished;

    private FlashCompletionAction SanitizeCompletionAction(FlashCompletionAction wanted)
    {
        if (wanted == FlashCompletionAction.TurnOff) return wanted;
        if (wanted != FlashCompletionAction.AdvertiseAndAutoConnect) return FlashCompletionAction.AdvertiseNewImage;
        if (!device.IsBootLoader) return wanted;
        log.Warn("Device to flash is already in bootloader mode, so we can't autoconnect to it after restart. " +
            "Will use AdvertiseNewImage instead of AdvertiseAndAutoConnect.");
        return FlashCompletionAction.AdvertiseNewImage;
    }

    private IEnumerator Run()
    {
        manager.OnDeviceStateUpdated += DeviceStateUpdated;
        var steps = SafeEnumerator.Create(new FlattenedEnumerator(ProcessMain()), HandleFailure);
        while (steps.MoveNext()) yield return steps.Current;
        CleanAndWrapUp();
    }

    private IEnumerator ProcessMain()
    {
        yield return GetOriginalDeviceInfo();
        log.Debug("Flashing process: Got necessary device info.");
        yield return EnsureConnectedToAFlashloaderDevice();
        log.Debug("Flashing process: Ensured that we're connected to a bootloader device.");
        yield return SendImage();
        log.Debug("Flashing process: Image sent.");
        yield return PerformCompletionAction();
        log.Debug("Flashing process: Completion action is done.");
    }

    private IEnumerator GetOriginalDeviceInfo()
    {
        if (completionAction != FlashCompletionAction.AdvertiseAndAutoConnect) yield break;
        yield return Await(INTERROGATE_PATIENCE_SECONDS, () => device.State == DeviceState.InterrogationFinished, General,
            "Timeout (interrogating)");
        originalDeviceName = device.DeviceName;
        if (device.LastConnectedNetworkId >= 0) originalDeviceNetworkID = device.LastConnectedNetworkId;
    }

    private IEnumerator EnsureConnectedToAFlashloaderDevice()
    {
        if (!IsConnected(device)) throw new FlashingException(General, "Must be connected to the device");
        if (device is V3BootloaderDevice already) flashLoaderDevice = already;
        else
        {
            if (device is not ZEKODevice hub) throw new FlashingException(General, "Device is of a unrecognized type.");
            hub.RequestToGoIntoFlashLoaderMode();
            FlashState = WaitingToConnectToBootLoader;
            yield return FindDevice<V3BootloaderDevice>(TimedOutConnectingToBootLoader,
                "Timed out waiting to discover device in flash loader mode.");
            FlashState = ConnectingToBootLoader;
            flashLoaderDevice = (V3BootloaderDevice)device;
            yield return ConnectToDevice(TimedOutConnectingToBootLoader, "Timed out connecting to device in flash loader mode.");
        }
        FlashState = ConnectedToBootLoader;
    }

    private IEnumerator PerformCompletionAction()
    {
        if (completionAction == FlashCompletionAction.TurnOff)
        {
            flashLoaderDevice!.SendMessage(new Disconnect());
            yield break;
        }
        flashLoaderDevice!.SendMessage(new StartAppReq());
        if (completionAction != FlashCompletionAction.AdvertiseAndAutoConnect) yield break;

        FlashState = WaitingForNewlyFlashedDeviceToAdvertise;
        yield return FindDevice<ZEKODevice>(TimeOutConnectingToFlashedDevice, "Timed out waiting to discover upgraded device.");
        FlashState = ConnectingToNewlyFlashedDevice;
        yield return ConnectToDevice(TimeOutConnectingToFlashedDevice, "Timed out connecting to upgraded device.");
        log.Debug("Restoring device properties");
        if (originalDeviceName is { } name) device.UpdateDeviceName(name);
        if (originalDeviceNetworkID is { } network) device.SetConnectedNetworkID(network);
    }

    /// <summary>Waits until the device reappears as a <typeparamref name="T"/>, and continues with that.</summary>
    private IEnumerator FindDevice<T>(FlashErrorCode code, string message) where T : IZEKODevice
    {
        seekingFlashloader = typeof(T) == typeof(V3BootloaderDevice);
        manager.Scan();
        yield return Await(REAPPEAR_PATIENCE_SECONDS, () => lastAppearedDevice is T, code, message);
        device = lastAppearedDevice!;
        log.Info($"Refound device: {device} id={device.DeviceID} type={device.SystemType}#{device.SystemDeviceNumber}");
        manager.StopScanning();
    }

    private IEnumerator ConnectToDevice(FlashErrorCode code, string message)
    {
        manager.ConnectToDevice(device);
        yield return Await(CONNECT_PATIENCE_SECONDS, () => IsConnected(device), code, message);
    }

    /// <summary>
    /// Waits for the condition, or throws. The time counts first: a condition that only comes true at its end is too late.
    /// </summary>
    private static IEnumerator Await(
        double patience, Func<bool> condition, FlashErrorCode code, string message, double checkPeriod = CHECK_PERIOD_SECONDS)
    {
        var end = Clock.Now + patience;
        while (!condition())
        {
            yield return Wait.RealSeconds(checkPeriod);
            if (Clock.Now >= end) throw new FlashingException(code, message);
        }
    }

    /// <summary>Watches for the reappearance of the device, and for its loss during the transfer.</summary>
    private void DeviceStateUpdated(IZEKODevice changed, DeviceState oldState, DeviceState newState)
    {
        log.Debug($"Device state updated, new state: {newState}");
        if (newState == DeviceState.DisconnectedNotAdvertising)
        {
            if (changed != flashLoaderDevice || FlashState != Flashing) return;
            log.Debug("Device was disconnected while flashing. Stopping process and cleaning up.");
            StopProcess();
            return;
        }
        if (IsConnected(changed)) return;
        var name = $"The device {changed}/{changed.GetType().Name}";
        if (changed.DeviceType != originalType) log.Debug($"{name} has appeared, but has wrong system type.");
        else if (changed.IsBootLoader != seekingFlashloader)
            log.Debug($"{name} has appeared, but does not have the type we're interested in.");
        else if (changed.IsBootLoader || changed.DeviceID == originalDeviceID)
        {
            log.Info($"{name} has appeared.");
            lastAppearedDevice = changed;
        }
    }

    private void HandleFailure(Exception error)
    {
        if (error is FlashingException expected)
        {
            log.Warn($"Flashing failed: {expected.Message}");
            Report(expected.ErrorCode, expected.Message);
            return;
        }
        log.Error($"Flashing process crashed: {error.Message}\nTrace: {error.StackTrace}");
        Report(General, "Error encountered while flashing");

        // A listener that fails must not keep the upgrade from ending.
        void Report(FlashErrorCode code, string message) => Guard.Run(() => OnDeviceFlashFailed?.Invoke(this, code, message));
    }

    private void CleanAndWrapUp()
    {
        if (isOver) return;
        isOver = true;
        StopListening();
        manager.OnDeviceStateUpdated -= DeviceStateUpdated;
        Guard.Run(() => FlashState = Idle);
        log.Info($"Firmware upgrade total duration: {(Clock.UtcNow - startTime).TotalMilliseconds:F0}ms");
        onCompletion?.Invoke(this);
    }

    /// <summary>A failure that ends an upgrade.</summary>
    public sealed class FlashingException(FlashErrorCode errorCode, string message) : Exception(message)
    {
        public FlashErrorCode ErrorCode { get; } = errorCode;
    }
}
