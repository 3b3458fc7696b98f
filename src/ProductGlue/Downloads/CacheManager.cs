using System.Text;
using Engine;
using Engine.Content;
using InstructionsPlatform.Loading.Content;
using InstructionsPlatform.Utilities;
using ModelToolkit.Assets;
using ModelToolkit.Storage;
using Newtonsoft.Json;
using Newtonsoft.Json.Linq;

namespace ProductGlue.Downloads;

/// <summary>
/// Tells how much disk space a downloaded set takes, and removes it without affecting other sets. The files of a set are found
/// through its own cached documents: the recipe names its files, the stories name their pictures, the manifests name its bundles.
/// </summary>
internal sealed class CacheManager
{
    private const string RecipePath = "/buildinginstructions", StoryPath = RecipePath + "/enrichment",
        ManifestPath = "/assetbundles/specificmanifest";

    /// <summary>
    /// The cache's settings for downloads. Its version must be that of this program, or opening the cache would clear its folder.
    /// </summary>
    public static CachePreferences Preferences => new()
    {
        UseAssetBundleCache = true,
        CachePolicy = DataDiskCachePolicy.NeverDeletePolicy,
        CacheVersion = CachePreferences.ProgramVersion,
        SaveToCache = true,
    };

    private static DataDiskCache Files
    {
        get
        {
            // After the program's start this may be the first use.
            if (DataDiskCache.CachePreferences.CacheVersion == "") DataDiskCache.CachePreferences = Preferences;
            return DataDiskCache.Instance;
        }
    }

    private static BundleCache Bundles => new(DataDiskCache.BundleCachePath);

    /// <summary>In bytes, without files that other sets need too.</summary>
    public float CacheSize(string sku) =>
        FilesOf(sku).Sum(static key => (float)Files.CacheEntries[key].Size)
            + BundlesOf(sku).Sum(static one => (float)SizeOf(one.Name, one.Hash));

    public void Remove(string sku)
    {
        // The files must be found before the documents that name them are deleted.
        var (files, bundles) = (FilesOf(sku), BundlesOf(sku));
        foreach (var (name, hash) in bundles) Bundles.Remove(name, hash);
        foreach (var key in files) Files.Delete(key);
        Files.Save();
    }

    public void ClearCache()
    {
        EngineLog.Info("Clearing cache");
        Bundles.Clear();
        Files.DeleteAll();
    }

    private static string[] FilesOf(string sku)
    {
        var entries = Files.CacheEntries;
        var (named, elsewhere) = (new HashSet<string>(), new HashSet<string>());
        foreach (var (set, text) in Documents(RecipePath)) (set == sku ? named : elsewhere).UnionWith(TextsIn(text));
        foreach (var (set, text) in Documents(StoryPath)) (set == sku ? named : elsewhere).UnionWith(TextsIn(text).SelectMany(KeysOf));
        return [.. entries.Keys.Where(key => SetOf(key) == sku || named.Contains(key) && !elsewhere.Contains(key))];
    }

    private static (string Name, string Hash)[] BundlesOf(string sku)
    {
        var (own, others) = (new HashSet<(string, string)>(), new HashSet<(string, string)>());
        foreach (var (set, text) in Documents(ManifestPath)) (set == sku ? own : others).UnionWith(BundleManifest.ReadEntries(text));
        if (own.Count == 0) EngineLog.Warning("There are no asset bundles for this sku " + sku);
        return [.. own.Except(others)];
    }

    private static long SizeOf(string name, string hash)
    {
        try
        {
            if (Bundles.Find(name, hash) is { } file) return new FileInfo(file).Length;
        }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException)
        {
            EngineLog.Warning($"Unable to get folder size for asset bundle folder {Path.Combine(Bundles.Folder, name)}: {error.Message}");
        }
        var (kindEnd, idEnd) = (name.IndexOf('_'), name.LastIndexOf('_'));
        EngineLog.Warning($"Unable to get size for asset bundle {name[(kindEnd + 1)..idEnd]} rev {name[(idEnd + 1)..]}");
        return 0;
    }

    /// <summary>The cached documents of this kind, of all sets.</summary>
    private static IEnumerable<(string Set, string Text)> Documents(string path) =>
        from key in Files.CacheEntries.Keys.ToArray()
        let set = SetOf(key)
        where set is not null && new Uri(key).AbsolutePath.EndsWith(path, StringComparison.Ordinal)
        let bytes = Files.LoadRawBytes(key)
        where bytes is not null
        select (set, Encoding.UTF8.GetString(bytes).TrimStart('\uFEFF'));

    private static IEnumerable<string> TextsIn(string document)
    {
        try { return [.. ((JContainer)JToken.Parse(document)).Descendants().OfType<JValue>().Select(static value => $"{value}")]; }
        catch (Exception error) when (error is JsonException or InvalidCastException) { return []; }
    }

    /// <summary>The keys that a story's picture can have: most are asked for in the screen's size, those of choices as they are.</summary>
    private static string[] KeysOf(string address) => address.HasUrlPrefix() && Uri.TryCreate(address, UriKind.Absolute, out var picture)
        ? [picture.AbsoluteUri, new Uri(AssetAccessorUtils.InScreenSize(address)).AbsoluteUri] : [];

    /// <summary>The set number in the address. It is compared as a whole: 1234 is not part of 12345.</summary>
    private static string? SetOf(string key) => Uri.TryCreate(key, UriKind.Absolute, out var address) && address.Scheme is "http" or "https"
        ? address.Query.TrimStart('?').Split('&').Select(static part => part.Split('='))
            .FirstOrDefault(static part => part is ["ProductNumber", _])?[1] : null;
}
