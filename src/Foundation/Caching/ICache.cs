namespace Foundation.Caching;

/// <summary>
/// Keeps values in memory by key. An existing key keeps its first value until it is removed. Reading a missing key fails, so check
/// <see cref="IsCached"/> first.
/// </summary>
public interface ICache<T>
{
    bool IsCached(string key);

    /// <summary>Returns the given value, even if the cache keeps another one.</summary>
    T? Set(string key, T? value);

    T? Get(string key);

    /// <summary>Returns the values lazily: each is read when it is enumerated.</summary>
    IEnumerable<T?> Get(string[] keys);

    void Remove(string key);
    void Clear();
}
