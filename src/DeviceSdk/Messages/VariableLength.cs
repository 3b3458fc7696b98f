namespace DeviceSdk.Messages;

/// <summary>
/// Unsigned numbers of one to four bytes, the low bits first. Bit 7 of a byte says that another one follows; the last
/// byte that the field may have needs no such mark and holds eight bits.
/// </summary>
public static class VariableLength
{
    public static int varIntSize(uint value, int maxBytes) => Math.Min(maxBytes, value switch
    {
        < 0x80 => 1,
        < 0x4000 => 2,
        < 0x200000 => 3,
        _ => 4,
    });

    public static uint parseVarInt(this ref PacketReader reader, int maxBytes)
    {
        uint value = 0;
        for (var i = 0; i < maxBytes - 1; i++)
        {
            var part = reader.Byte();
            value |= (part & 0x7Fu) << 7 * i;
            if (part < 0x80) return value;
        }
        return value | (uint)reader.Byte() << 7 * (maxBytes - 1);
    }

    public static void unparseVarInt(this ref PacketWriter writer, uint value, int maxBytes)
    {
        var size = varIntSize(value, maxBytes);
        for (var i = 1; i < size; i++, value >>= 7) writer.Byte((int)(value & 0x7F | 0x80));
        writer.Byte((int)(value & 0xFF));
    }
}
