using Engine;
using Engine.Content;
using Engine.ThreeD;
using Engine.Time;
using Foundation.Logging;
using ModelToolkit.Assets;
using ModelToolkit.Shaders;

namespace ModelToolkit.Providers;

/// <summary>
/// What is in memory and shared: the bundles that drafts have asked for, and packaged resources, each loaded once.
/// </summary>
public static class AssetCache
{
    public const string SHADERS_PATH = "Shaders/", FRANCHISE_BACKGROUNDS_PATH = "FranchiseBackgrounds/", COMMON_PARTS_PATH = "CommonParts/",
        NORMAL_MAPS_PATH = "NormalMaps/";
    private const string LogName = "ModelSDK.AssetCache";

    private static Dictionary<Type, OrderedDictionary<string, Asset>> AssetBundleCache = [];
    private static readonly Dictionary<Type, Dictionary<string, object>> ResourceCache = [];

    static AssetCache()
    {
        Install();
        StaticState.Cleared += static () =>
        {
            AssetBundleCache = [];
            ResourceCache.Clear();
        };
    }

    /// <summary>Lets files and bundles hold bricks and materials. It happens by itself, but only on the main thread.</summary>
    public static void Install()
    {
        GltfReader.Install();
        MaterialFiles.Install();
    }

    /// <summary>One asset for each description, in order; those that are new are made, not loaded.</summary>
    public static List<Asset> GetAddBundleAssets<T>(AssetProvider provider, (string Id, string Revision)[] descriptions)
        where T : BundleAsset
    {
        var assets = new List<Asset>();
        foreach (var description in descriptions)
        {
            if (GetBundleAsset<T>(KeyOf(description.Id, description.Revision)) is { } known) assets.Add(known);
            else if (provider.BundleAsset<T>(description, provider.UseBrickRevisions) is { } made)
            {
                // Where revisions do not count, an asset of another revision can be used instead.
                var same = GetBundleAsset<T>(KeyOf(made.Args.ID, made.Args.Revision));
                if (same is null) AddBundleAsset<T>(made);
                assets.Add(same ?? made);
            }
        }
        return assets;
    }

    public static T? GetBundleAsset<T>(string key) where T : Asset =>
        AssetBundleCache.TryGetValue(typeof(T), out var assets) && assets.TryGetValue(key, out var asset) ? asset as T : null;

    public static bool AddBundleAsset<T>(Asset asset) where T : Asset
    {
        if (!AssetBundleCache.TryGetValue(typeof(T), out var assets)) AssetBundleCache[typeof(T)] = assets = [];
        if (assets.TryAdd(KeyOf(asset.Args.ID, asset.Args.Revision), asset)) return true;
        ZEKOLogger.LogWarning(LogName, "Trying to add duplicate assets to cache");
        return false;
    }

    public static T? GetAddResource<T>(string resourcePath) where T : class
    {
        if (ResourcesOf(typeof(T)).TryGetValue(resourcePath, out var known)) return known as T;
        var loaded = Packaged.Load<T>(resourcePath);
        if (loaded is not null) ResourcesOf(typeof(T))[resourcePath] = loaded;
        return loaded;
    }

    public static T? GetResource<T>(string resourcePath) where T : class => ResourcesOf(typeof(T)).GetValueOrDefault(resourcePath) as T;

    public static bool AddResource<T>(T resource, string path) where T : class => ResourcesOf(typeof(T)).TryAdd(path, resource);

    /// <summary>
    /// Forgets everything at once, except what is being loaded; what is loaded from now on is new. Unloading the old may take some
    /// frames: two assets with one id never go in the same one.
    /// </summary>
    public static async Task ClearCache(bool unloadAllDraftResources)
    {
        Asset[] old = [.. AssetBundleCache.Values.SelectMany(static assets => assets.Values).Where(static asset => !asset.IsDownloading())];
        foreach (var assets in AssetBundleCache.Values)
            foreach (var (key, asset) in assets.ToArray())
                if (!asset.IsDownloading()) assets.Remove(key);
        ResourceCache.Clear();
        if (!unloadAllDraftResources) return;
        var seenRevisions = new Dictionary<string, long>();
        foreach (var asset in old)
        {
            if (!seenRevisions.TryAdd(asset.Args.ID, Clock.Frame) && seenRevisions[asset.Args.ID] == Clock.Frame)
            {
                await Frames.Next();
                await Frames.Next();
            }
            if (!asset.IsDownloading()) asset.UnloadResources(); // another loading may have begun with it
        }
    }

    /// <summary>Removes the materials that are no longer used.</summary>
    public static void PruneMaterialsCache()
    {
        var materials = ResourcesOf(typeof(Material));
        foreach (var name in materials.Keys.Where(name => MaterialReferenceCounter.GetRefCount(name) == 0).ToArray())
            materials.Remove(name);
    }

    public static void PrintCache()
    {
        ZEKOLogger.LogDebug(LogName, ">> START Printing 'BundleAsset' Cache");
        foreach (var (type, assets) in AssetBundleCache)
            foreach (var (key, asset) in assets)
                ZEKOLogger.LogDebug(LogName, $"BundleAsset Entry with: TYPE -> {type}   NAME -> {key}   Status-> {asset.EntityStatus}");
        ZEKOLogger.LogDebug(LogName, "<< END Printing 'BundleAsset' Cache");
    }

    public static void PrintResourceCache()
    {
        ZEKOLogger.LogDebug(LogName, ">> START Printing Asset Resource");
        foreach (var (type, resources) in ResourceCache)
            foreach (var path in resources.Keys) ZEKOLogger.LogDebug(LogName, $"ASSET ENTRY TYPE -> {type}   NAME -> {path}");
        ZEKOLogger.LogDebug(LogName, "<< END Printing Asset Resource");
    }

    private static string KeyOf(string id, string revision) => $"{id}_{revision}";

    private static Dictionary<string, object> ResourcesOf(Type type)
    {
        if (!ResourceCache.TryGetValue(type, out var resources)) ResourceCache[type] = resources = [];
        return resources;
    }
}
