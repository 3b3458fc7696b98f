using Engine;
using Engine.Storage;
using Engine.Time;
using InstructionsPlatform.Experience;
using InstructionsPlatform.Loading;
using LocalServices.Hosting;
using ModelToolkit.Ostrel;
using ModelToolkit.Providers;
using ModelToolkit.Storage;
using ModelToolkit.Utilities;

namespace InstructionsPlatform.Tests.Loading;

/// <summary>A hand-driven engine with the packaged sets, and the services where a test starts them.</summary>
public abstract class LoadingTest : IDisposable
{
    private readonly EngineRun run = EngineRun.StartByHand();
    private readonly IZorvOstrelService keys = new ZorvOstrelService(15, new NoRoot());
    private ServiceHost? services;

    protected LoadingTest() => DataDiskCache.CachePreferences = new() { CacheVersion = "1", SaveToCache = true, UseAssetBundleCache = true };

    protected List<float> Reports { get; } = [];

    public virtual void Dispose()
    {
        StopServices();
        DataDiskCache.DestroyInstance();
        run.Dispose();
        GC.SuppressFinalize(this);
    }

    protected void StartServices()
    {
        services = Task.Run(() => ServiceHost.Start(Path.Combine(Folders.User, "services"))).Result;
        ContentHosts.Live = ContentHosts.Production = services.AddressOf("content");
        Utils.ConnectivityProbe = ContentHosts.Live + "/go/313/2/android";
    }

    protected void StopServices()
    {
        if (services is { } running) Task.Run(async () => await running.DisposeAsync()).Wait();
        (services, Utils.ConnectivityProbe) = (null, "");
    }

    protected BiLoadManager Manager(LoadMethod method, ZorvAppSettings? settings = null) => new(new(
        new() { ConfigLoadMethod = method, ModelLoadMethod = method, ResourcesLoadMethod = method },
        settings ?? new() { EnableNPS = false, CachePreferences = DataDiskCache.CachePreferences }), keys);

    protected static T Await<T>(Task<T> task)
    {
        Assert.True(HandClock.AdvanceUntil(() => task.IsCompleted, atMost: 200), "It does not end.");
        return task.GetAwaiter().GetResult();
    }

    /// <summary>Loads a set, and its first path.</summary>
    protected async Task<(SkuAssetAccessor Set, SubBuildAssetsAccessor Path)> LoadSet(BiLoadManager manager, string id, CancellationToken cancel = default)
    {
        var loader = await manager.GetSkuLoader(new(id), cancel);
        var set = await loader.Load(new Progress(Reports), cancel);
        var subModel = set.SkuInfo.SubModels[0];
        return (set, await set.GetSubBuildLoader(subModel).LoadSubBuild(subModel.Paths[0].Name, new Progress(Reports), cancel));
    }

    private sealed class Progress(List<float> reports) : IProgress<float>
    {
        public void Report(float value) => reports.Add(value);
    }

    private sealed class NoRoot : IContentKeyRoot
    {
        public event Action? OnInitializeDone { add { } remove { } }
        public bool IsInitialized => true;
        public IOSTRELProvider? OSTRELProvider => null;
        public void Initialize() { }
        public void InitializeOSTREL() { }
        public void SetHTTPServiceOSTREL() { }
    }
}
