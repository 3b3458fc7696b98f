namespace AssetPacks;

/// <summary>The usual 32-bit checksum of IEEE 802.3.</summary>
public sealed class Crc32
{
    private const uint Polynomial = 0xEDB88320;

    private readonly uint[] table = new uint[256];

    public Crc32()
    {
        for (uint i = 0; i < table.Length; i++)
        {
            var entry = i;
            for (var bit = 0; bit < 8; bit++) entry = (entry & 1) != 0 ? entry >> 1 ^ Polynomial : entry >> 1;
            table[i] = entry;
        }
    }

    /// <summary>Of the bytes before the end; a negative end is that of the array.</summary>
    public uint Get(byte[] byteStream, int startIndex, int endIndex)
    {
        if (endIndex < 0) endIndex = byteStream.Length;
        if (endIndex <= startIndex) return 0;
        var crc = uint.MaxValue;
        foreach (var part in byteStream.AsSpan(startIndex, endIndex - startIndex)) crc = table[(byte)(crc ^ part)] ^ crc >> 8;
        return ~crc;
    }
}
