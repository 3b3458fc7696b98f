using DiskCache.Store;
using Engine.Time;

namespace DiskCache.Policies;

public abstract class TimespanCachePolicy<TKey> : OrderedCachePolicy<TKey> where TKey : notnull
{
    private protected TimespanCachePolicy(TimeSpan timeSpan, IEqualityComparer<TKey>? keyComparer) : base(keyComparer)
    {
        if (timeSpan <= TimeSpan.Zero)
            throw new ArgumentOutOfRangeException(nameof(timeSpan),
                $"Expiration time spans must be non-negative and non-zero. The given timespan was instead {timeSpan:c}");
        ExpirationTimespan = timeSpan;
    }

    public TimeSpan ExpirationTimespan { get; }

    public override bool KeepsAllThatFit => false;
}

/// <summary>Evicts entries that were created too long ago, then the oldest ones.</summary>
public sealed class FixedTimespanCachePolicy<TKey>(TimeSpan timeSpan, IEqualityComparer<TKey>? keyComparer = null)
    : TimespanCachePolicy<TKey>(timeSpan, keyComparer) where TKey : notnull
{
    protected override IEnumerable<ICacheEntry<TKey>> InOrder(IEnumerable<ICacheEntry<TKey>> entries)
    {
        var now = (ulong)new DateTimeOffset(Clock.UtcNow).ToUnixTimeSeconds();
        return entries.OrderByDescending(entry => entry.CreationTime)
            // Entries from the future stay: the system's clock may have been set back since.
            .TakeWhile(entry => entry.CreationTime >= now || now - entry.CreationTime <= ExpirationTimespan.TotalSeconds);
    }
}

/// <summary>Evicts entries that have not been used for too long, then the least recently used ones.</summary>
public sealed class SlidingTimespanCachePolicy<TKey>(TimeSpan timeSpan, IEqualityComparer<TKey>? keyComparer = null)
    : TimespanCachePolicy<TKey>(timeSpan, keyComparer) where TKey : notnull
{
    protected override IEnumerable<ICacheEntry<TKey>> InOrder(IEnumerable<ICacheEntry<TKey>> entries)
    {
        var now = Clock.LocalNow;
        return entries.OrderByDescending(entry => entry.LastAccessed)
            .TakeWhile(entry => now - entry.LastAccessed <= ExpirationTimespan);
    }
}
