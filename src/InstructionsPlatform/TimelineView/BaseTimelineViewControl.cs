/*
 * Builds the instruction view around one path and keeps its child controls in step with the
 * current theme. The agent constructs the control and calls Open, which finds the path, creates
 * the child controls, applies the theme and opens the first timeline. CreateTools then gathers
 * those controls and services into one object for the transitions of a timeline. OnDispose
 * detaches the view from the franchise manager, cleans up its helpers and withdraws its tracking
 * contexts.
 */
using System.Globalization;
using InstructionsPlatform.Agents;
using InstructionsPlatform.Sets;
using InstructionsPlatform.Settings;
using InstructionsPlatform.StepChanges;
using InstructionsPlatform.Steps;
using InstructionsPlatform.StepView;
using InstructionsPlatform.Themes;
using InstructionsPlatform.Timeline;
using InstructionsPlatform.Tracking;

namespace InstructionsPlatform.TimelineView;

/// <summary>
/// Open returns the control itself, so creation and opening form one expression and the agent
/// yields a control whose path is already set.
/// </summary>
internal sealed class TimelineViewAgent() : Agent<IBaseTimelineViewControl, TimelineOptions>(static (made, options) =>
    new BaseTimelineViewControl(made.Presentation<TimelineViewPresentation>(), made.Parent, options, new(made)).Open());

/// <summary>The services that the view itself uses.</summary>
public sealed class BaseTimelineViewAbstraction(AgentParts made) : Abstraction
{
    public IPlatformAppSettingsController PlatformAppSettingsController { get; } = made.Service<IPlatformAppSettingsController>();
    /// <summary>
    /// Falls back to a service that ignores events when none is registered, so tracking code needs
    /// no null check.
    /// </summary>
    public ITrackingService TrackingService { get; } = made.Tracking;
    public DebugSettingsController DebugSettings { get; } = made.DebugSettings;
}

/// <summary>
/// Creates the controls of the view and turns the builder's input into changes of step. Products override the virtual members.
/// </summary>
public partial class BaseTimelineViewControl(TimelineViewPresentation presentation, IMediator parent, TimelineOptions options,
    BaseTimelineViewAbstraction abstraction)
    : Control<TimelineViewPresentation, BaseTimelineViewAbstraction>(presentation, abstraction, parent), IBaseTimelineViewControl
{
    /// <summary>
    /// Set by Open before it opens the timeline; the tracking code reads its name without a null
    /// check.
    /// </summary>
    private SubBuildInfo path = null!;

    protected internal TimelineData Data => options.TimelineContext.TimelineData;

    /// <summary>Opens the timeline. The first step is shown when this returns.</summary>
    public BaseTimelineViewControl Open()
    {
        var flags = options.TimelineSelectionFlags;
        // An id takes precedence over a name: with SubBuildId "b7" and TimelineName "Main" only
        // "b7" is looked up. An unknown path throws here, before any child control is created or
        // any event is subscribed to.
        path = (string.IsNullOrEmpty(flags.SubBuildId)
            ? Data.GetSubBuildByNameFromRootBF(flags.TimelineName, 0)
            : Data.GetSubBuildByIdFromRoot(flags.SubBuildId, 0))
            ?? throw new ArgumentException($"There is no path {flags.TimelineName}{flags.SubBuildId}.");
        // Has to precede the next steps: ApplyCustomizations uses the top panel without a null
        // check, and CanShow decides by which players and visualizers exist.
        CreateAgents();
        options.FranchiseManager.FranchiseChanged += ApplyCustomizations;
        // The event reports only later changes, so the theme that is already current is applied by
        // hand.
        ApplyCustomizations(options.FranchiseManager.CurrentFranchiseData);
        Presentation.BackKeyPressed += OnBackKeyPressed;
        // CanShow is handed over as a callback, so it examines the player fields at the time it is
        // asked about a step.
        OpenTimeline(TimelineFactory.CreateInstructionTimeline(path, flags, Data, options.TimelineContext.StepCameraProcessor,
            new(SkipMedia: options.SkipMedia, CanShow: CanShow)));
        return this;
    }

    /// <summary>Returns false for story items that cannot be shown, such as bags that the set does not have.</summary>
    private bool CanShow(NonBiStep step) => (step, (step as MediaStep)?.StoryItem) switch
    {
        (MultiBuildOverviewStep, _) => multiBuildPreview is not null,
        (_, VideoMediaData) => videoPlayer is not null,
        (_, ImageMediaData) => imagePlayer is not null,
        (_, BagOpeningData bag) => bagVisualizer is not null && int.TryParse(bag.BagNumber, CultureInfo.InvariantCulture, out var number)
            && Data.BagBricksInfoMap.ContainsKey(number),
        _ => true,
    };

    /// <summary>The numbers of the bags that have been opened. Each opened bag is added to the list.</summary>
    protected virtual List<int> OpenedBags { get; } = [];

    protected override void OnDispose()
    {
        showReachedStep = null;
        StepVisualizer.HideBricks(0);
        // The franchise manager comes from the options and is not owned by the view. If the
        // handler stayed attached, a later theme change would still call into the disposed
        // control.
        options.FranchiseManager.FranchiseChanged -= ApplyCustomizations;
        // The null checks let disposal run through when one of these helpers does not exist.
        player?.Cleanup();
        imageService?.Cleanup();
        selector?.Cleanup();
        ForgetWhatIsShown();
    }

    /// <summary>
    /// Runs once from Open and again on each change of theme. The step visualizer and the top panel
    /// are required; the other controls may be absent and are then skipped.
    /// </summary>
    private void ApplyCustomizations(FranchiseData theme)
    {
        StepVisualizer.SetCustomization(new FranchiseStepVisualizerCustomization(theme));
        topPanel.SetCustomization(theme);
        conflictingElements?.SetCustomization(theme);
        customization?.SetCustomization(theme);
        advancedCallouts?.SetCustomization(theme);
    }

    /// <summary>
    /// Copies the references as they are at the time of the call, so a control created afterwards
    /// would be missing from the result. The bag service is bound to the given timeline, which ties
    /// the tools to it. OpenedBags, unless overridden, supplies the same list each time, so bags
    /// recorded there carry over to the tools of the next timeline.
    /// </summary>
    private TransitionTools CreateTools(IInstructionsTimeline timeline) => new()
    {
        TimelineContext = options.TimelineContext,
        FranchiseManager = options.FranchiseManager,
        AppSettings = options.AppSettings,
        AbTestingFlags = options.AbTestingFlags,
        StepNavigation = StepNavigation,
        StepVisualizer = StepVisualizer,
        ElementOverviewControl = ElementOverview,
        TopPanelControl = topPanel,
        AttentionPanel = attentionPanel,
        HideableControls = ShowHideControls, InputLocker = inputLocker, ImageService = imageService,
        ElementOverviewTransitionHandler = new ElementOverviewTransitionHandler(ElementOverview, alignmentElements, StepNavigation),
        NextButtonLookHandler = new NextButtonLookHandler(StepNavigation, options.Choices),
        BagService = new BagService(Data, timeline, OpenedBags), BagVisualizer = bagVisualizer,
        BasicCustomizationControl = customization,
        MultiBuildPreviewControl = multiBuildPreview,
        RightVsWrongControl = rightVsWrong,
        ClickIconControl = clickIcon,
        AdvancedCalloutsControl = advancedCallouts,
        ConflictingElementsControl = conflictingElements,
        VideoPlayer = videoPlayer,
        ImagePlayer = imagePlayer,
        AugmentationsControl = augmentations,
        Dissolve = Presentation.Dissolve,
    };
}
