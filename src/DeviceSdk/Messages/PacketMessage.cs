namespace DeviceSdk.Messages;

/// <summary>A message that fills one packet. Parsing an invalid packet throws; the code that has received it logs and drops it.</summary>
public abstract class PacketMessage
{
    public int totalLengthInBytes()
    {
        var counter = new PacketWriter();
        unparse(ref counter, 0);
        return counter.Position;
    }

    public byte[] unparse()
    {
        var packet = new byte[totalLengthInBytes()];
        var writer = new PacketWriter(packet);
        unparse(ref writer, packet.Length);
        return packet;
    }

    /// <summary>Each class lets its base write first and then adds its own fields.</summary>
    protected abstract void unparse(ref PacketWriter writer, int totalLength);

    private protected static T Whole<T>(T message, PacketReader reader) => reader.RemainingBytesInBuffer == 0
        ? message
        : throw new ArgumentException($"Extra bytes after message: {reader.RemainingBytesInBuffer}");
}
