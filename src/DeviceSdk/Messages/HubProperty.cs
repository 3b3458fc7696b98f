namespace DeviceSdk.Messages;

public enum HubProperty
{
    NAME = 1,
    BUTTON = 2,
    FIRMWARE_VERSION = 3,
    HARDWARE_VERSION = 4,
    RSSI = 5,
    BATTERY_VOLTAGE = 6,
    BATTERY_TYPE = 7,
    MANUFACTURER_NAME = 8,
    RADIO_FIRMWARE_VERSION = 9,
    WIRELESS_PROTOCOL_VERSION = 10,
    HARDWARE_SYSTEM_TYPE = 11,
    HARDWARE_NETWORK_ID = 12,
    PRIMARY_MAC_ADDRESS = 13,
    SECONDARY_MAC_ADDRESS = 14,
    HARDWARE_NETWORK_FAMILY = 15,
    BATTERY_CHARGING_STATUS = 16,
    BATTERY_CHARGE_VOLTAGE_PRESENT = 17,
    SPEAKER_VOLUME = 18,
}

public enum HubPropertyOperation
{
    SET = 1,
    ENABLE_UPDATES = 2,
    DISABLE_UPDATES = 3,
    RESET = 4,
    REQUEST_UPDATE = 5,
    UPDATE = 6,
}

public static class HubPropertyExtensions
{
    extension(HubProperty property)
    {
        public bool CanBeSet => property is HubProperty.NAME or HubProperty.HARDWARE_NETWORK_ID or HubProperty.SPEAKER_VOLUME;

        public bool CanBeSubscribedTo =>
            property is HubProperty.NAME or HubProperty.BUTTON or HubProperty.RSSI or HubProperty.BATTERY_VOLTAGE;
    }
}

public sealed class MessageHubProperty(uint hubID, HubProperty property, HubPropertyOperation operation, byte[] payload)
    : ZekoMessage(hubID, ZekoMessageType.PROPERTY)
{
    public readonly HubProperty property = property;
    public readonly HubPropertyOperation operation = operation;
    public readonly byte[] payload = payload;

    public static MessageHubProperty parse(ref PacketReader reader, byte hubID) =>
        new(hubID, (HubProperty)reader.Byte(), (HubPropertyOperation)reader.Byte(), reader.parseRest());

    protected override void unparse(ref PacketWriter writer, int totalLength)
    {
        base.unparse(ref writer, totalLength);
        writer.Byte((int)property);
        writer.Byte((int)operation);
        writer.Bytes(payload);
    }

    public override void visitWith<T>(ZekoMessage_Visitor<T> visitor, T arg) => visitor.handle_MessageHubProperty(this, arg);
}
