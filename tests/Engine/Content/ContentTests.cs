using System.IO.Compression;
using System.Text;
using System.Text.Json;
using Engine.Content;
using Engine.Objects;
using Engine.Pictures;
using Engine.Storage;
using Engine.Time;

namespace Engine.Tests.Content;

public sealed class ContentTests : IDisposable
{
    private readonly EngineRun run = EngineRun.StartByHand();
    private readonly string before = Folders.Packaged;

    public ContentTests() => Folders.Packaged = Path.Combine(Folders.User, "packaged");

    public void Dispose()
    {
        Folders.Packaged = before;
        run.Dispose();
    }

    private static void Write(string path, string text)
    {
        var file = Path.Combine(Folders.Packaged, path);
        Directory.CreateDirectory(Path.GetDirectoryName(file)!);
        File.WriteAllText(file, text);
    }

    [Fact]
    public void Packaged_content_is_found_beside_the_program()
    {
        Folders.Packaged = before;
        Assert.NotNull(Packaged.Load<string>("bricks"));
    }

    [Fact]
    public void A_damaged_document_is_named_and_left_out_or_ends_the_program()
    {
        Write("list.json", "[1, 2");
        Assert.Null(Packaged.Read("list", Parse));
        Assert.Null(Packaged.Read("none", Parse));
        Assert.Throws<DamagedProgramException>(static () => Packaged.Need("list", Parse));
        Assert.Contains("list.json", Assert.Throws<DamagedProgramException>(static () => HandClock.Advance(1)).Message);
        Assert.Collection(LoggedErrors.Take(), static first => Assert.Contains("list.json", first.Text),
            static second => Assert.Contains("none", second.Text));

        static int[]? Parse(string text) => JsonSerializer.Deserialize<int[]>(text);
    }

    private sealed record Settings(int Level);

    [Template("Logger Config", Label = "test settings")]
    private static class LoggerConfig
    {
        public static Settings Make() => new(3);
    }

    [Template("Other Config", Label = "test settings")]
    private static class OtherConfig
    {
        public static Settings Make() => new(4);
    }

    [Fact]
    public async Task Resources_are_found_by_name_and_type_in_any_letter_case()
    {
        Write("Texts/Hello.txt", "hello");
        Write("Texts/World.json", "{}");
        Write("Texts/Deep/Lost.txt", "lost");
        Write("Texts/data.bin", "raw");

        Assert.Equal("hello", Packaged.Load<string>("texts/hello"));
        Assert.Same(Packaged.Load<string>("texts/hello"), Packaged.Load<string>("Texts/HELLO"));
        Assert.Null(Packaged.Load<string>("texts/data"));
        Assert.Equal("raw"u8.ToArray(), Packaged.Load<byte[]>("texts/data"));
        Assert.Equal(["hello", "{}"], Packaged.LoadAll<string>("texts"));
        Assert.Null(Packaged.Load<string>("nothing"));
        Write("Flags/GB.svg", """<svg xmlns="http://www.w3.org/2000/svg" width="30" height="20"><rect width="30" height="20"/></svg>""");
        Packaged.Forget();
        Assert.Equal(("GB", 30), (Packaged.Load<Sprite>("Flags/GB")!.Name, Packaged.Load<Sprite>("flags/gb")!.Size.X));
        Assert.Null(Packaged.File("../Texts/Hello.txt"));
        Assert.EndsWith("Texts/Deep/Lost.txt", Packaged.File("texts/deep/lost.TXT"));

        Assert.Same(Packaged.Load<Settings>("logger config"), Packaged.Load<Settings>("Logger Config"));
        var later = Packaged.LoadLater<string>("texts/world");
        HandClock.AdvanceUntil(() => later.IsCompleted);
        Assert.Equal("{}", await later);
    }

    [Fact]
    public void Labelled_assets_arrive_one_by_one_until_released()
    {
        var levels = new List<int>();
        var load = Labelled.Load<Settings>("test settings", settings => levels.Add(settings.Level));
        Assert.Equal(0, load.Progress);
        HandClock.Advance(HandClock.FrameTime);
        Assert.Equal((0.5f, false), (load.Progress, load.IsDone));
        HandClock.Advance(HandClock.FrameTime);
        Assert.True(load.IsDone);
        Assert.Equal([3, 4], levels);

        Labelled.Load<Settings>("test settings", settings => levels.Add(settings.Level)).Release();
        HandClock.Advance(1);
        Assert.Equal(2, levels.Count);
        Assert.True(Labelled.Load<Settings>("unknown", _ => { }).IsDone);
    }

    private static byte[] Zip(params (string Name, string Text)[] files)
    {
        var memory = new MemoryStream();
        using (var zip = new ZipArchive(memory, ZipArchiveMode.Create))
            foreach (var (name, text) in files)
                using (var entry = zip.CreateEntry(name).Open()) entry.Write(Encoding.UTF8.GetBytes(text));
        return memory.ToArray();
    }

    [Fact]
    public void Bundles_give_their_contents_by_name_and_type()
    {
        var bundle = Bundle.Open(Zip(("part/Design.txt", "geometry"), ("part/design.bin", "raw"), ("more.json", "{}")))!;
        Assert.Equal("geometry", bundle.Get<string>("design"));
        Assert.Equal("raw", Encoding.UTF8.GetString(bundle.Get<byte[]>("design.bin")!));
        Assert.Null(bundle.Get<string>("nothing"));
        Assert.Equal(["geometry", "{}"], bundle.GetAll<string>());
        bundle.Close();

        Assert.Null(Bundle.Open("<html>sign in first</html>"u8.ToArray()));
    }

    [Fact]
    public void A_picture_that_is_too_large_is_not_even_unpacked()
    {
        var memory = new MemoryStream();
        using (var zip = new ZipArchive(memory, ZipArchiveMode.Create))
        using (var entry = zip.CreateEntry("large.png", CompressionLevel.Fastest).Open())
            for (var written = 0; written <= Texture.LargestFile; written += 1 << 20) entry.Write(new byte[1 << 20]);
        var bundle = Bundle.Open(memory.ToArray())!;
        var before = GC.GetAllocatedBytesForCurrentThread();
        Assert.Null(bundle.Get<Texture>("large"));
        Assert.InRange(GC.GetAllocatedBytesForCurrentThread() - before, 0, 1 << 20);
        Assert.Contains("large.png", Assert.Single(LoggedErrors.Take()).Text);
    }

    [Fact]
    public void Pictures_that_are_only_too_large_together_are_not_all_unpacked()
    {
        using var plain = new Texture(1024, 1024);
        var (picture, memory) = (plain.ToPng(), new MemoryStream());
        using (var zip = new ZipArchive(memory, ZipArchiveMode.Create))
            for (var i = 0; i < 20; i++)
                using (var entry = zip.CreateEntry($"{i}.png").Open()) entry.Write(picture);
        var bundle = Bundle.Open(memory.ToArray())!;
        bundle.Room = 15 << 20;
        var unpacked = bundle.GetAll<Texture>().Count;
        Assert.InRange(unpacked, 3, 4);
        Assert.Equal(20 - unpacked, LoggedErrors.Take().Length);
    }

    [Fact]
    public void The_bundle_cache_knows_versions_and_drops_the_oldest()
    {
        var cache = new BundleCache(Path.Combine(Folders.Cache, "bundles"));
        const string first = "0123456789ABCDEF0123456789abcdef", second = "01234567-89ab-cdef-0123-456789abcde0";
        var stored = cache.Store("300_2", first, new byte[10])!;
        Assert.Equal(Path.Combine(cache.Folder, "300_2", first.ToLowerInvariant()), Path.GetDirectoryName(stored));
        Assert.Null(cache.Find("300_2", second));
        Assert.Equal(stored, cache.Newest("300_2"));
        File.SetLastWriteTimeUtc(stored, DateTime.UtcNow.AddHours(-1));

        cache.Limit = 25;
        cache.Store("301_1", second, new byte[10]);
        Assert.NotNull(cache.Find("300_2", first));
        cache.Store("302_1", second, new byte[10]);
        Assert.Null(cache.Find("300_2", first));
        Assert.NotNull(cache.Find("301_1", "0123456789abcdef0123456789abcde0"));

        Assert.Null(cache.Store("../outside", first, []));
        Assert.Equal(BundleCache.Hash("nonce"), BundleCache.Hash("other nonsense"));
    }

    [Fact]
    public void Text_tables_know_their_locales_and_fallbacks()
    {
        Write("TextTables/Platform/en.json", """{"ok":"OK"}""");
        Write("TextTables/Platform/fr.json", """{"ok":"D’accord"}""");
        Write("TextTables/Steps/fr-CA.json", "{}");
        TextTables.Forget();
        Assert.Equal(["en", "fr", "fr-CA"], TextTables.Locales);
        Assert.Equal(["fr", "en"], TextTables.FallbacksOf("fr-CA"));
        Assert.Equal(("D’accord", null), (TextTables.Find("Platform", "fr", "ok"), TextTables.Find("Platform", "fr-CA", "ok")));
    }
}
