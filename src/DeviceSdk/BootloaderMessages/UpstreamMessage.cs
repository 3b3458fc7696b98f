using DeviceSdk.Messages;

namespace DeviceSdk.BootloaderMessages;

/// <summary>A flash loader's reply; starting the app and disconnecting have none.</summary>
public abstract class UpstreamMessage(BootloaderMessageType msgType) : PacketMessage
{
    public readonly BootloaderMessageType msgType = msgType;

    public static UpstreamMessage parse(ReadOnlySpan<byte> data)
    {
        var reader = new PacketReader(data);
        var msgType = (BootloaderMessageType)reader.Byte();
        UpstreamMessage message = msgType switch
        {
            BootloaderMessageType.ERASE_FLASH => new EraseFlashResp(reader.Byte()),
            BootloaderMessageType.PROGRAM_FLASH => new ProgramFlashDone(reader.Byte(), reader.UInt32()),
            BootloaderMessageType.INITIATE_LOADER => new InitiateLoaderResp(reader.Byte()),
            BootloaderMessageType.GET_INFO => GetInfoResp.parse(ref reader),
            BootloaderMessageType.GET_CHECKSUM => new GetChecksumResp(reader.Byte()),
            BootloaderMessageType.GET_FLASH_STATE => new GetFlashStateResp(reader.Byte()),
            _ => throw new ArgumentException($"Invalid value of msgType: {msgType}"),
        };
        return Whole(message, reader);
    }

    protected override void unparse(ref PacketWriter writer, int totalLength) => writer.Byte((int)msgType);

    public abstract void visitWith<T>(UpstreamMessage_Visitor<T> visitor, T arg);
}

/// <summary>A reply of one byte; as an error code, 0 is success.</summary>
public abstract class ByteReply(BootloaderMessageType msgType, byte value) : UpstreamMessage(msgType)
{
    protected override void unparse(ref PacketWriter writer, int totalLength)
    {
        base.unparse(ref writer, totalLength);
        writer.Byte(value);
    }
}

public sealed class EraseFlashResp(uint errorCode) : ByteReply(BootloaderMessageType.ERASE_FLASH, (byte)errorCode)
{
    public readonly byte errorCode = (byte)errorCode;
    public override void visitWith<T>(UpstreamMessage_Visitor<T> visitor, T arg) => visitor.handle_EraseFlashResp(this, arg);
}

/// <summary>Checksum and number of all bytes programmed so far.</summary>
public sealed class ProgramFlashDone(uint checkSum, uint byteCount) : UpstreamMessage(BootloaderMessageType.PROGRAM_FLASH)
{
    public readonly byte checkSum = (byte)checkSum;
    public readonly uint byteCount = byteCount;

    protected override void unparse(ref PacketWriter writer, int totalLength)
    {
        base.unparse(ref writer, totalLength);
        writer.Byte(checkSum);
        writer.UInt32(byteCount);
    }

    public override void visitWith<T>(UpstreamMessage_Visitor<T> visitor, T arg) => visitor.handle_ProgramFlashDone(this, arg);
}

public sealed class InitiateLoaderResp(uint errorCode) : ByteReply(BootloaderMessageType.INITIATE_LOADER, (byte)errorCode)
{
    public readonly byte errorCode = (byte)errorCode;
    public override void visitWith<T>(UpstreamMessage_Visitor<T> visitor, T arg) => visitor.handle_InitiateLoaderResp(this, arg);
}

/// <summary>The flash area that an image may fill, both addresses included, and the device type's byte.</summary>
public sealed class GetInfoResp(ZEKORevision flashLoaderVersion, uint flashStartAddress, uint flashEndAddress, uint systemTypeID)
    : UpstreamMessage(BootloaderMessageType.GET_INFO)
{
    public readonly ZEKORevision flashLoaderVersion = flashLoaderVersion;
    public readonly uint flashStartAddress = flashStartAddress;
    public readonly uint flashEndAddress = flashEndAddress;
    public readonly byte systemTypeID = (byte)systemTypeID;

    public static GetInfoResp parse(ref PacketReader reader) =>
        new(ZEKORevision.parse(reader.parseByteString(4)), reader.UInt32(), reader.UInt32(), reader.Byte());

    protected override void unparse(ref PacketWriter writer, int totalLength)
    {
        base.unparse(ref writer, totalLength);
        writer.Bytes(flashLoaderVersion.unparse());
        writer.UInt32(flashStartAddress);
        writer.UInt32(flashEndAddress);
        writer.Byte(systemTypeID);
    }

    public override void visitWith<T>(UpstreamMessage_Visitor<T> visitor, T arg) => visitor.handle_GetInfoResp(this, arg);
}

public sealed class GetChecksumResp(uint checksum) : ByteReply(BootloaderMessageType.GET_CHECKSUM, (byte)checksum)
{
    public readonly byte checksum = (byte)checksum;
    public override void visitWith<T>(UpstreamMessage_Visitor<T> visitor, T arg) => visitor.handle_GetChecksumResp(this, arg);
}

public sealed class GetFlashStateResp(uint flashProtectionLevel)
    : ByteReply(BootloaderMessageType.GET_FLASH_STATE, (byte)flashProtectionLevel)
{
    public readonly byte flashProtectionLevel = (byte)flashProtectionLevel;
    public override void visitWith<T>(UpstreamMessage_Visitor<T> visitor, T arg) => visitor.handle_GetFlashStateResp(this, arg);
}
