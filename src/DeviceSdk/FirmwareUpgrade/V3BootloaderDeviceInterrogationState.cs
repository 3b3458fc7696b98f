using System.Text;
using DeviceSdk.BootloaderMessages;
using DeviceSdk.Devices;
using DeviceSdk.Hubs.Interrogation;
using Foundation.Logging;

namespace DeviceSdk.FirmwareUpgrade;

/// <summary>Asks a flash loader for its properties. It can be used whether it answers or not.</summary>
internal sealed class V3BootloaderDeviceInterrogationState
{
    private static readonly ILog log = LogManager.GetLogger<V3BootloaderDeviceInterrogationState>();

    private readonly V3BootloaderPropertyInterrogator propertyInterrogator;
    private readonly Action onComplete;
    private ConnectInterrogationTimer? interrogationTimer;

    public V3BootloaderDeviceInterrogationState(V3BootloaderDevice device, IZEKODeviceConfig config, Action onComplete)
    {
        this.onComplete = onComplete;
        interrogationTimer = new(() => true, Finish, config);
        propertyInterrogator = new(device, () => interrogationTimer?.MinorProgressTick(), _ =>
        {
            device.DidGetAllHubProperties();
            interrogationTimer?.GotHubProperties();
        });
        log.Debug($"BootloaderDeviceInterrogationState created for {device.DeviceID}");
    }

    public bool IsOver => interrogationTimer is null;

    public void HandleMessage(GetInfoResp reply) => propertyInterrogator.CheckOff(V3BootloaderPropertyInterrogator.GET_INFO);
    public void DidDisconnect() => interrogationTimer?.Cancel();

    private void Finish(bool success)
    {
        interrogationTimer = null;
        if (!success)
        {
            var missing = new StringBuilder();
            propertyInterrogator.ReportMissing(missing);
            log.Debug($"Missing in boot loader interrogation: {missing}");
        }
        onComplete();
    }
}

internal sealed class V3BootloaderPropertyInterrogator : CheckListBase<string, Void, Void>
{
    public const string GET_INFO = "GET_INFO";

    private static readonly ILog log = LogManager.GetLogger<V3BootloaderPropertyInterrogator>();

    public V3BootloaderPropertyInterrogator(V3BootloaderDevice device, Action onMinorProgress, Action<Void> onMajorProgress)
        : base(onMinorProgress, onMajorProgress)
    {
        log.Debug($"BootloaderPropertyInterrogator created for {device.DeviceID}");
        MarkAsPending(GET_INFO, default);
        device.SendMessage(new GetInfoReq());
    }

    protected override Void Result() => default;
}
