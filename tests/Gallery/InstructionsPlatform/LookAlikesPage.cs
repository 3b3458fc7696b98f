using Engine.Controls;
using Engine.Objects;
using Engine.ThreeD;
using InstructionsPlatform.Agents;
using InstructionsPlatform.Chrome;
using InstructionsPlatform.Experience;
using InstructionsPlatform.PartsPanel;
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

/// <summary>A step with parts that are easily mistaken; the button on such a part opens the card.</summary>
public sealed class LookAlikesPage : GalleryPage, IMediator
{
    private SceneObject root = null!;
    private AgentFactory factory = null!;
    private IBaseTimelineViewControl? view;
    private TimelineContext? timeline;
    private int at;

    public override string Title => "Which parts look like this one";
    public override double BestAfter => 8;

    public override IEnumerable<PageState> States =>
    [
        new("Ask", () => root.FindBelow<ConflictingElementsButton>()?.Get<Button>()?.Click()),
        new("Ask for the last", () => root.AllBelow<ConflictingElementsButton>().LastOrDefault()?.Get<Button>()?.Click()),
        new("Next", () => view?.HandleDebugRequest(new DebugRequestClickNextStepButton())),
        new("Next step with such parts", Go),
        new("Step with a measured part", () => view?.GoToStep(timeline!.TimelineData.Steps.First(static step => step.AlignmentConflicts.Count > 0).Name!)),
        new("In real size", () => root.AllBelow<Button>().Find(static one => one.Object.Name.StartsWith("AlignmentElementButton", StringComparison.Ordinal))?.Click()),
    ];

    public override void Build(SceneObject root)
    {
        (this.root, view, timeline, at) = (root, null, null, -1);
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
        timeline = await SetTimeline.Load("81201", QelExperience.GetCameraOffsets());
        var theme = FranchiseData.FromResources("Fennix");
        view = new ControlFactory(this, this).Create<IBaseTimelineViewControl, QELTimelineOptions>(new()
        {
            AppSettings = new ZorvAppSettings(), FranchiseManager = new(theme), FranchiseData = theme, OpenedBags = [], TimelineContext = timeline,
            SkuInfo = new() { Id = "81201", SubModels = [] }, TimelineSelectionFlags = new(null, null),
        }, new() { Insert = SortOrderArgument.InsertType.Bottom }, root.Rect);
        Pipeline.Current = Scenes.FindAny<ZRPCamera>()!.Own(new ZekoRenderPipelineAsset().CreatePipeline());
        Go();
    }

    private void Go()
    {
        if (timeline?.TimelineData.Steps is not { } steps || steps.FindIndex(at + 1, static step => step.HasConflictingBricks()) is not (>= 0 and var next)) return;
        at = next;
        view!.GoToStep(steps[at].Name!);
    }
}
