using DeviceSdk.Devices;
using DeviceSdk.Messages;
using Foundation.Logging;

namespace DeviceSdk.Hubs.Interrogation;

/// <summary>Has the hub report its alerts and waits for the first report of each.</summary>
internal sealed class HubAlertInterrogator : CheckListBase<HubAlert, Void, Void>
{
    private static readonly ILog log = LogManager.GetLogger<HubAlertInterrogator>();

    private static readonly HubAlert[] EXPECTED_HUB_ALERTS_V3 =
        [HubAlert.HIGH_CURRENT, HubAlert.HIGH_POWER_USE, HubAlert.LOW_VOLTAGE, HubAlert.LOW_SIGNAL_STRENGTH];

    private readonly ZEKODevice device;

    public HubAlertInterrogator(ZEKODevice device, Action onMinorProgress, Action<Void> onMajorProgress)
        : base(onMinorProgress, onMajorProgress)
    {
        this.device = device;
        log.Debug($"HubAlertInterrogator created for {device.DeviceID}");
        foreach (var alert in EXPECTED_HUB_ALERTS_V3.Where(alert => IsReported(alert)))
        {
            MarkAsPending(alert, default);
            Ask(alert);
        }
    }

    public void HubAlertReceived(HubAlert alert)
    {
        if (!device.DeviceBehaviours.Contains(BehaviourType.InterrogationFailure)) CheckOff(alert);
    }

    public override void ResendMissing()
    {
        foreach (var alert in WaitingFor.Keys) Ask(alert);
    }

    protected override Void Result() => default;

    private bool IsReported(HubAlert alert) =>
        alert is HubAlert.LOW_VOLTAGE or HubAlert.LOW_SIGNAL_STRENGTH || device.DeviceType != DeviceType.Hub66;

    private void Ask(HubAlert alert)
    {
        if (alert.CanBeSubscribedTo) device.SendMessage(new MessageHubAlert(0, alert, HubAlertOperation.ENABLE_UPDATES, []));
        device.SendMessage(new MessageHubAlert(0, alert, HubAlertOperation.REQUEST_UPDATE, []));
    }
}
