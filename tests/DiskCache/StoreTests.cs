/*
 * Exercises the store through its public calls and compares the outcome with the real files in the
 * folder. A value file is named after the SHA-256 hash of its content plus a three-digit number,
 * which `Hash` lets the tests predict. The tests cover naming, events, open readers, clearing,
 * disposal and parallel use. Each has its own folder, and a cache declared with `using` closes at
 * the end of the test, before `Dispose` deletes that folder.
 */
using System.Security.Cryptography;
using System.Text;
using DiskCache.Policies;
using DiskCache.Store;

namespace DiskCache.Tests;

public sealed class StoreTests : IDisposable
{
    private readonly CacheFolder folder = new();

    public void Dispose() => folder.Dispose();

    /// <summary>
    /// Must encode as `CacheTexts.Set` does, and in upper-case hex, or the expected names would not
    /// match.
    /// </summary>
    private static string Hash(string text) => Convert.ToHexString(SHA256.HashData(Encoding.UTF8.GetBytes(text)));

    [Fact]
    public void Invalid_arguments_are_refused_and_a_missing_folder_is_not_created()
    {
        var policy = new LruCachePolicy<string>();
        Assert.Throws<ArgumentNullException>("directoryPath", () => new DiskCache<string>(" ", policy, 1));
        Assert.Throws<ArgumentNullException>("cachePolicy", () => new DiskCache<string>(folder.Path, null!, 1));
        var missing = folder.In("missing");
        var error = Assert.Throws<DirectoryNotFoundException>(() => new DiskCache<string>(missing, policy, 1));
        Assert.Equal($"The cache directory does not exist. The directory at '{missing}' must be present.", error.Message);
        Assert.False(Directory.Exists(missing));
        Assert.StartsWith("The storage capacity must be at least 1 byte. Given: 0",
            Assert.Throws<ArgumentOutOfRangeException>("storageCapacity", () => new DiskCache<string>(folder.Path, policy, 0)).Message);
        Assert.Throws<ArgumentOutOfRangeException>("pollingInterval", () => new DiskCache<string>(folder.Path, policy, 1, TimeSpan.Zero));

        using var cache = folder.Open();
        Assert.Equal(TimeSpan.FromMinutes(1), cache.PollingInterval);
        // Wrong arguments throw in the call itself, not in the returned task.
        Action askNothing = () => _ = cache.ContainsKeyAsync(null!), setNothing = () => _ = cache.SetValueAsync("a", null!);
        Assert.Throws<ArgumentNullException>("key", askNothing);
        Assert.Throws<ArgumentNullException>("value", setNothing);
        // An empty value is refused because an entry needs a size of at least 1; neither an entry
        // nor a partly written file may remain.
        Assert.Throws<ArgumentException>("size", () => cache.Set("a", ""));
        Assert.False(cache.ContainsKey("a"));
        Assert.Empty(folder.Files);
    }

    [Fact]
    public void Names_files_after_their_content_and_tells_equal_ones_apart()
    {
        using var cache = folder.Open();
        var events = new List<string>();
        cache.EntryAdded += (_, entry) => events.Add($"+{entry.Key}");
        cache.EntryUpdated += (_, entry) => events.Add($"*{entry.Key}{entry.AccessCount}");
        cache.EntryRemoved += (_, entry) => events.Add($"-{entry.Key}");
        var same = new string('x', 5000);
        var hash = Hash(same);

        cache.Set("a", same);
        Assert.Equal([hash + "000"], folder.Files);
        Assert.Equal(5000ul, cache.EntryLookup["a"].Size);
        // Raises the count to 1, so that the 0 in the "*a0" event below proves that the entry was
        // replaced.
        cache.Get("a");
        cache.Set("a", same); // the file name takes the next number once, with a new entry
        Assert.Equal([hash + "001"], folder.Files);
        // A second repeat keeps the name and raises no event, which is why the list holds one
        // update.
        cache.Set("a", same);
        Assert.Equal(["+a", "*a0"], events);

        cache.Set("b", same); // the file with the number 001 belongs to another key
        // b receives 002 even though 000 is free again.
        Assert.Equal([hash + "001", hash + "002"], folder.Files);
        // New content starts at 000 under its own hash, and the former file of b is deleted.
        cache.Set("b", "other");
        Assert.Equal(new[] { hash + "001", Hash("other") + "000" }.Order(), folder.Files);
        Assert.Equal((same, "other"), (cache.Get("a"), cache.Get("b")));
        cache.Remove("a");
        // Removing an unknown key neither throws nor raises an event.
        cache.Remove("never there");
        Assert.Equal(["+a", "*a0", "+b", "*b0", "-a"], events);
        Assert.Equal([Hash("other") + "000"], folder.Files);

        // The number is padded to three digits, so 7 becomes "007"; without a number the path ends
        // with the bare hash.
        Assert.EndsWith(hash + "007", cache.GetPath(hash, 7));
        Assert.EndsWith(hash, cache.GetPath(hash));
        // A hash must have exactly 64 hex digits: the first call passes 63, the second 64 with a
        // "g" among them.
        Assert.Throws<ArgumentException>("hash", () => cache.GetPath(hash[1..]));
        Assert.Throws<ArgumentException>("hash", () => cache.GetPath("g" + hash[1..]));
    }

    [Fact]
    public void An_unknown_file_in_the_way_does_not_lose_the_old_value()
    {
        using var cache = folder.Open();
        cache.Set("a", "old");
        // Puts a file without an entry under the very name that the next value will take. The
        // store must replace its content and only then is the old file dispensable.
        File.WriteAllText(folder.In(Hash("new") + "000"), "stray");
        cache.Set("a", "new");
        Assert.Equal("new", cache.Get("a"));
        Assert.Equal([Hash("new") + "000"], folder.Files);
    }

    [Fact]
    public async Task Takes_values_up_to_the_whole_capacity()
    {
        using var cache = folder.Open(capacity: 100_000);
        // One byte more than the capacity.
        var value = new byte[100_001];
        Assert.False(cache.TrySetValue("a", new MemoryStream(value)));
        Assert.False(await cache.TrySetValueAsync("a", new MemoryStream(value)));
        var error = await Assert.ThrowsAsync<ArgumentException>("value", () => cache.SetValueAsync("a", new MemoryStream(value)));
        Assert.StartsWith("The given stream received data that was larger than the allotted storage capacity of 100000", error.Message);
        // The size of a stream shows only while it is read, so a refused value must also leave no
        // partial file behind.
        Assert.Empty(folder.Files);

        // Starts at index 1 and so has exactly 100,000 bytes: the limit itself is allowed.
        Assert.True(await cache.TrySetValueAsync("a", new MemoryStream(value, 1, 100_000)));
        var (found, stream) = await cache.TryGetValueAsync("a");
        await using (stream) Assert.Equal((true, 100_000L), (found, stream!.Length));
    }

    [Fact]
    public void Files_that_are_being_read_are_not_evicted()
    {
        using var cache = folder.Open();
        cache.Set("a", "value");
        cache.Set("b", "other");
        var path = cache.GetFullFilePath(key: "a");
        using (cache.GetValue("a"))
        {
            Assert.True(new FileInfo(path).IsFileLocked());
            // An open reader blocks both explicit removal and eviction; b has no reader and goes.
            cache.Remove("a");
            cache.SetMaximumCapacity(1); // evicts everything
            Assert.Equal(["a"], cache.EntryLookup.Keys);
        }
        Assert.False(new FileInfo(path).IsFileLocked());
        // Setting the same capacity again starts another eviction, which now succeeds because the
        // reader is closed.
        cache.SetMaximumCapacity(1);
        Assert.Empty(cache.EntryLookup);
        Assert.Empty(folder.Files);
        // `IsFileLocked` also returns true for a file that does not exist, so true alone does not
        // prove that someone is reading.
        Assert.True(new FileInfo(path).IsFileLocked());
    }

    [Fact]
    public void A_missing_value_is_named_in_the_error()
    {
        using var cache = folder.Open();
        Assert.Equal("Could not find a value for the key 'a'", Assert.Throws<KeyNotFoundException>(() => cache.GetValue("a")).Message);
        Assert.False(cache.TryGetValue("a", out var none));
        Assert.Null(none);
        cache.Set("a", "value");
        var path = cache.GetFullFilePath(key: "a");
        File.Delete(path);
        // A missing entry makes `TryGetValue` return false, but an entry whose file has vanished
        // makes it throw. `Remove` still works then and is the way to get rid of such an entry.
        var error = Assert.Throws<FileNotFoundException>(() => cache.TryGetValue("a", out _));
        Assert.Equal(($"Expected to find a path at the path '{path}', but it does not exist.", path), (error.Message, error.FileName));
        cache.Remove("a");
        Assert.False(cache.ContainsKey("a"));
    }

    [Fact]
    public async Task Clears_entries_alone_or_the_whole_folder()
    {
        using var cache = folder.Open();
        var removed = new List<string>();
        cache.EntryRemoved += (_, entry) => removed.Add(entry.Key);
        cache.Set("a", "1");
        cache.Set("b", "2");
        // Empties the entries in memory and raises the events, but leaves the value files and the
        // index on disk, so `Load` can bring everything back.
        cache.Clear(clearFiles: false);
        Assert.Equal(["a", "b"], removed.Order());
        Assert.Equal(2, folder.Files.Length);
        cache.Load();
        Assert.Equal("1", cache.Get("a"));

        Directory.CreateDirectory(folder.In("sub/folder"));
        File.WriteAllText(folder.In("foreign"), "");
        var reader = cache.GetValue("a");
        // Clearing cannot finish while the reader holds its file, so the reader has to be disposed
        // before the await.
        var clearing = cache.ClearAsync(clearFiles: true);
        Assert.True(File.Exists(cache.GetFullFilePath(key: "a")));
        reader.Dispose();
        await clearing;
        // The index documents, the foreign file and the nested folders are gone as well, not just
        // the values.
        Assert.Empty(Directory.GetFileSystemEntries(folder.Path));

        cache.Set("c", "3");
        // Keeps the file of c on disposal, so the folder found empty below is the work of opening
        // a cache with `persistent: false`.
        cache.ClearFilesOnDispose = false;
        cache.Dispose();
        using (var passing = new DiskCache<string>(folder.Path, new LruCachePolicy<string>(), 10, persistent: false))
            Assert.Empty(folder.Files);
    }

    [Fact]
    public void Calls_after_disposal_do_not_lose_stored_values()
    {
        var cache = folder.Open();
        cache.Set("a", "kept");
        // Disposal takes the entries out of memory and raises this event. A save at that moment,
        // or after disposal, must not overwrite the index with an emptied one.
        cache.EntryRemoved += (_, _) => cache.Save(); // a listener cannot know that the files stay
        cache.Dispose();
        Assert.Throws<ObjectDisposedException>(() => cache.Set("b", "too late"));
        cache.Save();
        using var next = folder.Open();
        Assert.Equal("kept", next.Get("a"));
        Assert.Single(folder.Files);
    }

    [Fact]
    public async Task Many_threads_may_use_it_at_once()
    {
        // Seven keys of at most 104 bytes need no more than 728, so the capacity never causes an
        // eviction here.
        using var cache = folder.Open(capacity: 3_000);
        await Parallel.ForAsync(0, 400, async (i, _) =>
        {
            var key = $"k{i % 7}";
            // The arrays are all zeros in five lengths, so different keys often store equal
            // content at the same time and compete for numbered names.
            await cache.SetValueAsync(key, new MemoryStream(new byte[100 + i % 5]));
            if (i % 3 == 0) cache.Remove($"k{i % 5}");
            try
            {
                var (found, stream) = await cache.TryGetValueAsync(key);
                if (found) await stream!.DisposeAsync();
            }
            catch (KeyNotFoundException) { } // another thread removed the entry after the check
        });
        // Equal counts show that no race left a file without an entry; the loop then checks that
        // each entry's own file exists with the recorded size.
        Assert.Equal(cache.EntryLookup.Count, folder.Files.Length);
        foreach (var (key, entry) in cache.EntryLookup)
            Assert.Equal((long)entry.Size, new FileInfo(cache.GetFullFilePath(key: key)).Length);
    }
}
