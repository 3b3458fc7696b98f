using System.Buffers.Binary;
using static AssetPacks.AssetUpdateCommand;

namespace AssetPacks.Tests;

public sealed class AssetPackTests
{
    private const byte Figure = 0x11;

    private static readonly VersionModel first = new(1, 0, 0, 0), second = new(1, 1, 0, 0);

    private static byte[] Sample() => new PackFile()
        .Version(first, entryLength: 20, (Add, 1, AssetType.General, [0xA1]), (Add, 2, AssetType.General, [0xA2, 0xA2]))
        .Version(second, (Add, 2, AssetType.General, [0xB2]), (Delete, 1, AssetType.General, []), (Add, 1, AssetType.Animation, [0xC1]))
        .ToBytes();

    private static AssetPackModel Read(byte[] file)
    {
        Assert.True(AssetPackModel.TryDeserialize(file, out var pack));
        return pack!;
    }

    /// <summary>The commands of an image: command, number and type of the file, and its bytes.</summary>
    private static string[] Orders(byte[] image)
    {
        var orders = new List<string>();
        for (var place = 141; place < image.Length;)
        {
            var record = image.AsSpan(place);
            var length = BinaryPrimitives.ReadInt32LittleEndian(record[8..]);
            orders.Add($"{(AssetUpdateCommand)record[0]} {BinaryPrimitives.ReadUInt32LittleEndian(record[4..])}:" +
                $"{BinaryPrimitives.ReadUInt16LittleEndian(record[2..])} " +
                Convert.ToHexString(record.Slice(12, length)));
            place += 12 + length;
        }
        return [.. orders];
    }

    [Fact]
    public void An_empty_figure_gets_everything_and_an_older_one_what_is_new()
    {
        var pack = Read(Sample());
        Assert.Equal(second, pack.LatestVersion);
        Assert.Equal(["Format 0:255 ", "Version 0:32 00000011", "Add 1:0 A1", "Add 2:0 A2A2", "Add 2:0 B2", "Add 1:19 C1"],
            Orders(pack.GetFullOad(Figure)));
        Assert.Equal(["Version 0:32 00000011", "Delete 1:0 ", "Delete 2:0 ", "Delete 1:19 ", "Add 2:0 B2", "Add 1:19 C1"],
            Orders(pack.GetOadUpdate(first, Figure)!));
        foreach (var version in (VersionModel?[])[second, new(2, 0, 0, 0), null]) Assert.Null(pack.GetOadUpdate(version, Figure));
    }

    [Fact]
    public void Only_the_latest_of_several_steps_for_one_file_is_sent_in_the_place_of_the_first()
    {
        var pack = Read(Sample());
        static string[] Texts(List<AssetPackEntry> entries) =>
            [.. entries.Select(entry => $"{entry.Version} {entry.Data.Command} {entry.Data.FileId}")];
        Assert.Equal(["1.1.0.0 Delete 1", "1.1.0.0 Add 2", "1.1.0.0 Add 1"], Texts(pack.GetEntriesEx(null, null, onlyAddCmds: false)));
        Assert.Equal(["1.0.0.0 Add 1", "1.0.0.0 Add 2"], Texts(pack.GetEntriesEx(null, first, onlyAddCmds: true)));
    }

    [Fact]
    public void The_image_carries_its_own_length_and_checksum()
    {
        var writer = new OadWriter(7);
        writer.FinalizeDataStream();
        var image = writer.DataStream.ToArray();
        Assert.Equal(141, image.Length);
        Assert.Equal((141u, 140u, 12u, 7), (UInt32(24), UInt32(36), UInt32(133), image[18]));
        Assert.Equal(new Crc32().Get(image, 12, 141), UInt32(8));
        Assert.Equal("CC26x2R1"u8, image.AsSpan(0, 8));
        Assert.Equal("03FEFFFF5500000001", Convert.ToHexString(image, 44, 9));

        uint UInt32(int at) => BinaryPrimitives.ReadUInt32LittleEndian(image.AsSpan(at));
    }

    [Fact]
    public void The_checksum_is_the_usual_one()
    {
        var text = "123456789"u8.ToArray();
        Assert.Equal((0xCBF43926, 0u), (new Crc32().Get(text, 0, -1), new Crc32().Get(text, 3, 3)));
        Assert.Equal(new Crc32().Get([.. "456"u8], 0, 3), new Crc32().Get(text, 3, 6));
    }

    [Fact]
    public void A_damaged_file_is_refused_or_an_error_never_a_wrong_image()
    {
        var sample = Sample();
        foreach (var size in (int[])[-1, 1_000_000]) // of the first entry
        {
            var file = (byte[])sample.Clone();
            BinaryPrimitives.WriteInt32LittleEndian(file.AsSpan(12), size);
            Assert.False(AssetPackModel.TryDeserialize(file, out var none));
            Assert.Null(none);
        }
        Assert.Throws<InvalidDataException>(() => Read(new PackFile().Version(first).Version(first).ToBytes()));
        Assert.ThrowsAny<IOException>(() => Read(sample[..3]));

        // Entries whose offset or size lies outside the data, also where the sum of both numbers overflows.
        foreach (var (offset, size) in new[] { (-1, 1), (0, -1), (int.MaxValue, int.MaxValue), (4, 2) })
            Assert.StartsWith($"Offset and size are too big compared to actual data. Offset: {offset}. Size: {size}.",
                Assert.Throws<ArgumentException>(() => new AssetPackageAddEntry(1, 0, new byte[5], offset, size)).Message);

        // Whichever single byte is wrong, reading ends, and fails only with an error that callers expect.
        for (var place = 0; place < sample.Length; place++)
            foreach (var value in (byte[])[0x00, 0x7F, 0x80, 0xFF])
            {
                var file = (byte[])sample.Clone();
                file[place] = value;
                try
                {
                    if (AssetPackModel.TryDeserialize(file, out var pack)) pack!.GetFullOad(Figure);
                }
                catch (Exception error) when (error is IOException or InvalidDataException or ArgumentException
                    or InvalidOperationException)
                { }
            }
    }
}
