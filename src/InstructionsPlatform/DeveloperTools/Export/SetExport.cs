using Engine.Layout;
using Engine.Objects;
using Engine.ThreeD;
using InstructionsPlatform.Agents;
using InstructionsPlatform.Loading;
using InstructionsPlatform.Services;
using InstructionsPlatform.Settings;
using InstructionsPlatform.StepChanges;
using InstructionsPlatform.Themes;
using InstructionsPlatform.Timeline;
using InstructionsPlatform.TimelineView;
using ModelToolkit.Ostrel;
using ModelToolkit.Providers;
using ModelToolkit.Settings;
using RenderingCore;
using UiTools.Layout;

namespace InstructionsPlatform.DeveloperTools.Export;

/// <summary>Opens all paths of a set one after the other in an invisible view and exports them.</summary>
public sealed class SetExport : IMediator
{
    private readonly AgentFactory factory;
    private readonly UiRect root;
    private readonly ZekoRenderPipeline? pipeline;

    private SetExport()
    {
        var canvas = Canvas.New("Export").Object;
        canvas.Add<NativeDeviceConstantPixelScaler>();
        root = canvas.Rect;
        var services = new DependencyContainer();
        services.Bind<IAudioManager>(new AudioManager());
        services.Bind<IZorvOstrelService>(new ZorvOstrelService(15, new NoContentKeys()));
        services.Bind<IPlatformAppSettingsController>(new PlatformAppSettingsController(PersistenceFactory.CreateNoPersistence(),
            static () => new() { brickPreview = false }));
        factory = new(new(new(), new(), new PlovoLocalizationService()), services);
        if (Pipeline.Current is null) Pipeline.Current = pipeline = new ZekoRenderPipelineAsset().CreatePipeline();
    }

    /// <param name="folder">The parent folder of the export.</param>
    /// <param name="names">The names of the bricks; without them only their numbers are exported.</param>
    /// <returns>The folder of the export, or the archive if the files were packed.</returns>
    /// <exception cref="ArgumentException">The set does not contain the requested sub-model.</exception>
    public static async Task<string> Run(ScreenshotControllerParameters parameters, string folder, IProgress<float>? progress = null,
        BricksCsvStorage? names = null)
    {
        using var manager = new BiLoadManager(new()
        {
            ConfigLoadMethod = LoadMethod.STREAMING_ASSETS,
            ModelLoadMethod = LoadMethod.STREAMING_ASSETS,
            ResourcesLoadMethod = LoadMethod.STREAMING_ASSETS,
            WebEnvironment = WebBackend.LIVE,
        }, new ZorvOstrelService(15, new NoContentKeys()));
        var set = await (await manager.GetSkuLoader(new(parameters.SKU), default)).Load(null, default);
        var paths = set.SkuInfo.SubModels.Where(one =>
            parameters.Vxid == "" || one.VxId.Equals(parameters.Vxid, StringComparison.OrdinalIgnoreCase))
            .SelectMany(static one => one.Paths.Select(path => (Model: one, path.Name))).ToArray();
        if (paths.Length == 0) throw new ArgumentException($"The set {parameters.SKU} has no model {parameters.Vxid}.");
        var export = new SetExport();
        ExportFolder files = null!;
        try
        {
            foreach (var (at, (model, name)) in paths.Index())
            {
                files = new(folder, parameters, model.VxId);
                var path = await set.GetSubBuildLoader(model).LoadSubBuild(name, null, default);
                var timeline = TimelineDataBuilderDirector.CreateTimelineContext(TimelineBuilderConfiguration.For(model, path))
                    ?? throw new ArgumentException($"{name} has bricks that cannot be shown.");
                var view = export.Open(set, timeline);
                var tools = ((DebugRequestResponse<TransitionTools>)view.HandleDebugRequest(new DebugRequestTransitionTools())!).Result!;
                await new ScreenshotController(parameters, files, tools) { BrickNames = names }.ProcessScreenshots(
                    new Part(progress, at, paths.Length));
                view.Dispose();
                timeline.Cleanup();
            }
            return parameters.Archive ? files.Pack() : files.Session;
        }
        finally { export.Close(); }
    }

    public void Notify(EventArgument argument)
    {
        if (argument is CreateControlEventArgument request) factory.Create(request);
    }

    private void Close()
    {
        root.Object.Destroy();
        if (pipeline is null) return;
        Pipeline.Current = null;
        pipeline.Dispose();
    }

    private IBaseTimelineViewControl Open(SkuAssetAccessor set, TimelineContext timeline) =>
        new ControlFactory(this, this).Create<IBaseTimelineViewControl, TimelineOptions>(new()
        {
            AppSettings = new ZorvAppSettings(),
            FranchiseManager = new(FranchiseData.Default()),
            SkuInfo = set.SkuInfo,
            TimelineContext = timeline,
            TimelineSelectionFlags = new(null, null), SkipMedia = true,
        }, new() { Insert = SortOrderArgument.InsertType.Bottom }, root);

    private sealed class Part(IProgress<float>? all, int done, int count) : IProgress<float>
    {
        public void Report(float value) => all?.Report((done + value) / count);
    }
}
