using DiskCache.Policies;

namespace DiskCache.Store;

/// <summary>
/// Who goes next, so that a full cache need not look at all its entries for each new one. Ranks only grow: an entry whose
/// turn has come, but that has been used since, is put back further behind.
/// </summary>
internal sealed class EvictionOrder<TKey> where TKey : notnull
{
    private readonly ICachePolicy<TKey> policy;
    private readonly PriorityQueue<CacheEntry<TKey>, long> waiting;

    public EvictionOrder(ICachePolicy<TKey> policy, IEnumerable<CacheEntry<TKey>> entries)
    {
        this.policy = policy;
        waiting = new(entries.Select(entry => (entry, policy.RankOf(entry)!.Value)));
    }

    /// <summary>Entries that are gone count too, until their turn comes.</summary>
    public int Count => waiting.Count;

    public void Add(CacheEntry<TKey> entry) => waiting.Enqueue(entry, policy.RankOf(entry)!.Value);

    /// <summary>Takes out who has to go for so many bytes.</summary>
    public List<CacheEntry<TKey>> Take(ulong bytes, IReadOnlyDictionary<TKey, CacheEntry<TKey>> current)
    {
        var taken = new List<CacheEntry<TKey>>();
        for (var found = 0UL; found < bytes && waiting.TryDequeue(out var entry, out var rank);)
        {
            if (!current.TryGetValue(entry.Key, out var known) || known != entry) continue;
            if (policy.RankOf(entry) > rank)
            {
                Add(entry);
                continue;
            }
            taken.Add(entry);
            found += entry.Size;
        }
        return taken;
    }
}
