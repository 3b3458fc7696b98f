using System.Text;
using ModelToolkit.Storage;

namespace ModelToolkit.Tests.Storage;

public sealed class DataDiskCacheTests : ContentTest
{
    private static DataDiskCache Cache => DataDiskCache.Instance;

    private static byte[] Bytes(string text) => Encoding.UTF8.GetBytes(text);

    [Fact]
    public void A_file_has_one_key_whichever_way_it_is_written()
    {
        Cache.SaveRawData("file:///sdcard/x.json", Bytes("a"));
        Assert.Equal(Bytes("a"), Cache.LoadRawBytes("/sdcard/x.json"));
        Cache.Delete("file:///sdcard/x.json"); // keys can be deleted as they are listed
        Assert.True(Cache.Exists("file:///sdcard/x.json"));
        Cache.Delete("/sdcard/x.json");
        Assert.False(Cache.Exists("/sdcard/x.json"));

        Cache.SaveRawData(@"models\a.xml", Bytes("b"));
        Cache.SaveRawData(@"http://host/a\b", Bytes("c"));
        Cache.SaveRawData("file:///./a.png", Bytes("d"));
        Cache.SaveRawData("empty", []);
        Cache.SaveAudioClip("silent", []); // saving fails, and only logs the error
        Assert.Equal(["./a.png", @"http://host/a\b", "models/a.xml"], Cache.CacheEntries.Keys.Order(StringComparer.Ordinal));
        Assert.True(Cache.Exists([]));
        Assert.False(Cache.Exists(["models/a.xml", "b"]));
        Assert.Null(Cache.LoadRawBytes("b"));
        Assert.Throws<KeyNotFoundException>(() => Cache.GetEntryFilePath("b"));
    }

    [Fact]
    public void The_folder_lives_as_long_as_its_version()
    {
        Cache.SaveRawData("a|b", Bytes("kept"));
        var removed = new List<string>();
        Cache.OnDataRemove += removed.Add;
        DataDiskCache.DestroyInstance();
        Assert.Equal(["a|b"], removed);
        Directory.CreateDirectory(Path.Combine(DataDiskCache.DataCachePath, "Images"));
        var versionFile = Path.Combine(DataDiskCache.DataCachePath, "cache_version.txt");
        File.WriteAllText(versionFile, File.ReadAllText(versionFile), Encoding.UTF8); // as editors save it, with a byte order mark
        Assert.Equal(Bytes("kept"), Cache.LoadRawBytes("a|b"));
        Assert.False(Directory.Exists(Path.Combine(DataDiskCache.DataCachePath, "Images")));

        foreach (var version in (string[])["2", "", ""]) // without a version the cache starts empty each time
        {
            DataDiskCache.DestroyInstance();
            DataDiskCache.CachePreferences.CacheVersion = version;
            Assert.Empty(Cache.CacheEntries);
            Cache.SaveRawData("a", Bytes("new"));
        }

        DataDiskCache.DestroyInstance();
        DataDiskCache.CachePreferences.DataDiskCacheLimitMB = 0;
        Assert.ThrowsAny<ArgumentException>(() => Cache);
        DataDiskCache.CachePreferences.DataDiskCacheLimitMB = 1;
        Cache.SaveRawData("large", new byte[1024 * 1024 + 1]);
        Cache.SaveRawData("fits", new byte[1024 * 1024]);
        Assert.Equal(["fits"], Cache.CacheEntries.Keys);
        Assert.Throws<ArgumentOutOfRangeException>(() => DataDiskCachePolicyFactory.Create((DataDiskCachePolicy)2));
    }

    [Fact]
    public void What_is_cached_after_the_textures_were_cleared_outlives_a_restart()
    {
        Cache.SaveTexture("old", Bytes("picture"));
        Cache.ClearTextures(withFiles: true);
        Cache.SaveTexture("new", Bytes("picture"));
        DataDiskCache.DestroyInstance();
        Assert.Equal(["new"], Cache.CacheEntries.Keys);
    }

    [Fact]
    public void An_index_that_cannot_be_written_costs_no_value()
    {
        Cache.SaveRawData("a", Bytes("kept"));
        DataDiskCache.DestroyInstance();
        Assert.True(Cache.Exists("a"));
        var index = Path.Combine(DataDiskCache.DataCachePath, "entrylookups.json");
        File.Delete(index);
        Directory.CreateDirectory(index);
        Assert.Equal(Bytes("kept"), Cache.LoadRawBytes("a"));
        Assert.Equal(Bytes("kept"), Cache.LoadRawBytes("a"));
        Assert.Null(Cache.LoadRawBytes("b"));
    }

    [Theory]
    [InlineData("cache_version.txt")]
    [InlineData("entrylookups.json")]
    [InlineData("filelookups.json")]
    public void A_cache_with_a_file_on_a_bad_place_of_the_disk_begins_anew(string name)
    {
        if (!BadPlace.Exists) return;
        Cache.SaveRawData("a", Bytes("old"));
        DataDiskCache.DestroyInstance();
        BadPlace.Put(Path.Combine(DataDiskCache.DataCachePath, name));
        for (var start = 0; start < 2; start++)
        {
            Assert.Equal(start == 1, Cache.Exists("a"));
            Cache.SaveRawData("a", Bytes("new"));
            DataDiskCache.DestroyInstance();
        }
    }

    [Fact]
    public void A_folder_that_cannot_be_made_costs_only_what_would_have_been_kept()
    {
        File.WriteAllText(DataDiskCache.DataCachePath, "in its place");
        Cache.Ensure();
        Cache.SaveRawData("a", Bytes("new"));
        Assert.Equal((false, null, 0), (Cache.Exists("a"), Cache.LoadRawBytes("a"), Cache.CacheEntries.Count));
        Cache.Drop("a");
        File.Delete(DataDiskCache.DataCachePath);
        DataDiskCache.DestroyInstance();
        Cache.SaveRawData("a", Bytes("new"));
        Assert.True(Cache.Exists("a"));
    }

    [Fact]
    public void Answers_are_found_again_by_their_address()
    {
        Assert.Equal("98500190-d23c-b04f-d696-3f7d28e17f72", QuilloCache.GetCachedName("abc")); // the digest read as a number of 128 bits
        Assert.Null(QuilloCache.GetRawData("http://host/a"));
        QuilloCache.SaveRequestResult("http://host/a", [1, 2, 3]);
        Assert.Equal([1, 2, 3], QuilloCache.GetRawData("http://host/a"));
        Assert.False(QuilloCache.HasCachedEntry("http://host/A"));
    }
}
