/*
 * Compares a disk cache with plain files in temporary folders that are deleted afterwards. Run
 * makes the values once and passes the same arrays to each comparison, which change single bytes
 * in them as they go. Compare measures opening, storing and reading with 0, 10,000 and 50,000
 * entries already present, and storing into a full cache. CompareContent does the storing and
 * reading with the shared DataDiskCache instance.
 */
using DiskCache.Policies;
using DiskCache.Store;
using Engine.Storage;
using ModelToolkit.Storage;
using Newtonsoft.Json.Linq;

namespace Benchmarks.DiskCache;

/// <summary>Opening against parsing the index, storing and reading against plain files.</summary>
internal sealed class DiskCacheBenchmark : IBenchmark
{
    private const int Values = 1000, Size = 10_000;

    public void Run()
    {
        var values = new byte[Values][];
        // Seeding with the index gives the same bytes in each run of the program.
        for (var i = 0; i < Values; i++) new Random(i).NextBytes(values[i] = new byte[Size]);
        foreach (var entries in (int[])[0, 10_000, 50_000]) Compare(entries, values);
        CompareContent(values);
    }

    /// <summary>Measures the cache that is used for all content, which also verifies what it reads.</summary>
    private static void CompareContent(byte[][] values)
    {
        // The user folder and the version are set before Instance is first used here, so that the
        // cache works in the temporary folder.
        Folders.User = Directory.CreateTempSubdirectory("user").FullName;
        DataDiskCache.CachePreferences.CacheVersion = "1";
        var cache = DataDiskCache.Instance;
        // Gives each measured run names of its own, so that it makes new files instead of
        // overwriting. Reading uses the names of round 0, which the first run has written.
        var round = 0;
        var write = Measure.Milliseconds(() =>
        {
            for (var i = 0; i < Values; i++) File.WriteAllBytes(Path.Combine(Folders.Cache, $"{round}-{i}"), values[i]);
            round++;
        });
        var read = Measure.Milliseconds(() =>
        {
            for (var i = 0; i < Values; i++)
                File.ReadAllBytes(Path.Combine(Folders.Cache, $"0-{i}"));
        });
        // Starts again at 0, so that the keys "0-0" to "0-999" exist for reading.
        round = 0;
        var set = Measure.Milliseconds(() =>
        {
            // Changing a byte makes the content differ from what the run before stored under
            // another key.
            for (var i = 0; i < Values; i++) { values[i][2]++; cache.SaveRawData($"{round}-{i}", values[i]); }
            round++;
        });
        var get = Measure.Milliseconds(() => { for (var i = 0; i < Values; i++) cache.LoadRawBytes($"0-{i}"); });
        // Ends the instance before its folder is deleted.
        DataDiskCache.DestroyInstance();
        Directory.Delete(Folders.User, recursive: true);
        Console.WriteLine(
            $"  content: store {set:0.0} ms, {set / write:0.0} times plain files; read {get:0.0} ms, {get / read:0.0} times; " +
                $"both {(set + get) / (write + read):0.0} times");
    }

    /// <summary>
    /// Works on two fresh folders, one for the cache and one for the plain files, and prints the
    /// ratios for one number of existing entries.
    /// </summary>
    private static void Compare(int entries, byte[][] values)
    {
        var folder = Directory.CreateTempSubdirectory("cache").FullName;
        var plain = Directory.CreateTempSubdirectory("plain").FullName;
        try
        {
            // Each entry holds only the 4 bytes of its number, so 50,000 of them take 200,000
            // bytes of values, far below the capacity. The cache is disposed of before its folder
            // is parsed and opened again.
            using (var cache = new DiskCache<string>(folder, new LruCachePolicy<string>(), 10_000_000_000))
                for (var i = 0; i < entries; i++)
                    cache.SetValue($"https://content.example/documents/{i}", new MemoryStream(BitConverter.GetBytes(i)));

            Console.WriteLine($"  {entries} entries");
            if (entries > 0)
            {
                // Only the .json files directly in the folder count as the index.
                var documents = Directory.GetFiles(folder, "*.json");
                // Parsed twice for comparison: JObject builds a full tree of objects, JsonDocument
                // only a table over the bytes.
                var parse = Measure.Milliseconds(() => { foreach (var document in documents) JObject.Parse(File.ReadAllText(document)); });
                var fastParse = Measure.Milliseconds(() =>
                {
                    foreach (var document in documents) System.Text.Json.JsonDocument.Parse(File.ReadAllBytes(document)).Dispose();
                });
                DiskCache<string>? opened = null;
                // The step between runs disposes of the opened cache, so that the next run opens
                // the same folder afresh.
                var open = Measure.Milliseconds(() =>
                {
                    opened = new DiskCache<string>(folder, new LruCachePolicy<string>(), 10_000_000_000);
                    opened.LoadAndRepair(Console.WriteLine);
                }, between: () => opened!.Dispose());
                Console.WriteLine(
                    $"    open {open:0.0} ms, parse the index {parse:0.0} ms (into a bare token table {fastParse:0.0} ms): " +
                        $"{open / parse:0.0} times");
            }

            // Declared inside the try block, so it is disposed of before the finally block deletes
            // its folder.
            using var store = new DiskCache<string>(folder, new LruCachePolicy<string>(), 10_000_000_000);
            store.LoadAndRepair(Console.WriteLine);
            var round = 0;
            var write = Measure.Milliseconds(() =>
            {
                for (var i = 0; i < Values; i++) File.WriteAllBytes(Path.Combine(plain, $"{round}-{i}"), values[i]);
                round++;
            });
            var read = Measure.Milliseconds(() => { for (var i = 0; i < Values; i++) File.ReadAllBytes(Path.Combine(plain, $"0-{i}")); });
            round = 0;
            var set = Measure.Milliseconds(() =>
            {
                // One run stores 1,000 × 10,000 bytes = 10 MB under new keys. The byte changed
                // here is another than in the full cache's runs.
                for (var i = 0; i < Values; i++) { values[i][0]++; store.SetValue($"{round}-{i}", new MemoryStream(values[i])); }
                round++;
            });
            // Each read includes a Save and reads the stream to its end, so that the time covers
            // the content and not just the opening.
            var get = Measure.Milliseconds(() =>
            {
                for (var i = 0; i < Values; i++)
                {
                    using var stream = store.GetValue($"0-{i}");
                    store.Save();
                    stream.ReadExactly(new byte[stream.Length]);
                }
            });
            // Stays 0 and is printed so when the cache began without entries. Otherwise the
            // capacity is lowered to the sum of the sizes now held, which leaves no room for
            // another value.
            var full = 0.0;
            if (entries > 0)
            {
                // Every value pushes out the one that was used least recently.
                store.SetMaximumCapacity(store.EntryLookup.Values.Aggregate(0UL, (sum, entry) => sum + entry.Size));
                // Counts on from the rounds above, with a prefix that keeps the keys new; a known
                // key would replace its value instead of pushing another out.
                full = Measure.Milliseconds(() =>
                {
                    for (var i = 0; i < Values; i++) { values[i][1]++; store.SetValue($"full {round}-{i}", new MemoryStream(values[i])); }
                    round++;
                }, runs: 3);
            }
            Console.WriteLine(
                $"    store {Values} values {set:0.0} ms, plain files {write:0.0} ms: {set / write:0.0} times; " +
                    $"into a full cache {full:0.0} ms");
            Console.WriteLine($"    read {Values} values {get:0.0} ms, plain files {read:0.0} ms: {get / read:0.0} times");
        }
        finally
        {
            Directory.Delete(folder, recursive: true);
            Directory.Delete(plain, recursive: true);
        }
    }
}
