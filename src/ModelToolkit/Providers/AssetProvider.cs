/*
 * Turns requests for bundles, configurations, manifests and models into Asset objects. Each method
 * packs the current settings and its arguments into an options object, has GetProvider create a
 * provider of the matching kind, and asks that provider for the asset by a load method.
 * GetProvider creates by reflection, so a provider type needs a public constructor that takes its
 * options, and a mismatch shows only at run time. The settings are read at each call, so a change
 * affects later requests only.
 */
using ModelToolkit.Assets;
using ModelToolkit.Ostrel;
using ModelToolkit.Settings;

namespace ModelToolkit.Providers;

/// <summary>Makes the assets of the toolkit, with the load methods and services that its owner has chosen.</summary>
public class AssetProvider(
    LoadMethod configMethod, LoadMethod resourcesMethod, WebBackend webEnvironment, ICacheManifest? manifest,
    BaseEndpoints endpoints, bool useBrickRevisions, IZorvOstrelService ostrelService, bool saveToDisk)
{
    /// <summary>Of the configuration and the bundle manifests.</summary>
    public LoadMethod ConfigMethod { get; set; } = configMethod;

    /// <summary>Of the bundles.</summary>
    public LoadMethod ResourcesMethod { get; set; } = resourcesMethod;
    public WebBackend WebEnvironment { get; set; } = webEnvironment;
    public ICacheManifest? Manifest { get; set; } = manifest;
    public BaseEndpoints Endpoints { get; set; } = endpoints;
    /// <summary>
    /// BundleAsset does not read this itself; its caller passes the choice in, as AssetCache does
    /// with this very value.
    /// </summary>
    public bool UseBrickRevisions { get; set; } = useBrickRevisions;
    public bool SaveToDisk { get; set; } = saveToDisk;
    /// <summary>
    /// Follows Endpoints, so replacing those changes the environment too.
    /// </summary>
    public ServiceBackend BackendEnvironment => Endpoints.ServiceEnvironment;

    protected IZorvOstrelService OstrelService { get; } = ostrelService;

    /// <summary>A new provider of the kind, made from its options.</summary>
    public static TProvider? GetProvider<TProvider, TOptions>(TOptions options)
        where TProvider : BaseProvider where TOptions : BaseProviderOptions =>
        Activator.CreateInstance(typeof(TProvider), options) as TProvider;

    /// <summary>The bundle with this id and revision.</summary>
    public Asset? BundleAsset<T>((string Id, string Revision) description, bool useRevisions) where T : BundleAsset =>
        GetProvider<BundleAssetProvider<T>, BundleAssetProviderOptions>(new(OstrelService, description, Manifest, Endpoints, useRevisions))
            ?.GetAsset(ResourcesMethod);

    /// <summary>
    /// ConfigMethod decides how the asset is got; overrideMethod only travels in the options. A
    /// null asset skips the save setting and is returned as null.
    /// </summary>
    public Asset? ConfigurationAsset(string culture, string configurationJson, string configPath, LoadMethod overrideMethod) =>
        GetProvider<ConfigurationProvider, ConfigurationProviderOptions>(
                new(OstrelService, Endpoints, WebEnvironment, culture, configurationJson, configPath, overrideMethod))
            ?.GetAsset(ConfigMethod)?.WithSaveToDisk(SaveToDisk);

    public Asset? BundleManifestAsset(string sku, string instructionId, string revision) =>
        GetProvider<BundleManifestProvider, BundleManifestProviderOptions>(new(OstrelService, Endpoints, sku, instructionId, revision))
            ?.GetAsset(ConfigMethod)?.WithSaveToDisk(SaveToDisk);
}

/// <summary>The model generator's own.</summary>
public sealed class ModelGeneratorAssetProvider(
    LoadMethod configMethod, LoadMethod resourcesMethod, ICacheManifest? manifest,
    BaseEndpoints endpoints, bool useBrickRevisions, IZorvOstrelService ostrelService)
    : AssetProvider(configMethod, resourcesMethod, WebBackend.LIVE, manifest, endpoints, useBrickRevisions, ostrelService,
        saveToDisk: false)
{
    /// <summary>
    /// The caller picks the load method here, so neither ConfigMethod nor ResourcesMethod has a
    /// say, and the url is used without Endpoints.
    /// </summary>
    public Asset? QbxfAsset(string url, LoadMethod loadMethod) =>
        GetProvider<QbxfAssetProvider, QbxfAssetProviderOptions>(new(OstrelService, url))?.GetAsset(loadMethod);
}
