using System.Text;
using Bridges.Bluetooth;
using DeviceSdk.Devices;
using DeviceSdk.Messages;
using Foundation.Logging;

namespace DeviceSdk.Hubs.Interrogation;

/// <summary>
/// What the SDK learns about a hub between connecting and being ready: its alerts, its properties, and the modes of
/// everything attached to its ports. Later attachments come the same way.
/// </summary>
internal sealed class DeviceInterrogationState
{
    private const int MaximumRetries = 2;

    private static readonly ILog log = LogManager.GetLogger<DeviceInterrogationState>();

    private readonly ZEKODevice device;
    private readonly Action onComplete;
    private readonly HubAlertInterrogator hubAlertInterrogator;
    private readonly HubPropertyInterrogator hubPropertyInterrogator;
    private readonly ServiceListInterrogator serviceListInterrogator;
    private ConnectInterrogationTimer? interrogationTimer;
    private int retries;

    public DeviceInterrogationState(ZEKODevice device, IZEKODeviceConfig config, Action onComplete)
    {
        (this.device, this.onComplete) = (device, onComplete);
        interrogationTimer = new(() => serviceListInterrogator!.IsStable, OnInterrogationFinishedAction, config);
        hubAlertInterrogator = new(device, MinorProgress, _ => interrogationTimer?.GotHubAlerts());
        hubPropertyInterrogator = new(device, MinorProgress, _ =>
        {
            device.DidGetAllHubProperties();
            interrogationTimer?.GotHubProperties();
        });
        serviceListInterrogator = new(device, MinorProgress, _ => interrogationTimer?.MajorProgressTick());
        log.Debug($"ServiceListInterrogator created for {device.DeviceID}");
        log.Debug($"DeviceInterrogationState created for {device.DeviceID}");
    }

    public enum Status { Interrogating, Completed, Failed }

    public Status CurrentStatus { get; private set; }

    public void HubPropertyReceived(HubProperty property) => hubPropertyInterrogator.HubPropertyReceived(property);
    public void HubAlertReceived(HubAlert alert) => hubAlertInterrogator.HubAlertReceived(alert);
    public void HandleMessage(MessagePortConnectivityRelated message) => serviceListInterrogator.HandleMessage(message);
    public void HandleMessage(MessagePortMetadataRelated message) => serviceListInterrogator.HandleMessage(message);

    public void DidDisconnect() => interrogationTimer?.Cancel();

    private bool IsLinked => device.ConnectionState == DeviceConnectionState.Connected;

    private void MinorProgress() => interrogationTimer?.MinorProgressTick();

    private void OnInterrogationFinishedAction(bool success)
    {
        if (!success && IsLinked && Retry()) return;

        interrogationTimer = null;
        CurrentStatus = success ? Status.Completed : Status.Failed;
        log.Debug(success ? "Interrogation phase complete" : $"Missing in interrogation: {Missing()}");
        onComplete();
        if (!success && IsLinked) device.RequestToDisconnect();
    }

    /// <summary>A packet can get lost on the air: what is still missing is asked for again.</summary>
    private bool Retry()
    {
        if (retries == MaximumRetries)
        {
            log.Warn($"Maximum retry interrogation exceeded interrogation failed: retries:{retries}");
            return false;
        }
        retries++; // not within the text below, which is not evaluated while the log is silent
        log.Warn($"Retrying missing items in interrogation: retry:{retries}");
        interrogationTimer!.Restart();
        interrogationTimer.MinorProgressTick();
        hubAlertInterrogator.ResendMissing();
        hubPropertyInterrogator.ResendMissing();
        serviceListInterrogator.ResendMissing();
        return true;
    }

    private string Missing()
    {
        var report = new StringBuilder();
        hubAlertInterrogator.ReportMissing(report);
        hubPropertyInterrogator.ReportMissing(report.Append('\n'));
        serviceListInterrogator.ReportMissing(report.Append('\n'));
        return report.ToString();
    }
}
