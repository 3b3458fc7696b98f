using DiskCache.Store;

namespace DiskCache.Policies;

/// <summary>Evicts the least recently used entries.</summary>
public sealed class LruCachePolicy<TKey>(IEqualityComparer<TKey>? keyComparer = null) : OrderedCachePolicy<TKey>(keyComparer)
    where TKey : notnull
{
    public override long? RankOf(ICacheEntry<TKey> entry) => (entry as CacheEntry<TKey>)?.LastUse;

    protected override IEnumerable<ICacheEntry<TKey>> InOrder(IEnumerable<ICacheEntry<TKey>> entries) =>
        entries.OrderByDescending(entry => entry.LastAccessed);
}

/// <summary>Evicts the most recently used entries.</summary>
public sealed class MruCachePolicy<TKey>(IEqualityComparer<TKey>? keyComparer = null) : OrderedCachePolicy<TKey>(keyComparer)
    where TKey : notnull
{
    protected override IEnumerable<ICacheEntry<TKey>> InOrder(IEnumerable<ICacheEntry<TKey>> entries) =>
        entries.OrderBy(entry => entry.LastAccessed);
}

/// <summary>Evicts the oldest entries.</summary>
public sealed class FifoCachePolicy<TKey>(IEqualityComparer<TKey>? keyComparer = null) : OrderedCachePolicy<TKey>(keyComparer)
    where TKey : notnull
{
    public override long? RankOf(ICacheEntry<TKey> entry) => (long)entry.CreationTime;

    protected override IEnumerable<ICacheEntry<TKey>> InOrder(IEnumerable<ICacheEntry<TKey>> entries) =>
        entries.OrderByDescending(entry => entry.CreationTime);
}

/// <summary>Evicts the newest entries.</summary>
public sealed class LifoCachePolicy<TKey>(IEqualityComparer<TKey>? keyComparer = null) : OrderedCachePolicy<TKey>(keyComparer)
    where TKey : notnull
{
    protected override IEnumerable<ICacheEntry<TKey>> InOrder(IEnumerable<ICacheEntry<TKey>> entries) =>
        entries.OrderBy(entry => entry.CreationTime);
}

/// <summary>Evicts the entries that were read least often.</summary>
public sealed class LfuCachePolicy<TKey>(IEqualityComparer<TKey>? keyComparer = null) : OrderedCachePolicy<TKey>(keyComparer)
    where TKey : notnull
{
    public override long? RankOf(ICacheEntry<TKey> entry) => (long)entry.AccessCount;

    protected override IEnumerable<ICacheEntry<TKey>> InOrder(IEnumerable<ICacheEntry<TKey>> entries) =>
        entries.OrderByDescending(entry => entry.AccessCount);
}

/// <summary>Evicts the entries that were read most often.</summary>
public sealed class MfuCachePolicy<TKey>(IEqualityComparer<TKey>? keyComparer = null) : OrderedCachePolicy<TKey>(keyComparer)
    where TKey : notnull
{
    protected override IEnumerable<ICacheEntry<TKey>> InOrder(IEnumerable<ICacheEntry<TKey>> entries) =>
        entries.OrderBy(entry => entry.AccessCount);
}
