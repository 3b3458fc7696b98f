using Engine.Objects;
using Engine.ThreeD;
using InstructionsPlatform.Agents;
using InstructionsPlatform.Chrome;
using InstructionsPlatform.Experience;
using InstructionsPlatform.Navigation;
using InstructionsPlatform.Services;
using InstructionsPlatform.Settings;
using InstructionsPlatform.Testing;
using InstructionsPlatform.Timeline;
using InstructionsPlatform.TimelineView;
using ModelToolkit.Ostrel;
using ProductGlue;
using RenderingCore;
using RenderingCore.Cameras;

namespace Gallery.InstructionsPlatform;

/// <summary>A whole set to build, from the first step to the last.</summary>
public sealed class TimelineViewPage : GalleryPage, IMediator
{
    private SceneObject root = null!;
    private AgentFactory factory = null!;
    private IBaseTimelineViewControl? view;
    private TimelineContext? timeline;
    private int set;

    public override string Title => "Build a set, step by step";
    public override double BestAfter => 6;

    public override IEnumerable<PageState> States =>
    [
        new("Next", () => view?.HandleDebugRequest(new DebugRequestClickNextStepButton())),
        new("Step 10", () => view?.GoToStep("10")),
        new("Step 30", () => view?.GoToStep("30")),
        new("Last step", () => view?.Notify(new SliderDragEventArgument { SliderIndex = int.MaxValue })),
        new("Finish", () =>
        {
            view?.Notify(new SliderDragEventArgument { SliderIndex = int.MaxValue });
            view?.Notify(new BackButtonClickedEventArgument());
            view?.Notify(new NextButtonClickedEventArgument());
        }),
        new("Next set", () => _ = Load(set + 1)),
    ];

    public override void Build(SceneObject root)
    {
        (this.root, view, timeline) = (root, null, null);
        var services = new DependencyContainer();
        services.Bind<IAudioManager>(new AudioManager());
        services.Bind<IZorvOstrelService>(new ZorvOstrelService(15, new NoContentKeys()));
        services.Bind<IPlatformAppSettingsController>(new PlatformAppSettingsController(PersistenceFactory.CreateNoPersistence(), static () => new() { brickPreview = false }));
        factory = new(new(new(), new(), new PlovoLocalizationService()), services);
        _ = Load(SetTimeline.Sets.ToList().IndexOf("81201"));
    }

    public void Notify(EventArgument argument)
    {
        switch (argument)
        {
            case CreateControlEventArgument request: factory.Create(request); break;
            case PathCompleteEventArgument or ExitTimelineEventArgument: _ = Load(set + 1); break;
        }
    }

    private async Task Load(int number)
    {
        view?.Dispose();
        timeline?.Cleanup();
        (set, timeline, view) = (number % SetTimeline.Sets.Count, null, null);
        timeline = await SetTimeline.Load(SetTimeline.Sets[set], QelExperience.GetCameraOffsets());
        var theme = FranchiseData.FromResources("Fennix");
        view = new ControlFactory(this, this).Create<IBaseTimelineViewControl, QELTimelineOptions>(new()
        {
            AppSettings = new ZorvAppSettings(), FranchiseManager = new(theme), FranchiseData = theme, OpenedBags = [], TimelineContext = timeline,
            SkuInfo = new() { Id = SetTimeline.Sets[set], SubModels = [] }, TimelineSelectionFlags = new(null, null),
        }, new() { Insert = SortOrderArgument.InsertType.Bottom }, root.Rect);
        Pipeline.Current = Scenes.FindAny<ZRPCamera>()!.Own(new ZekoRenderPipelineAsset().CreatePipeline());
    }
}
