using DiskCache.Store;

namespace DiskCache.Policies;

/// <summary>Chooses the entries that have to go.</summary>
public interface ICachePolicy<TKey> where TKey : notnull
{
    /// <summary>The entries to evict, in the order in which they came in.</summary>
    List<ICacheEntry<TKey>> GetExpiredEntries(IEnumerable<ICacheEntry<TKey>> entries, ulong maximumStorageCapacity);

    /// <summary>True when nothing has to go while all entries fit. The store then need not ask after each write.</summary>
    bool KeepsAllThatFit => false;

    /// <summary>
    /// A number that only grows while the entry lives, where those with the lowest go first and no more than the capacity
    /// demands; none if the policy judges in another way.
    /// </summary>
    long? RankOf(ICacheEntry<TKey> entry) => null;
}
