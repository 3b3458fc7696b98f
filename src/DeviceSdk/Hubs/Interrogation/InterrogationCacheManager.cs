using DeviceSdk.Messages;
using Engine.Storage;
using Foundation.Logging;

namespace DeviceSdk.Hubs.Interrogation;

/// <summary>
/// Remembers on disk what was learnt about each kind of IO at each revision, so that the next one of that kind need not be
/// asked. Each has a file; the system may delete the files at any time.
/// </summary>
internal static class InterrogationCacheManager
{
    private static readonly ILog log = LogManager.GetLogger(typeof(InterrogationCacheManager));

    public static string CacheDir => Path.Combine(Folders.Cache, "ZEKODeviceSDK", "Services");

    public static ServiceInfoCache CacheForService(IOType type, ZEKORevision hardware, ZEKORevision firmware)
    {
        var key = new AttachedIOIdentificationKey(type, firmware, hardware);
        var cache = new ServiceInfoCache(Path.Combine(CacheDir, key.getIdentifier()), key);
        cache.Initialize();
        return cache;
    }

    public static void EnsureCacheDirectoryExists() => Directory.CreateDirectory(CacheDir);

    public static void ClearCache()
    {
        log.Info($"Clearing cache directory {CacheDir} ...");
        try { Directory.Delete(CacheDir, recursive: true); }
        catch (DirectoryNotFoundException) { }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException)
        {
            log.Error($"Error when clearing cache: {error.Message}");
        }
    }
}
