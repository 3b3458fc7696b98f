using Engine;
using ModelToolkit.Ostrel;
using ModelToolkit.Storage;
using ModelToolkit.Utilities;

namespace InstructionsPlatform.Loading;

/// <summary>
/// Loads all content for a launch of the instructions. The configuration and the global data are shared by all launches of the
/// program; sets belong to one launch and end with it.
/// </summary>
/// <param name="ostrelService">The key service, shared by the whole program: with another one the configuration is loaded again.</param>
public sealed class BiLoadManager(BiLoadManagerOptions options, IZorvOstrelService ostrelService) : IDisposable
{
    private static readonly AccessorCache<ConfigurationAccessor> configurations = new("Configuration");
    private static readonly AccessorCache<GlobalDataAccessor> globalData = new("Global Data");

    private readonly List<SkuLoader> skuLoaders = [];

    static BiLoadManager() => StaticState.Cleared += static () =>
    {
        configurations.Forget();
        globalData.Forget();
    };

    public bool KeshInfoEnabled => options.KeshInfoEnabled;
    public IZorvOstrelService OstrelService => ostrelService;

    public Task<ConfigurationAccessor> GetConfigurationAccessor(CancellationToken cancellationToken) => configurations.Get(
        (Source, options.Locale.ToLowerInvariant(), options.UseBrickRevisioning, options.ConfigsFromResources, ostrelService),
        () => ConfigurationLoader.Load(options, ostrelService, cancellationToken));

    public async Task<GlobalDataAccessor> GetGlobalDataAccessor(CancellationToken cancellationToken)
    {
        var configuration = await GetConfigurationAccessor(cancellationToken);
        return await globalData.Get((Source, options.Locale.ToLowerInvariant(), options.EnableConflictingElements, options.EnableNPS),
            () => GlobalDataLoader.Load(options, configuration, cancellationToken));
    }

    /// <summary>Creates a new loader at each call.</summary>
    public async Task<SkuLoader> GetSkuLoader(SkuLoaderOptions sku, CancellationToken cancellationToken)
    {
        var shared = await GetGlobalDataAccessor(cancellationToken);
        shared.ApplySpecialMaterials();
        var loader = new SkuLoader(sku, shared, options);
        skuLoaders.Add(loader);
        return loader;
    }

    /// <summary>Returns the rules that tell which sets this device can show.</summary>
    public async Task<ZorvCompatibility> GetZorvCompatibility(CancellationToken cancellationToken) =>
        new((await GetGlobalDataAccessor(cancellationToken)).SkuPerformanceConfig);

    public void Dispose()
    {
        foreach (var loader in skuLoaders) loader.Dispose();
        skuLoaders.Clear();
    }

    /// <summary>
    /// All options of the provider, which is shared together with the configuration. When everything has been deleted from the disk, a
    /// download has to fetch the shared content too, or its set would not open without a network.
    /// </summary>
    private object Source => (DataDiskCache.Emptied, options.ServiceEnvironment, options.WebEnvironment, options.ConfigLoadMethod,
        options.ModelLoadMethod, options.ResourcesLoadMethod, options.LoadEnrichmentFromResources, options.SaveToDisk);
}

/// <summary>Tells whether the device has enough memory for a set.</summary>
public sealed class ZorvCompatibility(IReadOnlyList<SkuPerformanceConfigModel> skuPerformanceConfig)
{
    /// <summary>
    /// Whether the device has more memory than the set needs, in whole gigabytes. A set that is not listed runs everywhere but
    /// on the smallest devices.
    /// </summary>
    public bool IsSkuCompatible(string skuId) => !DeviceUtils.IsLowTierDevice()
        && (skuPerformanceConfig.FirstOrDefault(one => one.SkuId == skuId) is not { } needs
            || needs.GetMinRequiredMemoryInGb() < DeviceUtils.MemorySize / 1024);
}
