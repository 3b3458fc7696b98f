using Bridges.Bluetooth;
using DeviceSdk.Devices;
using DeviceSdk.Hubs;
using DeviceSdk.OverTheAir;
using Engine;
using Engine.Time;
using Foundation.Logging;

namespace DeviceSdk.FirmwareUpgrade;

/// <summary>Puts one image, firmware or asset pack, on a device that takes it over the air.</summary>
public sealed class OADFirmwareUpgradeProcess(
    AbstractZEKODevice device, IOADClient oadClient, byte[] firmwareData, Action<IFirmwareUpgradeProcess>? onCompletion)
    : IFirmwareUpgradeProcess
{
    private const int LongMtu = 512, ShortMtu = 23;

    /// <summary>Every firmware image carries this pattern at this place; an asset pack does not.</summary>
    public const int PatternOffset = 156;
    public static readonly ReadOnlyMemory<byte> FirmwarePattern = Convert.FromHexString(
        "39FB021039FB021039FB021039FB021039FB021039FB021039FB021039FB021039FB021039FB021039FB021011FB0210FFFFFFFF");

    private static readonly ILog log = LogManager.GetLogger<OADFirmwareUpgradeProcess>();

    private DeviceFlashState flashState = DeviceFlashState.Idle;
    private OADBootLoaderTimer? bootLoaderTimer;
    private DateTime? startTime; // of the transfer
    private bool isOver;

    public enum UpdateStartMode
    {
        ViaRequestEnterBootMode = 0,
        ViaDirectOADMode = 1,
    }

    /// <summary>Raised at each setting, also when the mode stays the same.</summary>
    public static event Action<UpdateStartMode>? OnUpdateModeChanged;

    public event Action<IFirmwareUpgradeProcess, DeviceFlashState>? OnDeviceFlashStateUpdated;
    public event Action<IFirmwareUpgradeProcess, FlashErrorCode, string>? OnDeviceFlashFailed;
    public event Action<IFirmwareUpgradeProcess, float>? OnFlashProgressPercentageUpdated;

    /// <summary>Whether devices are first asked to enter their boot mode.</summary>
    public static UpdateStartMode UpdateMode
    {
        get;
        set
        {
            field = value;
            OnUpdateModeChanged?.Invoke(value);
        }
    } = UpdateStartMode.ViaDirectOADMode;

    public static OADTransferStats.StatsMode StatsMode { get; set; } = OADTransferStats.StatsMode.WindowCaptureOnly;

    static OADFirmwareUpgradeProcess() => StaticState.Cleared += Forget;

    public DeviceFlashState FlashState
    {
        get => flashState;
        private set
        {
            if (flashState == value) return;
            flashState = value;
            log.Debug($"FlashState changed: {value}");
            if (OnDeviceFlashStateUpdated is not { } listeners) return;
            log.Debug($"OnDeviceFlashStateUpdated: {value}");
            listeners(this, value);
        }
    }

    private static void Forget()
    {
        OnUpdateModeChanged = null;
        (UpdateMode, StatsMode) = (UpdateStartMode.ViaDirectOADMode, OADTransferStats.StatsMode.WindowCaptureOnly);
    }

    public static ImageDataType KindOf(ReadOnlySpan<byte> image) =>
        image.Length > PatternOffset && image[PatternOffset..].StartsWith(FirmwarePattern.Span)
            ? ImageDataType.Firmware
            : ImageDataType.Assetpack;

    public void StartProcess()
    {
        oadClient.OnProcessStateChanged += OadClientOnProcessStateChanged;
        oadClient.OnProgressUpdated += HandleProgress;
        FlashState = DeviceFlashState.Idle;
        FlashState = DeviceFlashState.ConnectingToBootLoader;
        if (device.ConnectionState != DeviceConnectionState.Connected)
        {
            FireError(OADClientState.PeripheralNotConnected); // no answer would ever come
            return;
        }
        FlashState = DeviceFlashState.ConnectedToBootLoader;
        if (UpdateMode == UpdateStartMode.ViaDirectOADMode || device.IsBootLoader || device is not ZEKODevice figure)
        {
            StartOADProcess();
            return;
        }
        device.OnDeviceWillGoIntoBootMode += HandleDeviceWillGoIntoBootMode;
        figure.RequestToGoIntoFlashLoaderMode();
        bootLoaderTimer = new(device, _ =>
        {
            log.Info("Timeout hit on getting response from bootloader, and hub expected to already be in bootloader mode " +
                "from a previous issued command. Starting OAD process.");
            StartAfterBootMode();
        });
    }

    public void StopProcess()
    {
        if (isOver) return;
        oadClient.CancelOAD();
        log.Debug($"OADFirmwareUpgradeProcess::HandleFlashingCancelled FlashState:{FlashState}");
        FireError(OADClientState.ImageTransferCancelled);
        log.Info($"Firmware process cancelled after duration: {MillisecondsSinceStart}ms");
    }

    private long MillisecondsSinceStart => startTime is { } begun ? (long)(Clock.UtcNow - begun).TotalMilliseconds : 0;

    private void HandleDeviceWillGoIntoBootMode(IZEKODevice announcer)
    {
        log.Debug("HandleDeviceWillGoIntoBootMode");
        oadClient.IsBootLoader = true;
        StartAfterBootMode();
    }

    private void StartAfterBootMode()
    {
        try { StartOADProcess(); }
        catch (Exception error)
        {
            // The error can be a listener's. The call that began the upgrade has returned, so the upgrade has to be ended here.
            EngineLog.Error(error, this);
            oadClient.CancelOAD();
            FireError(OADClientState.ImageTransferFailed);
        }
    }

    private void StartOADProcess()
    {
        StopWaitingForBootMode(); // a late announcement would begin a second transfer
        startTime = Clock.UtcNow;
        FlashState = DeviceFlashState.Flashing;
        oadClient.StatsMode = StatsMode;
        oadClient.RequestMTUSizeForTransfer += RequestLongMtu;
        oadClient.StartOAD(new OADImageReader(firmwareData), KindOf(firmwareData));
        log.Debug("StartOADProcess");
    }

    private void OadClientOnProcessStateChanged(IOADClient client, OADClientState clientState)
    {
        if (isOver) return;
        log.Debug($"OadClientOnProcessStateChanged state: {clientState}");
        switch (clientState)
        {
            case OADClientState.PeripheralNotConnected or OADClientState.OADServiceMissingOnPeripheral or OADClientState.HeaderFailed
                or OADClientState.ImageTransferFailed or OADClientState.CompleteFeedbackFailed or OADClientState.DisconnectedDuringDownload:
                FireError(clientState);
                break;
            case OADClientState.ImageTransferOK:
                OnFlashProgressPercentageUpdated?.Invoke(this, 100);
                break;
            case OADClientState.CompleteFeedbackOK:
                HandleFlashingComplete();
                if (client.State == OADClientState.CompleteFeedbackOK) client.HandleInterrogationCompleted(); // ready for the next image
                break;
            case OADClientState.OADCompleteIncludingDisconnect:
                HandleFlashingComplete(onCompletion);
                break;
            case OADClientState.ImageTransferCancelled when startTime is null || client.State != clientState:
                break; // about an earlier transfer, which was cancelled in the same frame
            case OADClientState.ImageTransferCancelled:
                throw new ArgumentOutOfRangeException(nameof(clientState), clientState, "Only this process cancels its transfer.");
        }
    }

    private void HandleProgress(IOADClient client, OADClientProgressValues progress) =>
        OnFlashProgressPercentageUpdated?.Invoke(this, progress.PercentProgress);

    private void HandleFlashingComplete(Action<IFirmwareUpgradeProcess>? completed = null)
    {
        // A listener that fails must not keep the others from hearing of the end.
        End();
        Guard.Run(() => FlashState = DeviceFlashState.FlashingCompleted);
        log.Info($"Firmware upgrade total duration: {MillisecondsSinceStart}ms");
        if (completed is not null) Guard.Run<IFirmwareUpgradeProcess>(completed, this);
        Guard.Run(() => FlashState = DeviceFlashState.Idle);
        log.Debug($"OADFirmwareUpgradeProcess::HandleFlashingComplete FlashState:{FlashState}");
    }

    private void FireError(OADClientState clientState)
    {
        var code = clientState switch
        {
            OADClientState.PeripheralNotConnected or OADClientState.OADServiceMissingOnPeripheral => FlashErrorCode.General,
            OADClientState.HeaderFailed or OADClientState.ImageTransferFailed or OADClientState.CompleteFeedbackFailed =>
                FlashErrorCode.TransferFailed,
            OADClientState.DisconnectedDuringDownload => FlashErrorCode.DisconnectedDuringDownload,
            OADClientState.ImageTransferCancelled => FlashErrorCode.TransferCancelled,
            _ => throw new ArgumentOutOfRangeException(nameof(clientState), clientState, "This is no failure."),
        };
        End();
        if (OnDeviceFlashFailed is { } listeners)
        {
            log.Debug($"Call OnDeviceFlashFailed with state: {clientState}");
            Guard.Run(() => listeners(this, code, $"Flashing of OAD device failed with: {clientState}"));
        }
        FlashState = DeviceFlashState.Idle;
    }

    /// <summary>Stops listening to the client: its later reports are about other transfers.</summary>
    private void End()
    {
        isOver = true;
        StopWaitingForBootMode();
        oadClient.OnProcessStateChanged -= OadClientOnProcessStateChanged;
        oadClient.OnProgressUpdated -= HandleProgress;
        oadClient.RequestMTUSizeForTransfer -= RequestLongMtu;
        device.RequestMTUSize(ShortMtu);
    }

    private void StopWaitingForBootMode()
    {
        device.OnDeviceWillGoIntoBootMode -= HandleDeviceWillGoIntoBootMode;
        bootLoaderTimer?.Stop();
        bootLoaderTimer = null;
    }

    private void RequestLongMtu() => device.RequestMTUSize(LongMtu);
}
