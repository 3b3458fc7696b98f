using DiskCache.Store;

namespace DiskCache.Policies;

/// <summary>Sorts the entries and keeps as many from the front as fit the capacity.</summary>
public abstract class OrderedCachePolicy<TKey>(IEqualityComparer<TKey>? keyComparer) : ICachePolicy<TKey> where TKey : notnull
{
    protected IEqualityComparer<TKey> KeyComparer { get; } = keyComparer ?? EqualityComparer<TKey>.Default;

    public virtual bool KeepsAllThatFit => true;

    public virtual long? RankOf(ICacheEntry<TKey> entry) => null;

    public List<ICacheEntry<TKey>> GetExpiredEntries(IEnumerable<ICacheEntry<TKey>> entries, ulong maximumStorageCapacity)
    {
        ArgumentNullException.ThrowIfNull(entries);
        if (maximumStorageCapacity == 0)
            throw new ArgumentOutOfRangeException(nameof(maximumStorageCapacity), "The maximum storage capacity must be non-zero.");

        var all = entries.ToList();
        var kept = new HashSet<TKey>(all.Count, KeyComparer);
        var total = 0UL;
        foreach (var entry in InOrder(all))
        {
            total += entry.Size;
            if (total > maximumStorageCapacity) break;
            kept.Add(entry.Key);
        }
        return all.FindAll(entry => !kept.Contains(entry.Key));
    }

    /// <summary>The entries that may stay, the most valuable first; equal ones keep their order.</summary>
    protected abstract IEnumerable<ICacheEntry<TKey>> InOrder(IEnumerable<ICacheEntry<TKey>> entries);
}
