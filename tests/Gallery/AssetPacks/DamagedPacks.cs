/*
 * Makes bad packs from a good file, each under the name that AssetPackPage shows for it. The
 * functions leave the given array as it is and return a new one.
 */
using System.Buffers.Binary;

namespace Gallery.AssetPacks;

/// <summary>Damaged asset-pack files, each of which must lead to a clear error.</summary>
internal static class DamagedPacks
{
    private const int TableOffset = 4, FirstEntrySizeOffset = 12;

    /// <summary>
    /// The cuts need a file of at least 5000 bytes. In "Version twice" the leading 16 is the length
    /// of what follows: two rows of 8 bytes that start with the same four bytes of the file.
    /// </summary>
    public static IReadOnlyDictionary<string, Func<byte[], byte[]>> All { get; } = new Dictionary<string, Func<byte[], byte[]>>
    {
        ["Cut off early"] = file => file[..100],
        ["Cut off late"] = file => file[..^5000],
        ["Endless entry"] = file => With(file, FirstEntrySizeOffset, int.MaxValue),
        ["Negative size"] = file => With(file, FirstEntrySizeOffset, -16),
        ["Version twice"] = file => [.. BitConverter.GetBytes(16), .. file[TableOffset..(TableOffset + 4)], 0, 0, 0, 0,
            .. file[TableOffset..(TableOffset + 4)], 0, 0, 0, 0],
        ["Nothing in it"] = _ => new byte[4],
    };

    private static byte[] With(byte[] file, int offset, int value)
    {
        var damaged = (byte[])file.Clone();
        BinaryPrimitives.WriteInt32LittleEndian(damaged.AsSpan(offset), value);
        return damaged;
    }
}
