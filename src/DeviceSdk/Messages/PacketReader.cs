using System.Buffers.Binary;

namespace DeviceSdk.Messages;

/// <summary>Reads a packet in little-endian order. Fixed fields fail at the end of the data, runs take what is there.</summary>
public ref struct PacketReader(ReadOnlySpan<byte> data)
{
    private ReadOnlySpan<byte> left = data;

    public readonly int RemainingBytesInBuffer => left.Length;

    public byte Byte() => Fixed(1)[0];
    public bool Flag() => Byte() != 0;
    public ushort UInt16() => BinaryPrimitives.ReadUInt16LittleEndian(Fixed(2));
    public uint UInt32() => BinaryPrimitives.ReadUInt32LittleEndian(Fixed(4));
    public float Single() => BinaryPrimitives.ReadSingleLittleEndian(Fixed(4));

    public ReadOnlySpan<byte> parseByteString(int length) => Take(Math.Min(length, left.Length));
    public byte[] parseRest() => parseByteString(left.Length).ToArray();

    /// <summary>The rest as ASCII text up to its first NUL; bytes above 0x7F become "?".</summary>
    public string Text()
    {
        var rest = parseByteString(left.Length);
        var end = rest.IndexOf((byte)0);
        return System.Text.Encoding.ASCII.GetString(end < 0 ? rest : rest[..end]);
    }

    private ReadOnlySpan<byte> Fixed(int length) =>
        length <= left.Length ? Take(length) : throw new EndOfStreamException();

    private ReadOnlySpan<byte> Take(int length)
    {
        var taken = left[..length];
        left = left[length..];
        return taken;
    }
}
