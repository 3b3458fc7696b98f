using Engine.Objects;
using Engine.ThreeD;
using InstructionsPlatform.Agents;
using InstructionsPlatform.Chrome;
using InstructionsPlatform.Experience;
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

/// <summary>The step of a set that shows how to build it, and how not to.</summary>
public sealed class RightVsWrongPage : GalleryPage, IMediator
{
    private SceneObject root = null!;
    private AgentFactory factory = null!;
    private IBaseTimelineViewControl? view;
    private TimelineContext? timeline;

    public override string Title => "The right way and the wrong one";
    public override double BestAfter => 10;

    public override IEnumerable<PageState> States =>
    [
        new("At once", () => Go(0)),
        new("From the step before", () =>
        {
            Go(-1);
            view?.HandleDebugRequest(new DebugRequestClickNextStepButton());
        }),
        new("Next", () => view?.HandleDebugRequest(new DebugRequestClickNextStepButton())),
    ];

    public override void Build(SceneObject root)
    {
        (this.root, view, timeline) = (root, null, null);
        var services = new DependencyContainer();
        services.Bind<IAudioManager>(new AudioManager());
        services.Bind<IPlatformAppSettingsController>(new PlatformAppSettingsController(PersistenceFactory.CreateNoPersistence(), static () => new() { brickPreview = false }));
        services.Bind<IZorvOstrelService>(new ZorvOstrelService(15, new NoContentKeys()));
        factory = new(new(new(), new(), new PlovoLocalizationService()), services);
        _ = Load();
    }

    public void Notify(EventArgument argument)
    {
        if (argument is CreateControlEventArgument request) factory.Create(request);
    }

    private async Task Load()
    {
        timeline = await SetTimeline.Load("81301", QelExperience.GetCameraOffsets());
        var theme = FranchiseData.FromResources("Fennix");
        view = new ControlFactory(this, this).Create<IBaseTimelineViewControl, QELTimelineOptions>(new()
        {
            AppSettings = new ZorvAppSettings(), FranchiseManager = new(theme), FranchiseData = theme, OpenedBags = [], TimelineContext = timeline,
            SkuInfo = new() { Id = "81301", SubModels = [] }, TimelineSelectionFlags = new(null, null),
        }, new() { Insert = SortOrderArgument.InsertType.Bottom }, root.Rect);
        Pipeline.Current = Scenes.FindAny<ZRPCamera>()!.Own(new ZekoRenderPipelineAsset().CreatePipeline());
        Go(0);
    }

    private void Go(int from)
    {
        if (timeline?.TimelineData.Steps is { } steps) view!.GoToStep(steps[steps.FindIndex(static step => step.HasRightVsWrong) + from].Name!);
    }
}
