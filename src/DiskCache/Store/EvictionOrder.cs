namespace DiskCache.Store;

/// <summary>
/// The order in which entries are evicted, so that a full cache need not look at all its entries for each new one. An entry that has been
/// used since it was queued is queued again with its new rank, which can only be higher.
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

    /// <summary>The number of queued entries, including those that the cache has removed since.</summary>
    public int Count => waiting.Count;

    public void Add(CacheEntry<TKey> entry) => waiting.Enqueue(entry, policy.RankOf(entry)!.Value);

    /// <summary>
    /// Removes the entries to evict next from the order, until they add up to <paramref name="bytes"/>, and returns them.
    /// </summary>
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
