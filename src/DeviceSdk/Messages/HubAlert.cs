namespace DeviceSdk.Messages;

public enum HubAlert
{
    LOW_VOLTAGE = 1,
    HIGH_CURRENT = 2,
    LOW_SIGNAL_STRENGTH = 3,
    HIGH_POWER_USE = 4,
}

public enum HubAlertOperation
{
    ENABLE_UPDATES = 1,
    DISABLE_UPDATES = 2,
    REQUEST_UPDATE = 3,
    UPDATE = 4,
}

public static class HubAlertExtensions
{
    extension(HubAlert alert)
    {
        public bool CanBeSubscribedTo => alert is >= HubAlert.LOW_VOLTAGE and <= HubAlert.HIGH_POWER_USE;
    }
}

public sealed class MessageHubAlert(uint hubID, HubAlert alert, HubAlertOperation operation, byte[] payload)
    : ZekoMessage(hubID, ZekoMessageType.ALERT)
{
    public readonly HubAlert alert = alert;
    public readonly HubAlertOperation operation = operation;
    public readonly byte[] payload = payload;

    public static MessageHubAlert parse(ref PacketReader reader, byte hubID) =>
        new(hubID, (HubAlert)reader.Byte(), (HubAlertOperation)reader.Byte(), reader.parseRest());

    protected override void unparse(ref PacketWriter writer, int totalLength)
    {
        base.unparse(ref writer, totalLength);
        writer.Byte((int)alert);
        writer.Byte((int)operation);
        writer.Bytes(payload);
    }

    public override void visitWith<T>(ZekoMessage_Visitor<T> visitor, T arg) => visitor.handle_MessageHubAlert(this, arg);
}
