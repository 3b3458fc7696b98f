using DeviceSdk.Messages;
using Foundation.Logging;

namespace DeviceSdk.Hubs.Interrogation;

/// <summary>Asks for the hub's identity and waits for it. Has the hub report the values that change, without waiting for them.</summary>
internal sealed class HubPropertyInterrogator : CheckListBase<HubProperty, Void, Void>
{
    private static readonly ILog log = LogManager.GetLogger<HubPropertyInterrogator>();

    private static readonly HubProperty[] EXPECTED_HUB_PROPERTIES_V3 =
    [
        HubProperty.HARDWARE_VERSION, HubProperty.FIRMWARE_VERSION, HubProperty.RADIO_FIRMWARE_VERSION,
        HubProperty.MANUFACTURER_NAME, HubProperty.BATTERY_TYPE, HubProperty.WIRELESS_PROTOCOL_VERSION,
        HubProperty.PRIMARY_MAC_ADDRESS,
    ];

    private static readonly HubProperty[] SUBSCRIPTION_HUB_PROPERTIES_V3 =
        [HubProperty.BUTTON, HubProperty.RSSI, HubProperty.BATTERY_VOLTAGE, HubProperty.NAME];

    private readonly ZEKODevice device;

    public HubPropertyInterrogator(ZEKODevice device, Action onMinorProgress, Action<Void> onMajorProgress)
        : base(onMinorProgress, onMajorProgress)
    {
        this.device = device;
        log.Debug($"HubPropertyInterrogator created for {device.DeviceID}");
        foreach (var property in EXPECTED_HUB_PROPERTIES_V3)
        {
            MarkAsPending(property, default);
            Ask(property);
        }
        foreach (var property in SUBSCRIPTION_HUB_PROPERTIES_V3) Ask(property);
    }

    public void HubPropertyReceived(HubProperty property) => CheckOff(property);

    public override void ResendMissing()
    {
        foreach (var property in WaitingFor.Keys) Ask(property);
    }

    protected override Void Result() => default;

    private void Ask(HubProperty property)
    {
        if (property.CanBeSubscribedTo) device.SendMessage(new MessageHubProperty(0, property, HubPropertyOperation.ENABLE_UPDATES, []));
        device.SendMessage(new MessageHubProperty(0, property, HubPropertyOperation.REQUEST_UPDATE, []));
    }
}
