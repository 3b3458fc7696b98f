using DeviceSdk.Messages;

namespace DeviceSdk.BootloaderMessages;

/// <summary>A command to a hub's flash loader; it fills one packet.</summary>
public abstract class DownstreamMessage(BootloaderMessageType msgType) : PacketMessage
{
    public readonly BootloaderMessageType msgType = msgType;

    public static DownstreamMessage parse(ReadOnlySpan<byte> data)
    {
        var reader = new PacketReader(data);
        var msgType = (BootloaderMessageType)reader.Byte();
        DownstreamMessage message = msgType switch
        {
            BootloaderMessageType.ERASE_FLASH => new EraseFlashReq(),
            BootloaderMessageType.PROGRAM_FLASH => ProgramFlashData.parse(ref reader),
            BootloaderMessageType.START_APP => new StartAppReq(),
            BootloaderMessageType.INITIATE_LOADER => new InitiateLoaderReq(reader.UInt32()),
            BootloaderMessageType.GET_INFO => new GetInfoReq(),
            BootloaderMessageType.GET_CHECKSUM => new GetChecksumReq(),
            BootloaderMessageType.GET_FLASH_STATE => new GetFlashStateReq(),
            BootloaderMessageType.DISCONNECT => new Disconnect(),
            _ => throw new ArgumentException($"Invalid value of msgType: {msgType}"),
        };
        return Whole(message, reader);
    }

    protected override void unparse(ref PacketWriter writer, int totalLength) => writer.Byte((int)msgType);

    public abstract void visitWith<T>(DownstreamMessage_Visitor<T> visitor, T arg);
}

public sealed class EraseFlashReq() : DownstreamMessage(BootloaderMessageType.ERASE_FLASH)
{
    public override void visitWith<T>(DownstreamMessage_Visitor<T> visitor, T arg) => visitor.handle_EraseFlashReq(this, arg);
}

/// <summary>A chunk of the image, at most <see cref="LongestPayload"/> bytes.</summary>
public sealed class ProgramFlashData(uint address, byte[] payload) : DownstreamMessage(BootloaderMessageType.PROGRAM_FLASH)
{
    public const int LongestPayload = 250;

    public readonly uint address = address;
    public readonly byte[] payload = payload;

    public static ProgramFlashData parse(ref PacketReader reader)
    {
        reader.Byte(); // how many bytes follow the command
        return new(reader.UInt32(), reader.parseRest());
    }

    protected override void unparse(ref PacketWriter writer, int totalLength)
    {
        base.unparse(ref writer, totalLength);
        writer.Byte(totalLength - writer.Position);
        writer.UInt32(address);
        writer.Bytes(payload);
    }

    public override void visitWith<T>(DownstreamMessage_Visitor<T> visitor, T arg) => visitor.handle_ProgramFlashData(this, arg);
}

public sealed class StartAppReq() : DownstreamMessage(BootloaderMessageType.START_APP)
{
    public override void visitWith<T>(DownstreamMessage_Visitor<T> visitor, T arg) => visitor.handle_StartAppReq(this, arg);
}

/// <summary>Announces an image of that many bytes.</summary>
public sealed class InitiateLoaderReq(uint byteCount) : DownstreamMessage(BootloaderMessageType.INITIATE_LOADER)
{
    public readonly uint byteCount = byteCount;

    protected override void unparse(ref PacketWriter writer, int totalLength)
    {
        base.unparse(ref writer, totalLength);
        writer.UInt32(byteCount);
    }

    public override void visitWith<T>(DownstreamMessage_Visitor<T> visitor, T arg) => visitor.handle_InitiateLoaderReq(this, arg);
}

public sealed class GetInfoReq() : DownstreamMessage(BootloaderMessageType.GET_INFO)
{
    public override void visitWith<T>(DownstreamMessage_Visitor<T> visitor, T arg) => visitor.handle_GetInfoReq(this, arg);
}

public sealed class GetChecksumReq() : DownstreamMessage(BootloaderMessageType.GET_CHECKSUM)
{
    public override void visitWith<T>(DownstreamMessage_Visitor<T> visitor, T arg) => visitor.handle_GetChecksumReq(this, arg);
}

public sealed class GetFlashStateReq() : DownstreamMessage(BootloaderMessageType.GET_FLASH_STATE)
{
    public override void visitWith<T>(DownstreamMessage_Visitor<T> visitor, T arg) => visitor.handle_GetFlashStateReq(this, arg);
}

public sealed class Disconnect() : DownstreamMessage(BootloaderMessageType.DISCONNECT)
{
    public override void visitWith<T>(DownstreamMessage_Visitor<T> visitor, T arg) => visitor.handle_Disconnect(this, arg);
}
