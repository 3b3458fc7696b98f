using System.Collections;
using DeviceSdk.Devices;
using DeviceSdk.FirmwareUpgrade;
using DeviceSdk.Hubs;
using DeviceSdk.Messages;
using Engine.Time;

namespace DeviceSdk.Manager;

// One firmware upgrade at a time, from its request to its end.
public sealed partial class ZEKODeviceManager
{
    private IFirmwareUpgradeProcess? firmwareUpgradeProcess;
    private Routine? upgradeStart; // while a hub needs a moment before its process can begin
    private AbstractZEKODevice? upgradedDevice;

    public event Action<DeviceFlashState>? OnDeviceFlashStateUpdated;
    public event Action<FlashErrorCode, string>? OnDeviceFlashFailed;
    public event Action<float>? OnFlashProgressPercentageUpdated;
    public event Action<IFirmwareUpgradeProcess, int>? OnSizeOfFlashFileUpdated;

    /// <summary>Without it every upgrade fails.</summary>
    public IFirmwareUpgradeProcesses? UpgradeProcesses { get; set; }

    public IFirmwareUpgradeProcess? GetFlashProcess() => firmwareUpgradeProcess;
    public DeviceFlashState FlashState => firmwareUpgradeProcess?.FlashState ?? DeviceFlashState.Idle;
    private bool IsUpgradeStarting => upgradeStart is not null;

    public void FlashFirmware(
        string deviceID, FlashCompletionAction completionAction, byte[]? firmware,
        DeviceSystemType imageSystemType, int imageSystemDeviceNumber, Action<IFirmwareUpgradeProcess>? onCompletion)
    {
        if (firmware is not { Length: > 0 })
        {
            log.Error("Firmware data is null or empty, ignoring call to start flashing");
            OnDeviceFlashFailed?.Invoke(FlashErrorCode.General, "Invalid firmware image data");
            return;
        }
        if (firmwareUpgradeProcess is not null) log.Warn($"FirmwareUpgradeProcess exists, currently in state: {FlashState}");
        if (IsUpgradeStarting || FlashState != DeviceFlashState.Idle)
        {
            log.Error("A firmware upgrade is already in progress.");
            if (OnDeviceFlashFailed is not { } listeners) return;
            listeners(FlashErrorCode.TransferCancelled,
                $"A firmware upgrade has state {FlashState}. Attempting to stop the existing process.");
            StopFirmwareUpgradeProcess();
            return;
        }
        if (deviceListTracker.FindZekoDevice(deviceID) is not { } device)
        {
            log.Error($"Can't flash unknown device: {deviceID}");
            OnDeviceFlashFailed?.Invoke(FlashErrorCode.General, $"The device \"{deviceID}\" cannot be found.");
            return;
        }
        log.Debug($"Starting firmware upgrade process with firmware image of size: {firmware.Length}");
        if (firmwareUpgradeProcess is not null) Forget();
        upgradedDevice = device;
        if (DeviceTypeGroup.OAD.Contains(device.DeviceType))
        {
            var (packets, window) = DeviceTypeGroup.AssetTransferParameters;
            device.SetNoAckParameters(packets, window);
            Begin(processes => processes.OverTheAir(device, firmware, Completed));
            return;
        }
        if (device.DeviceType == DeviceType.Hub65) device.SetNoAckParameters(10, 100);
        if (device is ZEKODevice { IsBootLoader: false } hub)
        {
            hub.SendMessage(new MessageHubAction(0, HubAction.VCC_PORT_CONTROL_OFF));
            upgradeStart = Routine.Start(BeginInAMoment());
        }
        else BeginThroughFlashLoader();

        IEnumerator BeginInAMoment()
        {
            yield return Wait.Seconds(1);
            BeginThroughFlashLoader();
        }

        void BeginThroughFlashLoader()
        {
            var imageType = new DeviceType(imageSystemType, imageSystemDeviceNumber);
            Begin(processes => processes.ThroughFlashLoader(device, firmware, imageType, completionAction, Completed));
        }

        void Begin(Func<IFirmwareUpgradeProcesses, IFirmwareUpgradeProcess> make)
        {
            upgradeStart = null;
            try
            {
                var process = make(UpgradeProcesses ?? throw new InvalidOperationException("Nothing here can upgrade devices."));
                firmwareUpgradeProcess = process;
                OnSizeOfFlashFileUpdated?.Invoke(process, firmware.Length);
                process.OnDeviceFlashStateUpdated += HandleFlashState;
                process.OnDeviceFlashFailed += HandleFlashFailure;
                process.OnFlashProgressPercentageUpdated += HandleFlashProgress;
                process.StartProcess();
            }
            catch (Exception error)
            {
                log.Error("Error encountered while flashing", error);
                var begun = firmwareUpgradeProcess;
                Forget();
                begun?.StopProcess(); // the error can be a listener's
                OnDeviceFlashFailed?.Invoke(FlashErrorCode.General, "Error encountered while flashing");
            }
        }

        void Completed(IFirmwareUpgradeProcess process)
        {
            if (process == firmwareUpgradeProcess) Forget();
            onCompletion?.Invoke(process);
        }
    }

    public void StopFirmwareUpgradeProcess()
    {
        if (firmwareUpgradeProcess is null && !IsUpgradeStarting)
        {
            log.Warn("Cannot stop non-existing firmwareUpgradeProcess");
            return;
        }
        log.Debug("StopFirmwareUpgradeProcess");
        upgradeStart?.Stop();
        upgradeStart = null;
        firmwareUpgradeProcess?.StopProcess();
        Forget();
        OnDeviceFlashFailed?.Invoke(FlashErrorCode.TransferCancelled, "Flashing process was cancelled from the application.");
    }

    private void HandleFlashState(IFirmwareUpgradeProcess process, DeviceFlashState state)
    {
        try { OnDeviceFlashStateUpdated?.Invoke(state); }
        finally
        {
            if (state == DeviceFlashState.Idle && process == firmwareUpgradeProcess) Forget();
        }
    }

    private void HandleFlashFailure(IFirmwareUpgradeProcess process, FlashErrorCode code, string message)
    {
        Forget();
        OnDeviceFlashFailed?.Invoke(code, message);
    }

    private void HandleFlashProgress(IFirmwareUpgradeProcess process, float percent) => OnFlashProgressPercentageUpdated?.Invoke(percent);

    /// <summary>
    /// Cleans up after an upgrade, however it has ended: its later reports are ignored, and ordinary commands go out at
    /// their usual pace.
    /// </summary>
    private void Forget()
    {
        if (firmwareUpgradeProcess is { } process)
        {
            process.OnDeviceFlashStateUpdated -= HandleFlashState;
            process.OnDeviceFlashFailed -= HandleFlashFailure;
            process.OnFlashProgressPercentageUpdated -= HandleFlashProgress;
        }
        firmwareUpgradeProcess = null;
        if (upgradedDevice is null) return;
        var (packets, window) = DeviceTypeGroup.RegularParameters;
        upgradedDevice.SetNoAckParameters(packets, window);
        upgradedDevice = null;
    }
}
