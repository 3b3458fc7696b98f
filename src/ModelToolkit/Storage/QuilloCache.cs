using System.Security.Cryptography;
using System.Text;
using Engine;
using Engine.Content;
using Engine.Storage;

namespace ModelToolkit.Storage;

/// <summary>A cache of its own for bundles and for answers, which are kept as Base64 texts under their address's digest.</summary>
public static class QuilloCache
{
    private const string _mainCacheName = "QUILLO_CACHE";

    public static BundleCache? MainCache { get; private set; }

    static QuilloCache() => StaticState.Cleared += static () => MainCache = null;

    private static string Home => Path.Combine(Folders.Cache, _mainCacheName);

    public static void EnsureCacheDirectory() => Directory.CreateDirectory(Home);

    /// <summary>Lets bundles be kept here, from the first call on.</summary>
    public static void InitializeBundleAssetCache() => MainCache ??= BundleCache.Current = new(Home);

    /// <summary>The same name for the same address, on every run.</summary>
    public static string GetCachedName(string url) => new Guid(MD5.HashData(Encoding.UTF8.GetBytes(url))).ToString("D");

    public static bool HasCachedEntry(string url) => File.Exists(FileOf(url));

    public static void SaveRequestResult(string url, byte[] bytes) =>
        SafeFile.WriteReplaceable(FileOf(url), Encoding.ASCII.GetBytes(Convert.ToBase64String(bytes)));

    public static byte[]? LoadRequestResult(string url) =>
        HasCachedEntry(url) ? Convert.FromBase64String(File.ReadAllText(FileOf(url))) : null;

    public static byte[]? GetRawData(string url) => LoadRequestResult(url);

    private static string FileOf(string url) => Path.Combine(Home, GetCachedName(url));
}
