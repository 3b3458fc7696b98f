/*
 * Gives a test its own temporary directory and opens caches on it, each loading whatever index an
 * earlier cache left there. The text extensions convert through UTF-8, and `Get` closes its stream
 * before returning, because an open reader would keep the file from being removed or evicted.
 */
using System.Text;
using DiskCache.Policies;
using DiskCache.Store;

namespace DiskCache.Tests;

/// <summary>A temporary cache folder, with shorthands for text values.</summary>
internal sealed class CacheFolder : IDisposable
{
    public string Path { get; } = Directory.CreateTempSubdirectory("cache").FullName;

    public DiskCache<string> Open(ulong capacity = 1_000_000, ICachePolicy<string>? policy = null)
    {
        var cache = new DiskCache<string>(Path, policy ?? new LruCachePolicy<string>(), capacity);
        cache.Load();
        return cache;
    }

    /// <summary>
    /// Skips the JSON index documents, so that value files and foreign files remain, sorted for
    /// comparison.
    /// </summary>
    public string[] Files =>
        [.. Directory.GetFiles(Path).Select(file => System.IO.Path.GetFileName(file)).Where(name => !name.EndsWith(".json")).Order()];

    public string In(string name) => System.IO.Path.Combine(Path, name);

    public void Dispose() => Directory.Delete(Path, recursive: true);
}

internal static class CacheTexts
{
    public static void Set(this DiskCache<string> cache, string key, string text) =>
        cache.SetValue(key, new MemoryStream(Encoding.UTF8.GetBytes(text)));

    public static string Get(this DiskCache<string> cache, string key)
    {
        using var reader = new StreamReader(cache.GetValue(key));
        return reader.ReadToEnd();
    }
}
