namespace DiskCache.Store;

/// <summary>Chooses the entries that the cache evicts.</summary>
public interface ICachePolicy<TKey> where TKey : notnull
{
    /// <summary>Returns the entries to evict, in the order of <paramref name="entries"/>.</summary>
    List<ICacheEntry<TKey>> GetExpiredEntries(IEnumerable<ICacheEntry<TKey>> entries, ulong maximumStorageCapacity);

    /// <summary>
    /// True if nothing is evicted while all entries fit the capacity. The store then need not ask the policy after each write.
    /// </summary>
    bool KeepsAllThatFit => false;

    /// <summary>
    /// The entry's rank, which may only grow while the entry exists. Entries with the lowest rank are evicted first, and only as many as
    /// the capacity demands. Null if the policy does not work by rank.
    /// </summary>
    long? RankOf(ICacheEntry<TKey> entry) => null;
}
