using System.Collections.ObjectModel;
using System.Security.Cryptography;
using System.Text;
using DiskCache.Store;
using Engine;
using Engine.Content;
using Engine.Pictures;
using Engine.Storage;
using Foundation.Logging;

namespace ModelToolkit.Storage;

/// <summary>
/// The one cache of downloaded content: documents, pictures and sounds by address or path. Its failures are logged and
/// read as misses. If its folder cannot be used, for example on a full disk, it stays empty until <see cref="DestroyInstance"/>.
/// </summary>
public sealed class DataDiskCache : IDisposable
{
    private const string LogName = "ModelSDK.DiskCache";
    private const string VersionFile = "cache_version.txt", OldImagesFolder = "Images";

    /// <summary>The packaged picture that stands in for missing ones. It must not be disposed of.</summary>
    public const string MissingPicture = "image_load_error";
    private const ulong Megabyte = 1024 * 1024;

    private static readonly Lock creating = new();
    private static volatile DataDiskCache? current;

    private readonly DiskCache<string>? store;
    private bool isDisposed;
    private bool hasBundleCache;

    static DataDiskCache() => StaticState.Cleared += Forget;

    private DataDiskCache()
    {
        var preferences = CachePreferences;
        var policy = DataDiskCachePolicyFactory.Create(preferences.CachePolicy);
        try
        {
            Prepare(DataCachePath, preferences.CacheVersion);
            store = new DiskCache<string>(DataCachePath, policy, preferences.DataDiskCacheLimitMB * Megabyte);
            store.LoadAndRepair(report => ZEKOLogger.LogWarning(LogName, report));
        }
        catch (Exception error) when (SafeFile.IsOutOfReach(error))
        {
            EngineLog.Warning($"Nothing that is downloaded can be kept in {DataCachePath}: {error.Message}");
            store?.Dispose();
            store = null;
            return;
        }
        store.EntryRemoved += (_, entry) =>
        {
            EntryRemoved?.Invoke(entry);
            OnDataRemove?.Invoke(entry.Key);
        };
        store.EntryAdded += (_, entry) => EntryAdded?.Invoke(entry);
        store.EntryUpdated += (_, entry) => EntryUpdated?.Invoke(entry);
    }

    /// <summary>Raised on the thread that changes the cache; at the end of the instance too, although the files stay then.</summary>
    public event Action<string>? OnDataRemove;
    public event Action<ICacheEntry<string>>? EntryAdded;
    public event Action<ICacheEntry<string>>? EntryRemoved;
    public event Action<ICacheEntry<string>>? EntryUpdated;

    public static CachePreferences CachePreferences { get; set; } = new();

    /// <summary>
    /// The settings of a running download. A set that is opened meanwhile uses them too, so that nothing is lost of what the
    /// download stores.
    /// </summary>
    public static CachePreferences? DownloadPreferences { get; set; }
    public static string DataCachePath => Path.Combine(Folders.Data, "datacache");
    public static string BundleCachePath => Path.Combine(DataCachePath, "bundles");

    /// <summary>
    /// How often everything has been deleted. Who keeps content in memory must load it again then, or it is missing here.
    /// </summary>
    public static int Emptied { get; private set; }

    /// <summary>Made at first use.</summary>
    public static DataDiskCache Instance
    {
        get
        {
            if (current is { } made) return made;
            lock (creating) return current ??= new();
        }
    }

    public IReadOnlyDictionary<string, CacheEntry<string>> CacheEntries =>
        Store?.EntryLookup ?? (IReadOnlyDictionary<string, CacheEntry<string>>)ReadOnlyDictionary<string, CacheEntry<string>>.Empty;

    /// <summary>Null if the folder cannot be used.</summary>
    private DiskCache<string>? Store
    {
        get
        {
            ObjectDisposedException.ThrowIf(isDisposed, this);
            return store;
        }
    }

    /// <summary>Ends the instance, not its files.</summary>
    public static void DestroyInstance()
    {
        current?.Dispose();
        current = null;
    }

    private static void Forget()
    {
        DestroyInstance();
        (CachePreferences, DownloadPreferences, Emptied) = (new(), null, 0);
    }

    /// <summary>A removal survives a restart from here on.</summary>
    public void Save() => Store?.Save();

    public void SaveRawData(string key, byte[]? content)
    {
        if (content is { Length: > 0 }) Write(key, content);
    }

    public void SaveTexture(string key, byte[]? textureBytes) => SaveRawData(key, textureBytes);

    public void SaveAudioClip(string key, byte[]? audioData)
    {
        if (audioData is not null) Write(key, audioData);
    }

    /// <summary>Fails for a key without an entry.</summary>
    public string GetEntryFilePath(string key) =>
        (Store ?? throw new KeyNotFoundException("Nothing is cached.")).GetFullFilePath(key: SanitizeCacheKey(key));

    /// <summary>
    /// Null when nothing is cached under the key. A value that is no longer what was stored is dropped and counts as
    /// missing.
    /// </summary>
    public byte[]? LoadRawBytes(string key)
    {
        key = SanitizeCacheKey(key);
        if (Store is not { } files || !files.ContainsKey(key)) return null;
        try
        {
            var name = Path.GetFileName(files.GetFullFilePath(key: key));
            byte[] bytes;
            using (var stream = files.GetValue(key))
            {
                bytes = new byte[stream.Length];
                stream.ReadExactly(bytes);
            }
            // A value file is named after its content.
            if (!name.StartsWith(Convert.ToHexString(SHA256.HashData(bytes)), StringComparison.Ordinal))
                throw new InvalidDataException("The file has been damaged.");
            SaveIndex();
            return bytes;
        }
        catch (Exception error)
        {
            LogFailure("Failed To Load Data from: " + key.Replace('/', '\\'), error);
            Drop(key);
            return null;
        }
    }

    /// <summary>The picture, which the caller has to dispose of; or the shared one that stands in for missing ones.</summary>
    public Texture? LoadTexture(string key)
    {
        key = SanitizeCacheKey(key);
        if (!Exists(key)) ZEKOLogger.LogWarning(LogName, "DataDiskCache: Texture does not exist: " + key);
        if (LoadRawBytes(key) is { } file)
        {
            if (Texture.FromFile(file) is { } texture) return texture;
            Drop(key); // it will never be a picture
        }
        return Packaged.Load<Texture>(MissingPicture);
    }

    /// <summary>Makes the folder of the bundle cache and, if the settings ask for it, lets bundles be kept there.</summary>
    public void Ensure()
    {
        if (Store is null) return;
        try { Directory.CreateDirectory(BundleCachePath); }
        catch (Exception error) when (SafeFile.IsOutOfReach(error)) { return; }
        if (hasBundleCache || !CachePreferences.UseAssetBundleCache) return;
        var cache = new BundleCache(BundleCachePath);
        if (CachePreferences.AssetBundleCacheLimitMB > 0) cache.Limit = CachePreferences.AssetBundleCacheLimitMB * (long)Megabyte;
        BundleCache.Current = cache;
        hasBundleCache = true;
    }

    public bool Exists(string key) => Store?.ContainsKey(SanitizeCacheKey(key)) == true;
    public bool Exists(IEnumerable<string> keys) => keys.All(Exists);

    /// <summary>Takes the key as it stands in <see cref="CacheEntries"/>.</summary>
    public void Delete(string key)
    {
        try { Store?.Remove(key); }
        catch (Exception error) { LogFailure("Failed To Delete to: " + key, error); }
    }

    public void DeleteTexture(string key) => Delete(key);

    public void DeleteAll()
    {
        Emptied++;
        if (Store is not { } files) return;
        files.Clear(clearFiles: true);
        Directory.CreateDirectory(BundleCachePath);
        // The version file was deleted, too. Without it the next start would drop everything that is cached from now on.
        File.WriteAllText(Path.Combine(DataCachePath, VersionFile), CachePreferences.CacheVersion);
    }

    public void DeleteAllTextures() => DeleteAll();

    public void ClearTextures(bool withFiles)
    {
        if (withFiles) DeleteAll();
        else Store?.Clear(clearFiles: false);
    }

    /// <summary>Bytes. What no longer fits goes at once.</summary>
    public void SetCacheSize(ulong size) => Store?.SetMaximumCapacity(size);

    public void Dispose()
    {
        if (isDisposed) return;
        isDisposed = true;
        if (store is null) return;
        store.ClearFilesOnDispose = false;
        store.Dispose();
    }

    /// <summary>Removes an unusable copy, whichever form its key has.</summary>
    internal void Drop(string key)
    {
        Delete(SanitizeCacheKey(key));
        SaveIndex();
    }

    /// <summary>Saves the index if possible: on a full disk an outdated one must not cost the value that was asked for.</summary>
    private void SaveIndex()
    {
        try { Save(); }
        catch (Exception error) { LogFailure("Failed To Save the index of: " + DataCachePath, error); }
    }

    private void Write(string key, byte[] content)
    {
        key = SanitizeCacheKey(key);
        if (key == "") return;
        try { Store?.TrySetValue(key, new MemoryStream(content, writable: false)); }
        catch (Exception error) { LogFailure("Failed To Save Data to: " + key, error); }
    }

    private static void LogFailure(string what, Exception error)
    {
        ZEKOLogger.LogWarning(LogName, what);
        ZEKOLogger.LogWarning(LogName, "Error: " + error.Message);
    }

    /// <summary>Makes the folder, or empties one that belongs to another version.</summary>
    private static void Prepare(string folder, string version)
    {
        var versionFile = Path.Combine(folder, VersionFile);
        var oldImages = Path.Combine(folder, OldImagesFolder);
        if (Directory.Exists(oldImages)) Directory.Delete(oldImages, recursive: true);
        if (Directory.Exists(folder))
        {
            if (!string.IsNullOrWhiteSpace(version) && SafeFile.Read(versionFile, Encoding.UTF8.GetString)?.TrimStart('\uFEFF') == version)
                return;
            Directory.Delete(folder, recursive: true);
        }
        Directory.CreateDirectory(folder);
        File.WriteAllText(versionFile, version);
    }

    /// <summary>A file's address and its path are one key.</summary>
    private static string SanitizeCacheKey(string key)
    {
        const string file = "file:///";
        if (key.StartsWith("http", StringComparison.Ordinal)) return key;
        if (key.StartsWith(file, StringComparison.Ordinal))
        {
            key = key.Replace(file, "");
            if (key is "" || key[0] is not ('/' or '~' or '.')) key = "/" + key;
        }
        return key.Replace('\\', '/');
    }
}
