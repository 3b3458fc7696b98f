using Engine.Time;
using Foundation.Logging;

namespace Foundation.Caching;

/// <summary>A cache whose entries expire some seconds after they were stored.</summary>
public sealed class TimedCache<T>(int secondsBeforeEviction) : ICache<T>
{
    private readonly Dictionary<string, TimeLimitedData> cache = new(StringComparer.Ordinal);
    private readonly IMoskLogger logger = new MoskLogger<TimedCache<T>>();

    public bool IsCached(string key)
    {
        if (!cache.TryGetValue(key, out var entry)) return false;
        if (!ShouldEvict(entry)) return true;
        cache.Remove(key);
        return false;
    }

    public T? Set(string key, T? value)
    {
        if (value is null) logger.Warning($"Cache value is null. Value will not be cached. Key: {key}.");
        else cache.TryAdd(key, new(value, Clock.UtcNow));
        return value;
    }

    /// <summary>Returns the value; an expired entry is removed and returns null.</summary>
    public T? Get(string key)
    {
        var entry = cache[key];
        if (!ShouldEvict(entry)) return entry.Data;
        cache.Remove(key);
        return default;
    }

    /// <summary>Ignores the age of the entries: use it only with keys that <see cref="IsCached"/> has just confirmed.</summary>
    public IEnumerable<T?> Get(string[] keys) => keys.Select(key => (T?)cache[key].Data);

    public void Remove(string key) => cache.Remove(key);
    public void Clear() => cache.Clear();

    /// <summary>Also true for entries that seem to be from the future, because the clock was set back.</summary>
    private bool ShouldEvict(TimeLimitedData entry) =>
        (Clock.UtcNow - entry.InsertTime).TotalSeconds is var age && (age < 0 || age >= secondsBeforeEviction);

    private readonly record struct TimeLimitedData(T Data, DateTime InsertTime);
}
