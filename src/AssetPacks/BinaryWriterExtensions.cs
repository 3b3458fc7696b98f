namespace AssetPacks;

/// <summary>Numbers with their lowest byte first.</summary>
public static class BinaryWriterExtensions
{
    public static void WriteUInt16(this BinaryWriter writer, ushort value) => writer.BaseStream.WriteUInt16(value);
    public static void WriteUInt32(this BinaryWriter writer, uint value) => writer.BaseStream.WriteUInt32(value);

    public static void WriteUInt16(this Stream stream, ushort value)
    {
        stream.WriteByte((byte)value);
        stream.WriteByte((byte)(value >> 8));
    }

    public static void WriteUInt32(this Stream stream, uint value)
    {
        stream.WriteUInt16((ushort)value);
        stream.WriteUInt16((ushort)(value >> 16));
    }
}
