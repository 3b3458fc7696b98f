using System.Collections.Concurrent;
using System.Globalization;
using System.IO.Enumeration;
using System.Text;
using Engine.Storage;
using Engine.Time;

namespace DiskCache.Store;

/// <summary>
/// Keeps values as files in one folder, named after their content, up to a maximum capacity. It may be used from any thread. Its tasks
/// never resume on the caller's context, so a thread may block on them.
/// </summary>
public class DiskCache<TKey> : IDiskCache<TKey>, IDiskCacheAsync<TKey> where TKey : notnull
{
    private static readonly TimeSpan readersPause = TimeSpan.FromMilliseconds(10);

    private readonly string folder;
    // Held while the maps, files and index change together, but never while events are raised.
    private readonly Lock changing = new();
    private readonly CancellationTokenSource _cts = new();
    private readonly CacheIndex<TKey> index;
    private ConcurrentDictionary<TKey, CacheEntry<TKey>> _entryLookup;
    private ConcurrentDictionary<TKey, string> _fileLookup;
    private ValueNames? names; // created with the first stored value
    private EvictionOrder<TKey>? evictionOrder; // created when the cache is full for the first time
    private ulong totalSize;
    private bool _disposed;

    /// <param name="persistent">
    /// Whether the files outlive this object. If false, the folder is emptied now and on disposal, including files that are not the cache's
    /// own.
    /// </param>
    public DiskCache(
        string directoryPath, ICachePolicy<TKey> cachePolicy, ulong storageCapacity,
        TimeSpan? pollingInterval = null, IEqualityComparer<TKey>? keyComparer = null, bool persistent = true)
    {
        if (string.IsNullOrWhiteSpace(directoryPath)) throw new ArgumentNullException(nameof(directoryPath));
        if (!Directory.Exists(directoryPath))
            throw new DirectoryNotFoundException(
                $"The cache directory does not exist. The directory at '{directoryPath}' must be present.");
        if (storageCapacity == 0)
            throw new ArgumentOutOfRangeException(nameof(storageCapacity),
                $"The storage capacity must be at least 1 byte. Given: {storageCapacity.ToString(CultureInfo.InvariantCulture)}");
        PollingInterval = pollingInterval ?? TimeSpan.FromMinutes(1);
        if (PollingInterval <= TimeSpan.Zero)
            throw new ArgumentOutOfRangeException(nameof(pollingInterval),
                $"The polling time interval must be a non-negative and non-zero timespan. Given: {PollingInterval:c}");
        CachePath = new DirectoryInfo(directoryPath);
        folder = CachePath.FullName;
        Policy = cachePolicy ?? throw new ArgumentNullException(nameof(cachePolicy));
        MaximumStorageCapacity = storageCapacity;
        KeyComparer = keyComparer ?? EqualityComparer<TKey>.Default;
        _entryLookup = new(KeyComparer);
        _fileLookup = new(KeyComparer);
        index = new(folder, KeyComparer);
        ClearFilesOnDispose = ClearFilesOnStart = !persistent;
        Clear(clearFiles: !persistent);
        _ = Task.Run(EvictRegularly);
    }

    public DiskCache(
        DirectoryInfo directory, ICachePolicy<TKey> cachePolicy, ulong storageCapacity,
        TimeSpan? pollingInterval = null, IEqualityComparer<TKey>? keyComparer = null, bool persistent = true)
        : this((directory ?? throw new ArgumentNullException(nameof(directory))).FullName,
            cachePolicy, storageCapacity, pollingInterval, keyComparer, persistent)
    { }

    public event EventHandler<ICacheEntry<TKey>>? EntryAdded;
    public event EventHandler<ICacheEntry<TKey>>? EntryUpdated;
    public event EventHandler<ICacheEntry<TKey>>? EntryRemoved;

    /// <summary>The capacity in bytes. A new value takes effect with the next eviction.</summary>
    public ulong MaximumStorageCapacity { get; set; }
    public TimeSpan PollingInterval { get; }
    public IEqualityComparer<TKey> KeyComparer { get; }
    public ICachePolicy<TKey> Policy { get; }
    public DirectoryInfo CachePath { get; }
    public bool ClearFilesOnDispose { get; set; }
    public bool ClearFilesOnStart { get; set; }

    /// <summary>The live map of entries; it may change during enumeration.</summary>
    public IReadOnlyDictionary<TKey, CacheEntry<TKey>> EntryLookup => _entryLookup;

    public bool ContainsKey(TKey key)
    {
        RefuseNull(key);
        return _entryLookup.ContainsKey(key);
    }

    public Task<bool> ContainsKeyAsync(TKey key)
    {
        RefuseNull(key);
        return Task.Run(() => ContainsKey(key));
    }

    public string GetFullFilePath(string fileName) => Path.Join(folder, fileName);

    public string GetFullFilePath(TKey key) =>
        _fileLookup.TryGetValue(key, out var name)
            ? GetFullFilePath(fileName: name)
            : throw new KeyNotFoundException($"No file is known for the key '{CacheEntry<TKey>.TextOf(key)}'");

    public Stream GetValue(TKey key)
    {
        RefuseNull(key);
        lock (changing)
        {
            if (!_entryLookup.TryGetValue(key, out var entry))
                throw new KeyNotFoundException($"Could not find a value for the key '{CacheEntry<TKey>.TextOf(key)}'");
            var path = GetFullFilePath(key: key);
            FileStream stream;
            try { stream = new FileStream(path, FileMode.Open, FileAccess.Read, FileShare.Read); }
            catch (FileNotFoundException)
            {
                throw new FileNotFoundException($"Expected to find a path at the path '{path}', but it does not exist.", path);
            }
            entry.Refresh();
            index.EntryChanged(key);
            return stream;
        }
    }

    public Task<Stream> GetValueAsync(TKey key)
    {
        RefuseNull(key);
        return Task.Run(() => GetValue(key));
    }

    public bool TryGetValue(TKey key, out Stream? stream)
    {
        stream = ContainsKey(key) ? GetValue(key) : null;
        return stream is not null;
    }

    public (bool Found, Stream? Stream) TryGetValue(TKey key) => (TryGetValue(key, out var stream), stream);

    public Task<(bool Found, Stream? Stream)> TryGetValueAsync(TKey key)
    {
        RefuseNull(key);
        return Task.Run(() => TryGetValue(key));
    }

    public void SetValue(TKey key, Stream value) => RefuseTooLarge(SetValueCore(key, value));

    public bool TrySetValue(TKey key, Stream value) => SetValueCore(key, value) == SetStatus.Success;

    public Task SetValueAsync(TKey key, Stream value)
    {
        var storing = SetValueCoreAsync(key, value);
        return Finish();

        async Task Finish() => RefuseTooLarge(await storing.ConfigureAwait(false));
    }

    public Task<bool> TrySetValueAsync(TKey key, Stream value)
    {
        var storing = SetValueCoreAsync(key, value);
        return Finish();

        async Task<bool> Finish() => await storing.ConfigureAwait(false) == SetStatus.Success;
    }

    public SetStatus SetValueCore(TKey key, Stream value)
    {
        RefuseUnreadable(key, value);
        using var incoming = new IncomingValue(folder, MaximumStorageCapacity);
        while (incoming.Take(value.Read(incoming.Block))) { }
        return Place(key, incoming);
    }

    public Task<SetStatus> SetValueCoreAsync(TKey key, Stream value)
    {
        RefuseUnreadable(key, value);
        return Task.Run(async () =>
        {
            using var incoming = new IncomingValue(folder, MaximumStorageCapacity);
            while (incoming.Take(await value.ReadAsync(incoming.Block).ConfigureAwait(false))) { }
            return Place(key, incoming);
        });
    }

    /// <summary>Removes the entry and its file, unless the file is being read.</summary>
    public void Remove(TKey key)
    {
        RefuseNull(key);
        CacheEntry<TKey>? removed;
        lock (changing)
        {
            if (!_entryLookup.ContainsKey(key)) return;
            var file = new FileInfo(GetFullFilePath(key: key));
            if (file.Exists && file.IsFileLocked()) return;
            removed = Drop(key);
        }
        Raise(EntryRemoved, removed);
    }

    /// <summary>
    /// Removes all entries, and with <paramref name="clearFiles"/> also everything else in the folder. Waits until no value is being read.
    /// </summary>
    public void Clear(bool clearFiles)
    {
        while (!TryClearEntries(clearFiles)) Thread.Sleep(readersPause);
        FinishClearing(clearFiles);
    }

    public async Task ClearAsync(bool clearFiles)
    {
        while (!TryClearEntries(clearFiles)) await Task.Delay(readersPause).ConfigureAwait(false);
        FinishClearing(clearFiles);
    }

    public void SetMaximumCapacity(ulong maxSize)
    {
        MaximumStorageCapacity = maxSize;
        ApplyCachePolicy();
    }

    /// <summary>Brings the index files up to date.</summary>
    public void Save()
    {
        // After disposal the entries are gone but their files may stay, so the index must keep its records.
        lock (changing)
            if (!_disposed) index.Save(_entryLookup, _fileLookup);
    }

    /// <summary>Loads the entries from the index files. Throws if a record is unreadable.</summary>
    public void Load() => Load((_, error) => throw error);

    /// <summary>
    /// Loads the entries on which the index files and the folder agree. Skips unreadable records, and drops entries without a file and
    /// files without an entry, as a crash may leave them.
    /// </summary>
    public void LoadAndRepair(Action<string> report)
    {
        lock (changing)
        {
            Load((record, error) => report($"The cache's record of '{record.Key}' is unreadable: {error.Message}"));
            var present = new HashSet<string>(_fileLookup.Count);
            foreach (var name in new FileSystemEnumerable<string>(folder, (ref FileSystemEntry entry) => entry.FileName.ToString()))
                if (IsOurs(name)) present.Add(name);
            // Two damaged records may name the same file: the first one keeps it, and only files without any record are deleted.
            foreach (var (key, _) in _entryLookup)
                if (!_fileLookup.TryGetValue(key, out var name) || !present.Remove(name)) Disown(key);
            foreach (var (key, _) in _fileLookup)
                if (!_entryLookup.ContainsKey(key)) Disown(key);
            try
            {
                foreach (var name in present) File.Delete(GetFullFilePath(fileName: name));
            }
            catch (Exception error) when (SafeFile.IsOutOfReach(error)) { report($"The cache's files cannot be deleted: {error.Message}"); }
        }
    }

    /// <summary>Returns the path of a value file, named after the hash of its content and a number; −1 leaves out the number.</summary>
    public virtual string GetPath(string hash, int index = -1)
    {
        if (string.IsNullOrWhiteSpace(hash)) throw new ArgumentNullException(nameof(hash));
        if (hash.Length != ValueNames.HashLength) throw new ArgumentException(null, nameof(hash));
        if (!hash.All(IsValidHexChar))
            throw new ArgumentException("The hash must be string containing only hexadecimal characters that represent a 256-bit hash",
                nameof(hash));
        return GetFullFilePath(fileName: index == -1 ? hash : ValueNames.Name(hash, index));
    }

    public static bool IsValidHexChar(char c) => char.IsAsciiHexDigit(c);

    /// <summary>Returns both maps as readable text, for one key or, if it is null, for all.</summary>
    public string ToString(string? key)
    {
        var text = new StringBuilder("_entryLookup:\n");
        foreach (var (each, entry) in _entryLookup)
            if (IsAsked(each)) text.Append(CultureInfo.InvariantCulture, $"{each} \n {entry.GetType().Name}\n");
        text.Append("_fileLookup:\n");
        foreach (var (each, name) in _fileLookup)
        {
            if (!IsAsked(each)) continue;
            text.Append(CultureInfo.InvariantCulture, $"{each} \n {name}\n");
            text.Append(CultureInfo.InvariantCulture, $"File Info Length: {new FileInfo(GetFullFilePath(fileName: name)).Length}\n");
        }
        return text.ToString();

        bool IsAsked(TKey each) => key is null || CacheEntry<TKey>.TextOf(each) == key;
    }

    public void Dispose()
    {
        Dispose(disposing: true);
        GC.SuppressFinalize(this);
    }

    protected virtual void Dispose(bool disposing)
    {
        if (!disposing) return;
        lock (changing)
        {
            if (_disposed) return;
            _disposed = true;
        }
        _cts.Cancel();
        Clear(ClearFilesOnDispose);
        index.Dispose();
    }

    /// <summary>Runs one eviction pass. Entries that are being read stay until the next one.</summary>
    protected void ApplyCachePolicy()
    {
        var removed = new List<CacheEntry<TKey>>();
        try
        {
            // Two simultaneous passes would evict twice as much as needed.
            lock (changing)
            {
                foreach (var expired in FindExpired())
                {
                    if (new FileInfo(GetFullFilePath(key: expired.Key)).IsFileLocked()) evictionOrder?.Add((CacheEntry<TKey>)expired);
                    else if (Drop(expired.Key) is { } gone) removed.Add(gone);
                }
            }
        }
        finally
        {
            foreach (var entry in removed) Raise(EntryRemoved, entry);
        }
    }

    private IEnumerable<ICacheEntry<TKey>> FindExpired()
    {
        if (Policy.KeepsAllThatFit && totalSize <= MaximumStorageCapacity) return [];
        if (_entryLookup.IsEmpty || Policy.RankOf(_entryLookup.First().Value) is null)
            return Policy.GetExpiredEntries(_entryLookup.Select(ICacheEntry<TKey> (pair) => pair.Value), MaximumStorageCapacity);
        // Removed entries stay in the order until their turn comes. It is rebuilt when they outnumber the current ones.
        if (evictionOrder is null || evictionOrder.Count > 2 * _entryLookup.Count + 1000) evictionOrder = new(Policy, _entryLookup.Values);
        return evictionOrder.Take(totalSize - MaximumStorageCapacity, _entryLookup);
    }

    /// <summary>Runs eviction passes at regular intervals, until disposal or the first pass that fails.</summary>
    private async Task EvictRegularly()
    {
        while (true)
        {
            await ClockDelay.Pass(PollingInterval, _cts.Token).ConfigureAwait(false);
            ApplyCachePolicy();
        }
    }

    private SetStatus Place(TKey key, IncomingValue incoming)
    {
        if (incoming.IsTooLarge) return SetStatus.DataTooLarge;
        var entry = new CacheEntry<TKey>(key, incoming.Size); // throws for an empty value before anything has changed
        var hash = incoming.GetHash();
        bool isKnown;
        lock (changing)
        {
            ObjectDisposedException.ThrowIf(_disposed, this);
            isKnown = _entryLookup.ContainsKey(key);
            var oldName = _fileLookup.GetValueOrDefault(key);
            names ??= new(_fileLookup.Values);
            var path = GetPath(hash, names.NumberFor(hash, oldName));
            var name = Path.GetFileName(path);
            if (name == oldName) return SetStatus.Success;

            // Even if the program is killed in between, the index names a complete file: the new one or the old one.
            incoming.MoveTo(path);
            Forget(key);
            Remember(entry, name);
            index.Save(_entryLookup, _fileLookup);
            if (oldName is not null) File.Delete(GetFullFilePath(fileName: oldName));
        }
        Raise(isKnown ? EntryUpdated : EntryAdded, entry);
        ApplyCachePolicy();
        Save();
        return SetStatus.Success;
    }

    private void Load(Action<IndexRecord, Exception> unreadable)
    {
        lock (changing)
        {
            try { index.Load(ref _entryLookup, ref _fileLookup, unreadable); }
            finally
            {
                (names, evictionOrder) = (null, null);
                totalSize = 0;
                foreach (var (_, entry) in _entryLookup) totalSize += entry.Size;
            }
        }
    }

    private bool TryClearEntries(bool clearFiles)
    {
        foreach (var (key, _) in _entryLookup)
        {
            CacheEntry<TKey>? removed;
            lock (changing)
            {
                if (clearFiles)
                {
                    var file = new FileInfo(GetFullFilePath(key: key));
                    if (file.Exists && file.IsFileLocked()) continue;
                    file.Delete();
                }
                _entryLookup.TryRemove(key, out removed);
            }
            Raise(EntryRemoved, removed);
        }
        return _entryLookup.IsEmpty;
    }

    private void FinishClearing(bool clearFiles)
    {
        lock (changing)
        {
            index.Forget();
            if (clearFiles)
            {
                foreach (var sub in Directory.GetDirectories(folder)) Directory.Delete(sub, recursive: true);
                foreach (var file in Directory.GetFiles(folder)) File.Delete(file);
            }
            _entryLookup.Clear();
            _fileLookup.Clear();
            (names, evictionOrder) = (null, null);
            totalSize = 0;
        }
    }

    private CacheEntry<TKey>? Drop(TKey key)
    {
        if (_fileLookup.TryGetValue(key, out var name)) File.Delete(GetFullFilePath(fileName: name));
        return Disown(key);
    }

    private CacheEntry<TKey>? Disown(TKey key)
    {
        index.FileChanged(key);
        return Forget(key);
    }

    private void Remember(CacheEntry<TKey> entry, string name)
    {
        _fileLookup[entry.Key] = name;
        _entryLookup[entry.Key] = entry;
        names?.Add(name);
        evictionOrder?.Add(entry);
        totalSize += entry.Size;
        index.FileChanged(entry.Key);
        index.EntryChanged(entry.Key);
    }

    private CacheEntry<TKey>? Forget(TKey key)
    {
        if (_fileLookup.TryRemove(key, out var name)) names?.Remove(name);
        if (_entryLookup.TryRemove(key, out var entry)) totalSize -= entry.Size;
        return entry;
    }

    private void Raise(EventHandler<ICacheEntry<TKey>>? listeners, CacheEntry<TKey>? entry)
    {
        if (entry is not null) listeners?.Invoke(this, entry);
    }

    private static bool IsOurs(string fileName) => ValueNames.IsValueName(fileName) || Guid.TryParseExact(fileName, "D", out _);

    private static void RefuseNull(TKey key)
    {
        if (key is null) throw new ArgumentNullException(nameof(key));
    }

    private static void RefuseUnreadable(TKey key, Stream value)
    {
        RefuseNull(key);
        ArgumentNullException.ThrowIfNull(value);
        if (!value.CanRead) throw new ArgumentException("The given stream is not readable.", nameof(value));
    }

    private void RefuseTooLarge(SetStatus status)
    {
        if (status == SetStatus.DataTooLarge)
            throw new ArgumentException("The given stream received data that was larger than the allotted storage capacity of "
                + MaximumStorageCapacity.ToString(CultureInfo.InvariantCulture), "value");
    }
}
