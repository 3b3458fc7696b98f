namespace DeviceSdk.Messages;

/// <summary>A message that begins with the port it is about. Its three families are visited one level at a time.</summary>
public abstract class MessagePortRelated(uint hubID, ZekoMessageType msgType, uint portID) : ZekoMessage(hubID, msgType)
{
    public readonly byte portID = (byte)portID;

    public static MessagePortRelated parse(ref PacketReader reader, byte hubID, ZekoMessageType msgType)
    {
        var portID = reader.Byte();
        return msgType switch
        {
            ZekoMessageType.ATTACHED_IO => MessagePortConnectivityRelated.parse(ref reader, hubID, msgType, portID),
            ZekoMessageType.PORT_INFORMATION_REQUEST or ZekoMessageType.PORT_MODE_INFORMATION_REQUEST or
            ZekoMessageType.PORT_INFORMATION or ZekoMessageType.PORT_MODE_INFORMATION
                => MessagePortMetadataRelated.parse(ref reader, hubID, msgType, portID),
            _ => MessagePortDynamicsRelated.parse(ref reader, hubID, msgType, portID),
        };
    }

    protected override void unparse(ref PacketWriter writer, int totalLength)
    {
        base.unparse(ref writer, totalLength);
        writer.Byte(portID);
    }

    public abstract void visitWith<T>(MessagePortRelated_Visitor<T> visitor, T arg);
}

/// <summary>What is attached to the ports.</summary>
public abstract class MessagePortConnectivityRelated(uint hubID, ZekoMessageType msgType, uint portID)
    : MessagePortRelated(hubID, msgType, portID)
{
    public static MessagePortConnectivityRelated parse(ref PacketReader reader, byte hubID, ZekoMessageType msgType, byte portID) =>
        msgType == ZekoMessageType.ATTACHED_IO ? MessageHubAttachedIO.parse(ref reader, hubID, portID) : throw InvalidType(msgType);

    public override void visitWith<T>(ZekoMessage_Visitor<T> visitor, T arg) => visitor.handle_MessagePortConnectivityRelated(this, arg);
    public override void visitWith<T>(MessagePortRelated_Visitor<T> visitor, T arg) =>
        visitor.handle_MessagePortConnectivityRelated(this, arg);
    public abstract void visitWith<T>(MessagePortConnectivityRelated_Visitor<T> visitor, T arg);
}

/// <summary>What a port can do, asked and answered.</summary>
public abstract class MessagePortMetadataRelated(uint hubID, ZekoMessageType msgType, uint portID)
    : MessagePortRelated(hubID, msgType, portID)
{
    public static MessagePortMetadataRelated parse(ref PacketReader reader, byte hubID, ZekoMessageType msgType, byte portID) =>
        msgType switch
        {
            ZekoMessageType.PORT_INFORMATION_REQUEST => MessagePortInformationRequest.parse(ref reader, hubID, portID),
            ZekoMessageType.PORT_MODE_INFORMATION_REQUEST => MessagePortModeInformationRequest.parse(ref reader, hubID, portID),
            ZekoMessageType.PORT_INFORMATION => MessagePortInformation.parse(ref reader, hubID, portID),
            ZekoMessageType.PORT_MODE_INFORMATION => MessagePortModeInformation.parse(ref reader, hubID, portID),
            _ => throw InvalidType(msgType),
        };

    public override void visitWith<T>(ZekoMessage_Visitor<T> visitor, T arg) => visitor.handle_MessagePortMetadataRelated(this, arg);
    public override void visitWith<T>(MessagePortRelated_Visitor<T> visitor, T arg) => visitor.handle_MessagePortMetadataRelated(this, arg);
    public abstract void visitWith<T>(MessagePortMetadataRelated_Visitor<T> visitor, T arg);
}

/// <summary>The live traffic of a port.</summary>
public abstract class MessagePortDynamicsRelated(uint hubID, ZekoMessageType msgType, uint portID)
    : MessagePortRelated(hubID, msgType, portID)
{
    public static MessagePortDynamicsRelated parse(ref PacketReader reader, byte hubID, ZekoMessageType msgType, byte portID) =>
        msgType switch
        {
            ZekoMessageType.PORT_INPUT_FORMAT_SETUP_SINGLE => MessagePortInputFormatSetupSingle.parse(ref reader, hubID, portID),
            ZekoMessageType.PORT_INPUT_FORMAT_SETUP_COMBINED => MessagePortInputFormatSetupCombined.parse(ref reader, hubID, portID),
            ZekoMessageType.PORT_VALUE_COMBINED => MessagePortValueCombined.parse(ref reader, hubID, portID),
            ZekoMessageType.PORT_INPUT_FORMAT_SINGLE => MessagePortInputFormatSingle.parse(ref reader, hubID, portID),
            ZekoMessageType.PORT_INPUT_FORMAT_COMBINED => MessagePortInputFormatCombined.parse(ref reader, hubID, portID),
            ZekoMessageType.PORT_OUTPUT_COMMAND => MessagePortOutputCommand.parse(ref reader, hubID, portID),
            _ => throw InvalidType(msgType),
        };

    public override void visitWith<T>(ZekoMessage_Visitor<T> visitor, T arg) => visitor.handle_MessagePortDynamicsRelated(this, arg);
    public override void visitWith<T>(MessagePortRelated_Visitor<T> visitor, T arg) => visitor.handle_MessagePortDynamicsRelated(this, arg);
    public abstract void visitWith<T>(MessagePortDynamicsRelated_Visitor<T> visitor, T arg);
}
