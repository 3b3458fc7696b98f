namespace DeviceSdk.Messages;

/// <summary>
/// A value of the port in its current mode. More pairs of a port and a value can follow it; only the ports' services
/// know how long each value is.
/// </summary>
public sealed class MessagePortValueSingle(uint hubID, uint portID, byte[] rawInputValue)
    : ZekoMessage(hubID, ZekoMessageType.PORT_VALUE_SINGLE)
{
    public readonly byte portID = (byte)portID;
    public readonly byte[] rawInputValue = rawInputValue;

    public static MessagePortValueSingle parse(ref PacketReader reader, byte hubID) => new(hubID, reader.Byte(), reader.parseRest());

    protected override void unparse(ref PacketWriter writer, int totalLength)
    {
        base.unparse(ref writer, totalLength);
        writer.Byte(portID);
        writer.Bytes(rawInputValue);
    }

    public override void visitWith<T>(ZekoMessage_Visitor<T> visitor, T arg) => visitor.handle_MessagePortValueSingle(this, arg);
}

/// <summary>Values of several modes at once; the mask tells which data sets are there.</summary>
public sealed class MessagePortValueCombined(uint hubID, uint portID, uint datasetBitmask, byte[] rawInputValues)
    : MessagePortDynamicsRelated(hubID, ZekoMessageType.PORT_VALUE_COMBINED, portID)
{
    public readonly ushort datasetBitmask = (ushort)datasetBitmask;
    public readonly byte[] rawInputValues = rawInputValues;

    public static MessagePortValueCombined parse(ref PacketReader reader, byte hubID, byte portID) =>
        new(hubID, portID, reader.UInt16(), reader.parseRest());

    protected override void unparse(ref PacketWriter writer, int totalLength)
    {
        base.unparse(ref writer, totalLength);
        writer.UInt16(datasetBitmask);
        writer.Bytes(rawInputValues);
    }

    public override void visitWith<T>(MessagePortDynamicsRelated_Visitor<T> visitor, T arg) =>
        visitor.handle_MessagePortValueCombined(this, arg);
}
