using System.Reflection;
using DiskCache.Policies;
using DiskCache.Store;

namespace ModelToolkit.Storage;

/// <summary>How assets combine download and cache.</summary>
public enum DataAccessMethod { DownloadOnly, CacheOnly, PreferCache }

public enum DataDiskCachePolicy { NeverDeletePolicy, LRUPolicy }

/// <summary>The settings of the data cache. They have to be set before its first use.</summary>
public sealed class CachePreferences
{
    /// <summary>
    /// For use as <see cref="CacheVersion"/>: a new version of the program may not be able to read the cache of an older
    /// one.
    /// </summary>
    public static string ProgramVersion => $"{Assembly.GetEntryAssembly()?.GetName().Version ?? new(1, 0)}";

    public DataDiskCachePolicy CachePolicy { get; set; } = DataDiskCachePolicy.LRUPolicy;
    public bool UseAssetBundleCache { get; set; }
    public uint DataDiskCacheLimitMB { get; set; } = 256;

    /// <summary>0 leaves the bundle cache's own limit.</summary>
    public uint AssetBundleCacheLimitMB { get; set; } = 512;
    public DataAccessMethod DataAccessMethod { get; set; } = DataAccessMethod.PreferCache;

    /// <summary>A folder of another version is emptied.</summary>
    public string CacheVersion { get; set; } = "";
    public bool SaveToCache { get; set; }
}

public sealed class NeverExpireCachePolicy<TKey> : ICachePolicy<TKey> where TKey : notnull
{
    public bool KeepsAllThatFit => true;

    public List<ICacheEntry<TKey>> GetExpiredEntries(IEnumerable<ICacheEntry<TKey>> entries, ulong maximumStorageCapacity) => [];
}

public static class DataDiskCachePolicyFactory
{
    public static ICachePolicy<string> Create(DataDiskCachePolicy policy) => policy switch
    {
        DataDiskCachePolicy.LRUPolicy => new LruCachePolicy<string>(),
        DataDiskCachePolicy.NeverDeletePolicy => new NeverExpireCachePolicy<string>(),
        _ => throw new ArgumentOutOfRangeException(nameof(policy)),
    };
}
