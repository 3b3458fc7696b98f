/*
 * Checks the two JSON documents that hold the index: one maps keys to entry texts, the other maps
 * keys to file names. The tests fill a cache, then read the documents back through `Records` or
 * replace them through `Rewrite` or raw bytes, and load them again. Plain `Load` and
 * `LoadAndRepair` differ in how they treat bad records. xUnit makes a new instance for each test,
 * so no folder is shared between tests.
 */
using System.Text.Json.Nodes;
using DiskCache.Store;
using Engine;
using Engine.Time;

namespace DiskCache.Tests;

public sealed class IndexTests : IDisposable
{
    private const string EntriesName = "entrylookups.json", FilesName = "filelookups.json";
    private readonly CacheFolder folder = new();

    public void Dispose() => folder.Dispose();

    [Fact]
    public void Entry_texts_have_five_fields()
    {
        // The fields are key, size, offset of the last access, access count and creation time.
        // `Refresh` raises the count from 2 to 3 and leaves the size and creation time alone.
        var entry = new CacheEntry<string>("abc", 5000, 0, 2, 7);
        Assert.Equal("abc|5000|0|2|7", entry.SaveToString());
        entry.Refresh();
        Assert.Equal("abc|5000|0|3|7", entry.SaveToString());
        var read = CacheEntry<int>.GenerateFromString("12|30|-5|4|9");
        Assert.Equal((12, 30ul, -5L, 4ul, 9ul), (read.Key, read.Size, read.LastAccessedOffsetTicks, read.AccessCount, read.CreationTime));

        Assert.Throws<ArgumentNullException>("data", () => CacheEntry<string>.GenerateFromString(" "));
        // Four fields and six fields are both refused; only five will do.
        foreach (var fields in (string[])["a|1|0|0", "a|1|0|0|0|0"])
            Assert.StartsWith("The data string is not in the correct format.",
                Assert.Throws<ArgumentException>("data", () => CacheEntry<string>.GenerateFromString(fields)).Message);
        Assert.Throws<ArgumentException>("size", () => CacheEntry<string>.GenerateFromString("a|0|0|0|0"));
        Assert.Throws<FormatException>(() => CacheEntry<string>.GenerateFromString("a|x|0|0|0"));
        // 2147483648 is one above the largest `int`, so parsing limits the count to that range
        // although `AccessCount` is compared as a `ulong`.
        Assert.Throws<OverflowException>(() => CacheEntry<string>.GenerateFromString("a|1|0|2147483648|0"));
    }

    [Fact]
    public void The_files_are_whole_documents_after_every_change()
    {
        using var cache = folder.Open();
        for (var i = 0; i < 20; i++)
        {
            // The key holds quotes, a non-ASCII letter and the field separator itself, so it tests
            // both the JSON escaping and the splitting of the entry text.
            cache.Set("one \"key\" | ü", $"value {i}");
            // Equal contents under different keys force numbered file names, and the removals
            // below free some of them again.
            cache.Set($"k{i}", "same");
            if (i % 4 == 0) cache.Remove($"k{i}");
            cache.Get("one \"key\" | ü");
            cache.Save();

            var records = Records(EntriesName);
            var names = Records(FilesName);
            // A reader of the index lets a later record replace an earlier one.
            Assert.Equal(cache.GetFullFilePath(key: "one \"key\" | ü"), folder.In(names["one \"key\" | ü"]));
            // For i = 10 the value is "value 10", so the text goes on with 8 for the size, 0 for
            // the offset and 1 for the count: `Set` began a new entry at 0 and `Get` raised it
            // once.
            Assert.StartsWith($"one \"key\" | ü|{$"value {i}".Length}|0|1|", records["one \"key\" | ü"]);
            foreach (var key in cache.EntryLookup.Keys) Assert.True(File.Exists(folder.In(names[key])));
        }
        var document = File.ReadAllText(folder.In(FilesName));
        Assert.StartsWith("""{"$type":"FileDictValue[]","$values":[{"$type":"FileDictValue","Key":""", document);
        Assert.EndsWith("\"}]}", document);

        // The last access time is left out of the comparison; size, count and creation time must
        // come back from disk unchanged.
        var before = cache.EntryLookup.ToDictionary(pair => pair.Key,
            pair => (pair.Value.Size, pair.Value.AccessCount, pair.Value.CreationTime));
        cache.Load();
        Assert.Equal(before, cache.EntryLookup.ToDictionary(pair => pair.Key,
            pair => (pair.Value.Size, pair.Value.AccessCount, pair.Value.CreationTime)));
    }

    [Fact]
    public void The_files_do_not_grow_for_ever()
    {
        using var cache = folder.Open();
        cache.Set("a", "value");
        for (var i = 0; i < 5000; i++)
        {
            cache.Get("a");
            cache.Save();
        }
        // One record takes more than 50 bytes, so 5000 appended ones would exceed 250,000. Staying
        // below 200,000 means that superseded records are dropped along the way.
        Assert.InRange(new FileInfo(folder.In(EntriesName)).Length, 1, 200_000);
        Assert.EndsWith("}]}", File.ReadAllText(folder.In(EntriesName)));
        cache.Load();
        Assert.Equal(5000ul, cache.EntryLookup["a"].AccessCount);
    }

    [Fact]
    public void The_order_of_use_survives_a_restart()
    {
        // With the clock moved by hand, each use gets a distinct time and the order of eviction is
        // certain.
        using var run = EngineRun.StartByHand();
        using (var first = folder.Open())
        {
            foreach (var key in (string[])["a", "b", "c"])
            {
                first.Set(key, "12345" + key);
                HandClock.Advance(2);
            }
            first.Get("a"); // "b" is now the least recently used entry
            HandClock.Advance(2);
            first.Set("d", "12345d");
        }
        using var second = folder.Open();
        HandClock.Advance(2);
        second.Get("c");
        // `second` is still open when `third` loads, so this call has to bring the new access to
        // disk.
        second.Save();
        using var third = folder.Open();
        Assert.All(third.EntryLookup.Values, entry => Assert.True(entry.LastAccessed <= Clock.LocalNow));
        // Each value has 6 bytes and the order from oldest to latest use is now b, a, d, c.
        // Capacities of 18, 12 and 6 hold three, two and one of them, so b, a and d go in turn.
        third.SetMaximumCapacity(18);
        Assert.Equal(["a", "c", "d"], third.EntryLookup.Keys.Order());
        third.SetMaximumCapacity(12);
        Assert.Equal(["c", "d"], third.EntryLookup.Keys.Order());
        third.SetMaximumCapacity(6);
        Assert.Equal(["c"], third.EntryLookup.Keys);
    }

    [Fact]
    public void A_damaged_index_costs_only_the_damaged_record()
    {
        using (var cache = folder.Open())
            for (var i = 0; i < 10; i++) cache.Set($"key{i}", $"value{i}");
        var entries = File.ReadAllBytes(folder.In(EntriesName));
        var files = File.ReadAllBytes(folder.In(FilesName));
        for (var round = 0; round < 200; round++)
        {
            // The round is the seed, so a failing round can be repeated with the same damage.
            var random = new Random(round);
            var (name, good) = round % 2 == 0 ? (EntriesName, entries) : (FilesName, files);
            var bad = good.ToArray();
            // Damages one run of bytes, or cuts off the end as if it had never reached the disk.
            if (round % 3 == 0) bad = bad[..^random.Next(1, 60)];
            else random.NextBytes(bad.AsSpan(random.Next(bad.Length - 5), 5));
            // Both documents are restored first; otherwise the damage of the previous round would
            // add to this one.
            File.WriteAllBytes(folder.In(EntriesName), entries);
            File.WriteAllBytes(folder.In(FilesName), files);
            File.WriteAllBytes(folder.In(name), bad);
            // Repair deletes value files that have lost their record, so it works on a copy and
            // leaves the ten files intact for later rounds.
            var copy = Directory.CreateTempSubdirectory("cache").FullName;
            foreach (var file in Directory.GetFiles(folder.Path)) File.Copy(file, Path.Combine(copy, Path.GetFileName(file)));

            using (var cache = new DiskCache<string>(copy, new NoPolicy(), 1000))
            {
                cache.LoadAndRepair(_ => { });
                // `ContainsKey` comes first because `Get` throws for a missing key. A key with a
                // wrong value counts as lost.
                var left = Enumerable.Range(0, 10).Count(i => cache.ContainsKey($"key{i}") && cache.Get($"key{i}") == $"value{i}");
                Assert.True(left >= 8, $"round {round}: {left} left"); // two records may share the damaged bytes
                // The repaired index must also accept a new record and be readable by the strict
                // `Load`.
                cache.Set("new", "value");
                cache.Load();
                Assert.Equal("value", cache.Get("new"));
            }
            Directory.Delete(copy, recursive: true);
        }
    }

    [Fact]
    public void Loading_is_strict_alone_and_forgiving_with_repair()
    {
        using var cache = folder.Open();
        File.WriteAllText(folder.In(FilesName), "{}");
        cache.Load(); // without an entries document, loading changes nothing
        File.WriteAllText(folder.In(EntriesName), "no index at all");
        cache.Load();
        Assert.Empty(cache.EntryLookup);

        cache.Set("good", "value");
        cache.Set("gone", "value of gone");
        cache.Set("nameless", "value of nameless");
        var goodName = Path.GetFileName(cache.GetFullFilePath(key: "good"));
        File.Delete(cache.GetFullFilePath(key: "gone"));
        // Four cases: "good" has a file name with a foreign directory before it, "gone" names a
        // file that does not exist, "nameless" has no file record, and "bad" has too few fields.
        Rewrite(EntriesName, "EntryDictValue[]", "EntryDictValue",
            ("good", "good|5|0|0|1"), ("gone", "gone|13|0|0|1"), ("nameless", "nameless|17|0|0|1"), ("bad", "bad|none"));
        Rewrite(FilesName, "FileDictValue[]", "FileDictValue", ("good", "/elsewhere/" + goodName), ("gone", new string('A', 64) + "000"));
        Assert.Throws<ArgumentException>("data", cache.Load);
        // The failed load leaves the entries in memory as they were before it.
        Assert.Equal(["gone", "good", "nameless"], cache.EntryLookup.Keys.Order());

        File.WriteAllText(folder.In("foreign.txt"), "");
        var reports = new List<string>();
        cache.LoadAndRepair(reports.Add);
        // Just the unreadable record is reported; "gone" and "nameless" are dropped silently.
        Assert.Contains("'bad'", Assert.Single(reports));
        Assert.Equal("value", cache.Get("good"));
        Assert.Equal(["good"], cache.EntryLookup.Keys);
        // The file of "nameless" is deleted since no record claims it, while "foreign.txt" stays
        // because its name is not that of a value file.
        Assert.Equal(new[] { goodName, "foreign.txt" }.Order(), folder.Files);
    }

    [Fact]
    public void A_record_that_names_no_file_of_the_cache_or_anothers_costs_nothing_else()
    {
        using var cache = folder.Open();
        foreach (var key in (string[])["a", "b", "c"]) cache.Set(key, "value of " + key);
        var names = Records(FilesName);
        // a and b claim the same file. The name for c has the right length, 64 digits and a
        // three-digit number, but consists of NUL characters.
        Rewrite(FilesName, "FileDictValue[]", "FileDictValue", ("a", names["a"]), ("b", names["a"]), ("c", new string('\0', 67)));

        cache.LoadAndRepair(_ => { });
        // Either a or b may keep the file, so the test accepts both keys; the value is that of a
        // in either case.
        var left = Assert.Single(cache.EntryLookup.Keys);
        Assert.Equal("value of a", cache.Get(left));
        Assert.Equal(names["a"], Assert.Single(folder.Files));
    }

    /// <summary>
    /// Parsing throws if the document is not complete JSON, so a call to this method is a check in
    /// itself.
    /// </summary>
    private Dictionary<string, string> Records(string name)
    {
        var records = new Dictionary<string, string>();
        foreach (var record in JsonNode.Parse(File.ReadAllText(folder.In(name)))!["$values"]!.AsArray())
            records[(string)record!["Key"]!] = (string)record["Value"]!;
        return records;
    }

    /// <summary>
    /// Replaces the whole document. `JsonObject` keeps the order of insertion, so `$type` comes
    /// first, as in the documents that the cache writes.
    /// </summary>
    private void Rewrite(string name, string listType, string recordType, params (string Key, string Value)[] records)
    {
        var list = new JsonArray([.. records.Select(record =>
            new JsonObject { ["$type"] = recordType, ["Key"] = record.Key, ["Value"] = record.Value })]);
        File.WriteAllText(folder.In(name), new JsonObject { ["$type"] = listType, ["$values"] = list }.ToJsonString());
    }

    /// <summary>
    /// Evicts nothing, so an entry missing after a repair was lost to the damage and not to the
    /// capacity.
    /// </summary>
    private sealed class NoPolicy : ICachePolicy<string>
    {
        public List<ICacheEntry<string>> GetExpiredEntries(IEnumerable<ICacheEntry<string>> entries, ulong maximumStorageCapacity) => [];
    }
}
