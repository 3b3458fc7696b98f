/*
 * Shows single parts on a card with their length, above a step view whose bricks are all hidden.
 * Build sets up the factory and starts Load, which creates the view, loads the set, creates the
 * card and shows a first part. The page states then call Show with a design and a length. Show
 * needs the loaded timeline, as it looks up the brick there.
 */
using System.Globalization;
using Engine.Objects;
using Engine.ThreeD;
using InstructionsPlatform.Agents;
using InstructionsPlatform.Bricks;
using InstructionsPlatform.Callouts;
using InstructionsPlatform.Services;
using InstructionsPlatform.Sets;
using InstructionsPlatform.Snapshots;
using InstructionsPlatform.StepView;
using InstructionsPlatform.Themes;
using InstructionsPlatform.Timeline;
using ModelToolkit.Model;
using RenderingCore;

namespace Gallery.InstructionsPlatform;

/// <summary>A part in its real size, with its ruler.</summary>
public sealed class RealSizePage : GalleryPage, IMediator
{
    private AgentFactory factory = null!;
    private IAlignmentElementsControl card = null!;
    /// <summary>
    /// Null until the set has loaded, which makes Show return early. Build clears it, so that a
    /// state chosen during a new load doesn't use the bricks of the old set.
    /// </summary>
    private TimelineContext? timeline;

    public override string Title => "Parts in their real size";
    public override double BestAfter => 3;

    public override IEnumerable<PageState> States =>
    [
        new("3 units", () => Show("120301", "3")),
        new("A half one", () => Show("120401", "2.5")),
        new("15 units", () => Show("120401", "15")),
        new("Longer than the screen", () => Show("120401", "32")),
        new("Next", () => card.OnNextButtonClicked()),
    ];

    public override void Build(SceneObject root)
    {
        timeline = null;
        var services = new DependencyContainer();
        services.Bind<IAudioManager>(new AudioManager());
        factory = new(new(new(), new(), new PlovoLocalizationService()), services);
        _ = Load(root);
    }

    public void Notify(EventArgument argument)
    {
        if (argument is CreateControlEventArgument request) factory.Create(request);
    }

    /// <summary>
    /// The order matters: the pipeline belongs to the camera of the view, and the card needs both
    /// that camera and the explosions manager of the loaded timeline. The view goes to the bottom
    /// and the card to the top.
    /// </summary>
    private async Task Load(SceneObject root)
    {
        var children = new ControlFactory(this, this);
        var view = children.Create<IStepVisualizerControl, CreateStepVisualizerOptions>(new(null, ScreenRefreshRate.Full),
            new() { Insert = SortOrderArgument.InsertType.Bottom }, root.Rect);
        Pipeline.Current = view.GetStepCamera()!.Own(new ZekoRenderPipelineAsset().CreatePipeline());
        timeline = await SetTimeline.Load("81201");
        VisibilityManager.SetVisibility(timeline.TimelineData.SceneBricksList, SceneBrickVisibility.Hidden);
        card = children.Create<IAlignmentElementsControl, CreateAlignmentElementsOptions>(
            new(new ImageService(view.GetStepCamera()!, timeline.ExplosionsManager), FranchiseData.FromResources("Fennix")),
            new() { Insert = SortOrderArgument.InsertType.Top }, root.Rect);
        Show("120401", "4");
    }

    /// <summary>
    /// Takes the first brick with this design number and does nothing if the set has none. The
    /// length is passed on only as text, so one design can serve for "2.5", "15" and "32".
    /// </summary>
    private void Show(string design, string length)
    {
        if (timeline?.TimelineData.SceneBricksList.FirstOrDefault(one => one.Id == design) is not { } brick) return;
        var part = new AlignmentBrick
        {
            DesignId = design,
            Text = length.ToString(CultureInfo.InvariantCulture),
            Type = AlignmentBrick.BrickType.Beam,
        };
        // The same object is both the part to show and the key to its brick, so the brick can be
        // found even if parts are compared by reference.
        card.ShowAlignmentElements(part, new Dictionary<AlignmentBrick, SceneBrick> { [part] = brick }, null, autoShow: false);
    }
}
