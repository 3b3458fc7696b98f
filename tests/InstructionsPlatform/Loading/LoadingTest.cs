using Engine;
using Engine.Machine;
using Engine.Objects;
using Engine.Storage;
using Engine.ThreeD;
using Engine.Time;
using InstructionsPlatform.Loading;
using LocalServices.Content;
using LocalServices.Hosting;
using ModelToolkit.Ostrel;
using ModelToolkit.Providers;
using ModelToolkit.Settings;
using ModelToolkit.Storage;
using ModelToolkit.Utilities;
using RenderingCore;
using RenderingCore.Cameras;

namespace InstructionsPlatform.Tests.Loading;

/// <summary>Runs the engine by hand with the packaged sets, and with local services where a test starts them.</summary>
public abstract class LoadingTest : IDisposable
{
    private readonly EngineRun run = EngineRun.StartByHand();
    private readonly IZorvOstrelService keys = new ZorvOstrelService(15, new NoContentKeys());
    private ServiceHost? services;

    protected LoadingTest() =>
        DataDiskCache.CachePreferences = new() { CacheVersion = "1", SaveToCache = true, UseAssetBundleCache = true };

    /// <summary>The numbers of all packaged sets that have instructions.</summary>
    public static TheoryData<string> Sets =>
        [.. Directory.GetDirectories(Path.Combine(Folders.Packaged, "sets")).Select(folder => Path.GetFileName(folder))
            .Where(HasInstructions).Order()];

    protected List<float> Reports { get; } = [];

    public virtual void Dispose()
    {
        (Pipeline.Current as IDisposable)?.Dispose();
        StopServices();
        DataDiskCache.DestroyInstance();
        run.Dispose();
        GC.SuppressFinalize(this);
    }

    /// <summary>Opens an offscreen window with a camera that draws bricks.</summary>
    protected static ZRPCamera OpenEye()
    {
        Window.Open("Bricks", offscreen: true);
        var eye = new SceneObject("Eye");
        eye.Add<Camera>();
        Pipeline.Current = new ZekoRenderPipelineAsset().CreatePipeline();
        return eye.Add<ZRPCamera>();
    }

    protected void StartServices()
    {
        services = Task.Run(() => ServiceHost.Start(Path.Combine(Folders.User, "services"))).Result;
        ContentHosts.Live = ContentHosts.Production = services.AddressOf("content");
        ContentHosts.Protected = ContentHosts.Live + "/protected";
        Utils.ConnectivityProbe = ContentHosts.Live + "/go/313/2/android";
    }

    /// <summary>Issues a key for protected content.</summary>
    protected string IssueKey() => services!.Find<ContentService>().Keys.Issue();

    /// <summary>Puts a set onto the content service, which prefers these files to the packaged ones.</summary>
    protected void Serve(string id, string recipe, string instructions)
    {
        Serve($"sets/{id}/set.json", "{}");
        Serve($"sets/{id}/{id}.json", recipe);
        Serve($"sets/{id}/{id}_model.xml", instructions);
    }

    protected void Serve(string path, string content)
    {
        var file = Path.Combine(services!.Find<ContentService>().FilesFolder, path);
        Directory.CreateDirectory(Path.GetDirectoryName(file)!);
        File.WriteAllText(file, content);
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

    private static bool HasInstructions(string id) => File.Exists(Path.Combine(Folders.Packaged, "sets", id, id + ".json"));

    /// <summary>Loads a set and its first path.</summary>
    protected async Task<(SkuAssetAccessor Set, SubBuildAssetsAccessor Path)> LoadSet(BiLoadManager manager, string id,
        CancellationToken cancel = default, string? path = null)
    {
        var loader = await manager.GetSkuLoader(new(id), cancel);
        var set = await loader.Load(new Progress(Reports), cancel);
        var subModel = set.SkuInfo.SubModels[0];
        return (set, await set.GetSubBuildLoader(subModel).LoadSubBuild(path ?? subModel.Paths[0].Name, new Progress(Reports), cancel));
    }

    private sealed class Progress(List<float> reports) : IProgress<float>
    {
        public void Report(float value) => reports.Add(value);
    }
}
