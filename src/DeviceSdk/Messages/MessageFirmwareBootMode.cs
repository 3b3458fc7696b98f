namespace DeviceSdk.Messages;

/// <summary>Asks the hub to restart into its flash loader; it obeys only when the guard text is right.</summary>
public sealed class MessageFirmwareBootMode(uint hubID, byte[] rawInputValues)
    : ZekoMessage(hubID, ZekoMessageType.FIRMWARE_BOOT_MODE)
{
    public readonly byte[] rawInputValues = rawInputValues;

    public static MessageFirmwareBootMode parse(ref PacketReader reader, byte hubID) => new(hubID, reader.parseRest());

    protected override void unparse(ref PacketWriter writer, int totalLength)
    {
        base.unparse(ref writer, totalLength);
        writer.Bytes(rawInputValues);
    }

    public override void visitWith<T>(ZekoMessage_Visitor<T> visitor, T arg) => visitor.handle_MessageFirmwareBootMode(this, arg);
}
