using InstructionsPlatform.Agents;
using InstructionsPlatform.Arrows;
using InstructionsPlatform.Bricks;
using InstructionsPlatform.Callouts;
using InstructionsPlatform.Chrome.Attention;
using InstructionsPlatform.Chrome.TopPanel;
using InstructionsPlatform.Loading;
using InstructionsPlatform.Media;
using InstructionsPlatform.Moments;
using InstructionsPlatform.Moments.Bags;
using InstructionsPlatform.Moments.Copies;
using InstructionsPlatform.Navigation;
using InstructionsPlatform.PartsPanel;
using InstructionsPlatform.Snapshots;
using InstructionsPlatform.Steps;
using InstructionsPlatform.StepView;
using InstructionsPlatform.Themes;
using InstructionsPlatform.Timeline;

namespace InstructionsPlatform.StepChanges;

/// <summary>The controls and services that the transitions of a view use. Optional ones may be null and are skipped then.</summary>
public sealed record TransitionTools
{
    public required TimelineContext TimelineContext { get; init; }
    public required IStepNavigationControl StepNavigation { get; init; }
    public required IStepVisualizerControl StepVisualizer { get; init; }
    public required IElementOverviewControl ElementOverviewControl { get; init; }
    public required IInputLocker InputLocker { get; init; }
    public required IElementOverviewTransitionHandler ElementOverviewTransitionHandler { get; init; }
    public required INextButtonLookHandler NextButtonLookHandler { get; init; }

    /// <summary>Controls that slide out during the change of step and come back afterwards.</summary>
    public IReadOnlyList<IShowHideControl> HideableControls { get; init; } = [];
    public IBagVisualizerControl? BagVisualizer { get; init; }
    public IAttentionPanelControl? AttentionPanel { get; init; }
    public IBasicCustomizationControl? BasicCustomizationControl { get; init; }
    public IMultiBuildPreviewControl? MultiBuildPreviewControl { get; init; }
    public IRightVsWrongControl? RightVsWrongControl { get; init; }
    public IClickIconControl? ClickIconControl { get; init; }
    public IAdvancedCalloutsControl? AdvancedCalloutsControl { get; init; }
    public IConflictingElementsControl? ConflictingElementsControl { get; init; }
    public IVideoPlayerControl? VideoPlayer { get; init; }
    public IImagePlayerControl? ImagePlayer { get; init; }
    public IAugmentationsControl? AugmentationsControl { get; init; }
    public ITopPanelControl? TopPanelControl { get; init; }
    public FranchiseManager? FranchiseManager { get; init; }

    /// <summary>Lets the present picture fade out over the one that takes its place in this frame.</summary>
    public Action Dissolve { get; init; } = static () => { };

    /// <summary>If it is null, no bags are opened.</summary>
    public IBagService? BagService { get; init; }
    public IImageService? ImageService { get; init; }
    public ZorvAppSettings? AppSettings { get; init; }
    public TimelineAbTestingFlags? AbTestingFlags { get; init; }

    public IExplosionsManager ExplosionsManager => TimelineContext.ExplosionsManager;
    public FunctionArrowsManager FunctionArrowsManager => TimelineContext.FunctionArrowsManager;
    public AlignmentLinesManager AlignmentLinesManager => TimelineContext.AlignmentLinesManager;
    public TimelineData TimelineData => TimelineContext.TimelineData;
}

/// <summary>The data for one change of step.</summary>
/// <param name="FromStep">Null for the first step.</param>
/// <param name="ViewInfo">The view in which the new step is shown.</param>
public sealed record InstructionsTransitionContext(
    TransitionTools Tools, TimelineStep? FromStep, BiStep ToBiStep, ViewInfo ViewInfo, InstructionsTransitionSettings Settings);

public sealed class InstructionsTransitionSettings
{
    /// <summary>Whether input is disabled until the final state has been reached.</summary>
    public bool ShouldLockInput { get; set; } = true;

    /// <summary>Whether the model is rotated between the two steps.</summary>
    public bool IsRotated { get; init; }
    public bool ShowShadows { get; init; }
    public bool ShowOutline { get; init; } = true;
}
