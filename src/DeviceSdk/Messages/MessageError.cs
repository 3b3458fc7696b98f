namespace DeviceSdk.Messages;

public enum ErrorType
{
    ACK = 1,
    NACK = 2,
    BUFFER_OVERFLOW = 3,
    TIMEOUT = 4,
    COMMAND_NOT_RECOGNIZED = 5,
    INVALID_USE = 6,
}

/// <summary>The hub's complaint about a command, which it names by its message type.</summary>
public sealed class MessageError(uint hubID, uint commandID, ErrorType errorType, byte[] payload)
    : ZekoMessage(hubID, ZekoMessageType.ERROR)
{
    public readonly byte commandID = (byte)commandID;
    public readonly ErrorType errorType = errorType;
    public readonly byte[] payload = payload;

    public static MessageError parse(ref PacketReader reader, byte hubID) =>
        new(hubID, reader.Byte(), (ErrorType)reader.Byte(), reader.parseRest());

    protected override void unparse(ref PacketWriter writer, int totalLength)
    {
        base.unparse(ref writer, totalLength);
        writer.Byte(commandID);
        writer.Byte((int)errorType);
        writer.Bytes(payload);
    }

    public override void visitWith<T>(ZekoMessage_Visitor<T> visitor, T arg) => visitor.handle_MessageError(this, arg);
}
