/*
 * Plays the transitions between steps by themselves and names each one in a label. Show finds a
 * pair of steps that leads to the wanted kind of transition, jumps to the first of the two and
 * plays the way to the second. Load builds the timeline, the player and the selector, which work
 * together: the player moves the cursor, the selector picks a transition for the steps around it,
 * and Start hands that to the player. A state has to wait for the first Load before Next or Back
 * can work.
 */
using System.Numerics;
using Engine.Controls;
using Engine.Objects;
using Engine.ThreeD;
using InstructionsPlatform.Agents;
using InstructionsPlatform.DeveloperTools;
using InstructionsPlatform.Loading;
using InstructionsPlatform.Navigation;
using InstructionsPlatform.PartsPanel;
using InstructionsPlatform.Services;
using InstructionsPlatform.StepChanges;
using InstructionsPlatform.StepView;
using InstructionsPlatform.Timeline;
using RenderingCore;

namespace Gallery.InstructionsPlatform;

/// <summary>The transitions from one step to the next, without the panels around the model.</summary>
public sealed class StepChangesPage : GalleryPage, IMediator
{
    private AgentFactory factory = null!;
    private IStepVisualizerControl view = null!;
    private Label says = null!;
    private TimelineContext? context;
    private IInstructionsTimeline timeline = null!;
    private TimelinePlayer player = null!;
    private TransitionSelector selector = null!;
    /// <summary>
    /// Number and path of the loaded set, joined, so that Show loads only when another one is
    /// wanted. Build clears it because the new view has no bricks yet.
    /// </summary>
    private string shown = "";

    public override string Title => "From one step to the next";
    public override double BestAfter => 4;

    public override IEnumerable<PageState> States =>
    [
        new("Next step", Next),
        new("Step before", Back),
        new("Into a piece", () => _ = Show<NormalSubBuildTransitionHandler>("81303")),
        new("Into a small piece", () => _ = Show<SmallSubBuildTransitionHandler>("81501")),
        new("Into the next piece", () => _ = Show<SiblingSubBuildTransitionHandler>("81501")),
        new("Mount a piece", () => _ = Show<MountingSubBuildTransitionHandler>("81303")),
        new("Into copies", () => _ = Show<MultiBuildTransitionHandler>("81501")),
        new("In the dark", () => _ = Show<GlowInTheDarkTransitionHandler>("81303", "Moon Tower")),
        new("Real size", () => _ = Show<AlignmentValidationTransition>("81302")),
    ];

    public override void Build(SceneObject root)
    {
        (context, shown) = (null, "");
        factory = new(new(new(), new(), new PlovoLocalizationService()), new());
        var options = new CreateStepVisualizerOptions(null, ScreenRefreshRate.Full);
        view = new ControlFactory(this, this).Create<IStepVisualizerControl, CreateStepVisualizerOptions>(options,
            new() { Insert = SortOrderArgument.InsertType.Bottom }, root.Rect);
        Pipeline.Current = view.GetStepCamera()!.Own(new ZekoRenderPipelineAsset().CreatePipeline());
        says = root.PutLabel("Says", "", 16);
        says.CatchesTouches = false;
        says.Rect.Pin(new(0, 1), new(24, -24), new(700, 60));
        _ = Show<MoveCameraSimpleTransitionHandler>("81303");
    }

    public void Notify(EventArgument argument)
    {
        if (argument is CreateControlEventArgument request) factory.Create(request);
    }

    /// <summary>Goes to the step before the next transition of type <typeparamref name="T"/> and plays it.</summary>
    private async Task Show<T>(string id, string path = SubBuildLoader.MODULAR_PATH_NAME) where T : ITransition
    {
        if (id + path != shown) await Load(id, path);
        var steps = timeline.Timeline;
        // Starts after the cursor and wraps around, so choosing a state again finds the next place
        // of its kind. With the cursor at 8 of 10 steps it tries 9, passes over 0, which has no
        // step before it, and goes on with 1. If nothing matches, the view stays as it is.
        for (var i = 1; i < steps.Count; i++)
        {
            var at = (timeline.Cursor + i) % steps.Count;
            if (at == 0 || selector.SelectTransition(steps[at - 1], steps[at], isContinuationTransition: false) is not T) continue;
            // The step before is shown at once, so that the transition starts from the right
            // picture. Next then moves on by one and plays it.
            player.OnStepRequest(at - 1);
            Start(selector.SelectInstantTransition(timeline.GetPreviousStep(), timeline.GetCurrentStep()!));
            Next();
            return;
        }
    }

    /// <summary>
    /// Builds things in the order in which they need each other: the timeline from the loaded
    /// context, the player from the timeline, and the selector from the tools and the timeline.
    /// </summary>
    private async Task Load(string id, string path)
    {
        context?.Cleanup();
        // Leaves 130 pixels free at the bottom.
        context = await SetTimeline.Load(id, new Vector4(0, 130, 0, 0), path);
        shown = id + path;
        view.Setup(context.TimelineData.SceneBricksList);
        var root = context.TimelineData.RootSubBuild;
        timeline = TimelineFactory.CreateInstructionTimeline(root, new(root.Id, null), context.TimelineData, context.StepCameraProcessor,
            new(SkipMedia: true));
        player = new(timeline);
        // This page has no panels, so their interfaces get substitutes. The one for the parts
        // panel calls the action it is given right away, since there is no panel here that could
        // report back later.
        var tools = new TransitionTools
        {
            TimelineContext = context,
            StepVisualizer = view,
            InputLocker = StandIn.For<IInputLocker>(),
            NextButtonLookHandler = StandIn.For<INextButtonLookHandler>(),
            StepNavigation = StandIn.For<IStepNavigationControl>(), ElementOverviewControl = StandIn.For<IElementOverviewControl>(),
            ElementOverviewTransitionHandler = StandIn.For<IElementOverviewTransitionHandler>(static (_, arguments) =>
            {
                (arguments[2] as Action)?.Invoke(); // the parts have been seen
                return null;
            }),
        };
        // When a transition asks to go on, the selection runs again for the same pair of steps,
        // this time marked as a continuation. The cursor isn't moved for it.
        selector = new(new InstructionsTransitionSelector(tools, timeline, () => player.Change(() => Select(isContinuation: true))),
            new NonBiTransitionSelector(tools));
    }

    private void Next()
    {
        // The cursor must move first, because Select reads the previous and the current step from
        // it.
        player.OnNextStep();
        Select(isContinuation: false);
    }

    /// <summary>
    /// Going back is never animated: it uses the instant transition for the step it arrives at.
    /// </summary>
    private void Back()
    {
        player.OnPreviousStep();
        Start(selector.SelectInstantTransition(timeline.GetPreviousStep(), timeline.GetCurrentStep()!));
    }

    private void Select(bool isContinuation) =>
        Start(selector.SelectTransition(timeline.GetPreviousStep(), timeline.GetCurrentStep()!, isContinuation));

    /// <summary>
    /// All transitions pass through here, so the label always names the latest one. The cursor
    /// counts from 0 and the label from 1, so cursor 4 reads as "5.".
    /// </summary>
    private void Start(ITransition way)
    {
        says.Text = $"{timeline.Cursor + 1}. {timeline.GetCurrentStep()?.Name}: {way.GetType().Name}";
        player.StartTransition(way);
    }
}
