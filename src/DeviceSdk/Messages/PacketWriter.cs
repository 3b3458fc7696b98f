using System.Buffers.Binary;

namespace DeviceSdk.Messages;

/// <summary>Writes a packet in little-endian order, or only counts its bytes when it has no buffer.</summary>
public ref struct PacketWriter(Span<byte> buffer)
{
    private readonly Span<byte> buffer = buffer;
    private readonly bool OnlyCounts => buffer.IsEmpty;

    public int Position { get; private set; }

    public void Byte(int value)
    {
        if (!OnlyCounts) buffer[Position] = (byte)value;
        Position++;
    }

    public void Flag(bool value) => Byte(value ? 1 : 0);

    public void UInt16(ushort value)
    {
        if (!OnlyCounts) BinaryPrimitives.WriteUInt16LittleEndian(buffer[Position..], value);
        Position += 2;
    }

    public void UInt32(uint value)
    {
        if (!OnlyCounts) BinaryPrimitives.WriteUInt32LittleEndian(buffer[Position..], value);
        Position += 4;
    }

    public void Single(float value) => UInt32(BitConverter.SingleToUInt32Bits(value));

    public void Bytes(ReadOnlySpan<byte> value)
    {
        if (!OnlyCounts) value.CopyTo(buffer[Position..]);
        Position += value.Length;
    }

    /// <summary>One byte a character; "?" for those outside ASCII.</summary>
    public void Text(string value)
    {
        foreach (var character in value) Byte(character < 0x80 ? character : '?');
    }
}
