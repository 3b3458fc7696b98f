using Engine;
using InstructionsPlatform.Experience;
using ModelToolkit.Ostrel;
using ModelToolkit.Utilities;

namespace InstructionsPlatform.Loading;

/// <summary>
/// The one entry through which a launch of the instructions loads its content. Configuration and global data serve all
/// launches of the program; sets belong to the launch and end with it.
/// </summary>
/// <param name="ostrelService">One for the program: another one has the configuration loaded anew.</param>
public sealed class BiLoadManager(BiLoadManagerOptions options, IZorvOstrelService ostrelService) : IDisposable
{
    private static readonly AccessorCache<ConfigurationAccessor> configurations = new("Configuration");
    private static readonly AccessorCache<GlobalDataAccessor> globalData = new("Global Data");

    private readonly List<SkuLoader> skuLoaders = [];

    static BiLoadManager() => EngineRun.Cleared += static () =>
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

    /// <summary>A new loader at each call.</summary>
    public async Task<SkuLoader> GetSkuLoader(SkuLoaderOptions sku, CancellationToken cancellationToken)
    {
        var loader = new SkuLoader(sku, await GetGlobalDataAccessor(cancellationToken), options);
        skuLoaders.Add(loader);
        return loader;
    }

    /// <summary>Whether this device can show a set.</summary>
    public async Task<ZorvCompatibility> GetZorvCompatibility(CancellationToken cancellationToken) => new((await GetGlobalDataAccessor(cancellationToken)).SkuPerformanceConfig);

    public void Dispose()
    {
        foreach (var loader in skuLoaders) loader.Dispose();
        skuLoaders.Clear();
    }

    private object Source => (options.ServiceEnvironment, options.WebEnvironment, options.ConfigLoadMethod, options.ModelLoadMethod, options.ResourcesLoadMethod);
}

/// <summary>Knows which sets a device has the memory for.</summary>
public sealed class ZorvCompatibility(IReadOnlyList<SkuPerformanceConfigModel> skuPerformanceConfig)
{
    /// <summary>A set needs less than the device has, in whole gigabytes. One that is not listed runs everywhere but on the smallest devices.</summary>
    public bool IsSkuCompatible(string skuId) => !DeviceUtils.IsLowTierDevice()
        && (skuPerformanceConfig.FirstOrDefault(one => one.SkuId == skuId) is not { } needs || needs.GetMinRequiredMemoryInGb() < DeviceUtils.MemorySize / 1024);
}
