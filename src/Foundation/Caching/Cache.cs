using Foundation.Logging;

namespace Foundation.Caching;

public sealed class Cache<T> : ICache<T>
{
    private readonly Dictionary<string, T> cache = new(StringComparer.Ordinal);
    private readonly IMoskLogger logger = new MoskLogger<T>();

    public bool IsCached(string key) => cache.ContainsKey(key);

    public T? Set(string key, T? value)
    {
        if (value is null) logger.Warning($"Cache value is null. Value will not be cached. Key: {key}.");
        else cache.TryAdd(key, value);
        return value;
    }

    public T Get(string key) => cache[key];
    public IEnumerable<T> Get(string[] keys) => keys.Select(Get);
    public void Remove(string key) => cache.Remove(key);
    public void Clear() => cache.Clear();
}
