namespace Foundation.Caching;

/// <summary>
/// Values kept in memory by key. A key that is taken keeps its first value until it is removed; asking for a missing
/// key fails, so ask <see cref="IsCached"/> first.
/// </summary>
public interface ICache<T>
{
    bool IsCached(string key);

    /// <summary>Answers the given value, also when another one stays in the cache.</summary>
    T? Set(string key, T? value);

    T? Get(string key);

    /// <summary>Fetches each value when it is reached.</summary>
    IEnumerable<T?> Get(string[] keys);

    void Remove(string key);
    void Clear();
}
