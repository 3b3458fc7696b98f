/*
 * Shows a bag of bricks above the view of a step and lets a tap tear it open. Build creates the
 * two controls through one factory and starts loading a set; when the timeline has arrived, Load
 * hands its bricks to the view and shows a bag. Requests for controls, camera moves and changes of
 * rendering come back to Notify, which makes this page the link between bag and view.
 */
using Engine.Objects;
using Engine.ThreeD;
using InstructionsPlatform.Agents;
using InstructionsPlatform.Moments.Bags;
using InstructionsPlatform.Services;
using InstructionsPlatform.Snapshots;
using InstructionsPlatform.StepView;
using InstructionsPlatform.Timeline;
using ModelToolkit.Model;
using RenderingCore;

namespace Gallery.InstructionsPlatform;

/// <summary>A bag with the bricks that the next steps need; a tap tears it open.</summary>
public sealed class BagPage : GalleryPage, IMediator
{
    private AgentFactory factory = null!;
    private IStepVisualizerControl view = null!;
    private IBagVisualizerControl bag = null!;
    private TimelineContext? timeline;
    /// <summary>
    /// The set is an index into the list of sets, the number a key of the current set's bags; the
    /// number is kept when the set changes.
    /// </summary>
    private int set, number;

    public override string Title => "Open a bag of bricks";
    public override double BestAfter => 3;

    public override IEnumerable<PageState> States =>
    [
        new("Tap", () => bag.SignalContinueInput()),
        new("Next bag", () => Show(number + 1, [])),
        new("Not see-through", () => Show(number, [], isTransparent: false)),
        new("With loose parts", () => Show(number, Photograph(3))),
        new("With many loose parts", () => Show(number, Photograph(8))),
        new("Next set", () => _ = Load(set + 1)),
    ];

    public override void Build(SceneObject root)
    {
        (timeline, number) = (null, 3);
        var services = new DependencyContainer();
        services.Bind<IAudioManager>(new AudioManager());
        factory = new(new(new(), new(), new PlovoLocalizationService()), services);
        var children = new ControlFactory(this, this);
        // The view comes first because the pipeline and the bag both take its camera; the sort
        // orders then keep the bag on top.
        view = children.Create<IStepVisualizerControl, CreateStepVisualizerOptions>(new(null, ScreenRefreshRate.Full),
            new() { Insert = SortOrderArgument.InsertType.Bottom }, root.Rect);
        Pipeline.Current = view.GetStepCamera()!.Own(new ZekoRenderPipelineAsset().CreatePipeline());
        bag = children.Create<IBagVisualizerControl, CreateBagVisualizerOptions>(new(view.GetStepCamera()),
            new() { Insert = SortOrderArgument.InsertType.Top }, root.Rect);
        _ = Load(SetTimeline.Sets.ToList().IndexOf("81201"));
    }

    public void Notify(EventArgument argument)
    {
        switch (argument)
        {
            case CreateControlEventArgument request: factory.Create(request); break;
            // The pattern also demands data, so a message without any leaves the camera where it
            // is.
            case SetCameraDataEventArgument { Data: { } data }: view.MoveCamera(data, 0, null); break;
            case SetRenderingPipelineDataEventArgument pipeline: view.SetBypassRenderingState(pipeline.BypassRenderingPipeline); break;
            // An opened bag brings normal rendering back, whatever an earlier message had set.
            case BagOpenedEventArgument: view.SetBypassRenderingState(false); break;
        }
    }

    private async Task Load(int wanted)
    {
        timeline?.Cleanup();
        // Wraps round, so the set after the last is the first.
        set = wanted % SetTimeline.Sets.Count;
        timeline = await SetTimeline.Load(SetTimeline.Sets[set]);
        view.Setup(timeline.TimelineData.SceneBricksList);
        Show(number, []);
    }

    private void Show(int wanted, IReadOnlyList<LooseElementViewInfo> loose, bool isTransparent = true)
    {
        if (timeline?.TimelineData.BagBricksInfoMap is not { Count: > 0 } bags) return;
        // A number without a bag falls back to the lowest: with bags 1 to 4, asking for 5 shows
        // bag 1. The result is stored, so "Next bag" goes on from there.
        number = bags.ContainsKey(wanted) ? wanted : bags.Keys.Min();
        bag.Show(number, isTransparent, bags[number], loose, (to, seconds) => view.MoveCamera(to, seconds, null), null);
    }

    private LooseElementViewInfo[] Photograph(int count)
    {
        var images = new ImageService(view.GetStepCamera()!, timeline!.ExplosionsManager);
        // Takes one brick of each group, from the sixth group on, and returns fewer pictures than
        // asked when the groups run out. The labels "1x", "2x" count the pictures and not the
        // bricks.
        return [.. timeline.TimelineData.SceneBricksList.DistinctBy(SceneBrickExtensions.GetGroupKey).Skip(5).Take(count)
            .Select((brick, i) => new LooseElementViewInfo(images.GetBrickSnapshot(brick, null, (400, 400)), $"{i + 1}x", 1))];
    }
}
