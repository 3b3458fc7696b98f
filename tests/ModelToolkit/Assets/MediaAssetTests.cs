using System.IO.Compression;
using Engine.Pictures;
using Engine.Storage;
using ModelToolkit.Assets;
using ModelToolkit.Storage;

namespace ModelToolkit.Tests.Assets;

public sealed class MediaAssetTests : ContentTest
{
    private string Serve(string name, byte[] bytes)
    {
        File.WriteAllBytes(Path.Combine(Content.FilesFolder, name), bytes);
        return $"{Services.AddressOf("content")}/files/{name}";
    }

    /// <summary>A WAV file with one second of silence.</summary>
    private static byte[] Wave()
    {
        const int rate = 8000;
        var file = new MemoryStream();
        using var writer = new BinaryWriter(file);
        writer.Write("RIFF"u8);
        writer.Write(36 + 2 * rate);
        writer.Write("WAVEfmt "u8);
        writer.Write(16);
        writer.Write((short)1);
        writer.Write((short)1);
        writer.Write(rate);
        writer.Write(2 * rate);
        writer.Write((short)2);
        writer.Write((short)16);
        writer.Write("data"u8);
        writer.Write(2 * rate);
        writer.Write(new byte[2 * rate]);
        return file.ToArray();
    }

    [Fact]
    public void Pictures_and_sounds_come_from_the_cache_and_heal_it()
    {
        var pixels = new Texture(2, 1);
        pixels[0, 0] = new(1, 0, 0, 1);
        var picture = Serve("a.png", pixels.ToPng());
        var sound = Serve("a.wav", Wave());
        foreach (var spoil in (Action<string>[])[_ => { }, _ => { }, file => File.WriteAllText(file, "no picture"), File.Delete])
        {
            foreach (var address in (string[])[picture, sound])
                if (DataDiskCache.Instance.Exists(address)) spoil(DataDiskCache.Instance.GetEntryFilePath(address));
            var shown = new TextureAsset(new() { FullUrl = picture, SaveToDisk = true });
            var heard = new AudioAsset(new() { FullUrl = sound, SaveToDisk = true });
            Assert.Equal((EntityStatus.Complete, EntityStatus.Complete), (Load(shown), Load(heard)));
            Assert.Equal((2, 1.0), (shown.Texture!.Width, heard.Clip!.Length));
            Assert.True(DataDiskCache.Instance.Exists([picture, sound]));
            heard.UnloadResources();
            Assert.Null(heard.Clip);
        }
        using var offline = Services.Faults.Offline();
        Assert.Equal(EntityStatus.Complete, Load(new AudioAsset(new() { FullUrl = sound })));
        Assert.Equal(24, new TextureAsset(new(), pixels).EncodeToTGA().Length);
        Assert.Equal(255, new TextureAsset(new(), pixels).EncodeToTGA()[20]); // blue, green, red
    }

    [Fact]
    public void A_missing_picture_has_a_stand_in_that_stays()
    {
        var stands = DataDiskCache.Instance.LoadTexture("never stored");
        Assert.Equal("image_load_error", stands!.Name);
        DataDiskCache.Instance.SaveTexture("no picture", [1, 2, 3]);
        var asset = new TextureAsset(new() { FullUrl = "no picture" });
        asset.LoadTextureFromCache();
        Assert.Same(stands, asset.Texture);
        Assert.False(DataDiskCache.Instance.Exists("no picture"));
        asset.UnloadResources();
        Assert.False(stands.IsGone);
    }

    [Fact]
    public void Each_video_has_a_file_of_its_own()
    {
        var packed = new MemoryStream();
        using (var zip = new ZipArchive(packed, ZipArchiveMode.Create, leaveOpen: true))
        using (var entry = zip.CreateEntry(VideoAsset.VIDEO_ASSET_NAME).Open()) entry.Write("video"u8);
        var address = Serve("a.bundle", packed.ToArray());
        var first = new VideoAsset(new() { FullUrl = address, SaveToDisk = true }, null);
        var second = new VideoAsset(new() { FullUrl = address }, null);
        Load(first);
        using var offline = Services.Faults.Offline();
        Load(second);
        Assert.NotEqual(first.Clip, second.Clip);
        first.UnloadResources();
        Assert.Equal("video", File.ReadAllText(second.Clip!));

        Folders.User = Folders.User; // as after the program was killed
        var third = new VideoAsset(new() { FullUrl = address }, null);
        Load(third);
        Assert.Equal([third.Clip!], Directory.GetFiles(Folders.Passing));
    }
}
