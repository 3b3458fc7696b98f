namespace DiskCache.Store;

public enum SetStatus { Success, DataTooLarge }

/// <summary>Stores byte streams by key, up to a maximum total size.</summary>
public interface IDiskCache<TKey> : IDisposable where TKey : notnull
{
    ulong MaximumStorageCapacity { get; }
    ICachePolicy<TKey> Policy { get; }

    event EventHandler<ICacheEntry<TKey>>? EntryAdded;
    event EventHandler<ICacheEntry<TKey>>? EntryUpdated;
    event EventHandler<ICacheEntry<TKey>>? EntryRemoved;

    void Clear(bool clearFiles);
    bool ContainsKey(TKey key);

    /// <summary>Opens the value for reading. The caller must close the stream; until then the entry cannot be removed.</summary>
    Stream GetValue(TKey key);
    bool TryGetValue(TKey key, out Stream? stream);
    (bool Found, Stream? Stream) TryGetValue(TKey key);

    void SetValue(TKey key, Stream value);

    /// <summary>Returns false for a value that exceeds the capacity of the whole cache.</summary>
    bool TrySetValue(TKey key, Stream value);
}

public interface IDiskCacheAsync<TKey> : IDisposable where TKey : notnull
{
    ulong MaximumStorageCapacity { get; }
    ICachePolicy<TKey> Policy { get; }

    event EventHandler<ICacheEntry<TKey>>? EntryAdded;
    event EventHandler<ICacheEntry<TKey>>? EntryUpdated;
    event EventHandler<ICacheEntry<TKey>>? EntryRemoved;

    Task ClearAsync(bool clearFiles);
    Task<bool> ContainsKeyAsync(TKey key);
    Task<Stream> GetValueAsync(TKey key);
    Task<(bool Found, Stream? Stream)> TryGetValueAsync(TKey key);
    Task SetValueAsync(TKey key, Stream value);
    Task<bool> TrySetValueAsync(TKey key, Stream value);
}
