/*
 * Forms the root of the hub messages: it reads and writes the common header and picks the parser
 * for the body. The span overload of parse starts a reader, the ref overload consumes length, hub
 * and type, and the type then leads to a message class or, for most port messages, to
 * MessagePortRelated.parse. Writing runs through the chain of unparse overrides, each calling its
 * base first, so the header written here leads the packet.
 */
namespace DeviceSdk.Messages;

/// <summary>
/// One message of the hub protocol: length, hub, type, body. The length byte is written but never trusted.
/// </summary>
public abstract class ZekoMessage(uint hubID, ZekoMessageType msgType) : PacketMessage
{
    public readonly byte hubID = (byte)hubID;
    public readonly ZekoMessageType msgType = msgType;

    public static ZekoMessage parse(ReadOnlySpan<byte> data)
    {
        var reader = new PacketReader(data);
        var message = parse(ref reader);
        return Whole(message, reader);
    }

    /// <summary>
    /// The reader is a struct and goes by ref, so that each nested parse continues where the last
    /// one stopped; a copy would keep its own position.
    /// </summary>
    public static ZekoMessage parse(ref PacketReader reader)
    {
        // The result is unused, but the call has to stay, as it moves the reader on to the hub
        // byte.
        reader.Byte(); // the length
        var hubID = reader.Byte();
        var msgType = (ZekoMessageType)reader.Byte();
        // A new message type needs an arm here, otherwise it ends in InvalidType.
        // MessagePortRelated.parse also gets msgType, because that byte is already consumed.
        return msgType switch
        {
            ZekoMessageType.PORT_VALUE_SINGLE => MessagePortValueSingle.parse(ref reader, hubID),
            ZekoMessageType.PORT_OUTPUT_COMMAND_FEEDBACK => MessagePortOutputCommandFeedback.parse(ref reader, hubID),
            ZekoMessageType.PROPERTY => MessageHubProperty.parse(ref reader, hubID),
            ZekoMessageType.ACTION => MessageHubAction.parse(ref reader, hubID),
            ZekoMessageType.ALERT => MessageHubAlert.parse(ref reader, hubID),
            ZekoMessageType.ERROR => MessageError.parse(ref reader, hubID),
            ZekoMessageType.FIRMWARE_BOOT_MODE => MessageFirmwareBootMode.parse(ref reader, hubID),
            ZekoMessageType.VIRTUAL_PORT_SETUP => MessageVirtualPortSetup.parse(ref reader, hubID),
            ZekoMessageType.ATTACHED_IO or
            ZekoMessageType.PORT_INFORMATION_REQUEST or ZekoMessageType.PORT_MODE_INFORMATION_REQUEST or
            ZekoMessageType.PORT_INFORMATION or ZekoMessageType.PORT_MODE_INFORMATION or
            ZekoMessageType.PORT_INPUT_FORMAT_SETUP_SINGLE or ZekoMessageType.PORT_INPUT_FORMAT_SETUP_COMBINED or
            ZekoMessageType.PORT_VALUE_COMBINED or ZekoMessageType.PORT_INPUT_FORMAT_SINGLE or
            ZekoMessageType.PORT_INPUT_FORMAT_COMBINED or ZekoMessageType.PORT_OUTPUT_COMMAND
                => MessagePortRelated.parse(ref reader, hubID, msgType),
            _ => throw InvalidType(msgType),
        };
    }

    protected override void unparse(ref PacketWriter writer, int totalLength)
    {
        writer.Byte(totalLength);
        writer.Byte(hubID);
        writer.Byte((int)msgType);
    }

    public abstract void visitWith<T>(ZekoMessage_Visitor<T> visitor, T arg);

    /// <summary>
    /// Returns the exception instead of throwing it, so that a switch arm can use it in a throw
    /// expression.
    /// </summary>
    private protected static ArgumentException InvalidType(ZekoMessageType msgType) =>
        new($"Invalid value of msgType: {msgType}");
}
