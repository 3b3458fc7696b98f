using InstructionsPlatform.Agents;
using InstructionsPlatform.Arrows;
using InstructionsPlatform.Callouts;
using InstructionsPlatform.Chrome;
using InstructionsPlatform.Chrome.Attention;
using InstructionsPlatform.Chrome.TopPanel;
using InstructionsPlatform.Experience;
using InstructionsPlatform.Explosions;
using InstructionsPlatform.Media;
using InstructionsPlatform.Moments.Bags;
using InstructionsPlatform.Moments.Copies;
using InstructionsPlatform.Moments;
using InstructionsPlatform.Navigation;
using InstructionsPlatform.PartsPanel;
using InstructionsPlatform.Snapshots;
using InstructionsPlatform.StepView;
using InstructionsPlatform.Timeline;

namespace InstructionsPlatform.StepChanges;

/// <summary>What all transitions of one view act on. What may be missing is skipped.</summary>
public sealed record TransitionTools
{
    public required TimelineContext TimelineContext { get; init; }
    public required IStepNavigationControl StepNavigation { get; init; }
    public required IStepVisualizerControl StepVisualizer { get; init; }
    public required IElementOverviewControl ElementOverviewControl { get; init; }
    public required IInputLocker InputLocker { get; init; }
    public required IElementOverviewTransitionHandler ElementOverviewTransitionHandler { get; init; }
    public required INextButtonLookHandler NextButtonLookHandler { get; init; }

    /// <summary>Slide out while the step changes, and back in.</summary>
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

    /// <summary>Without one, no bags are opened.</summary>
    public IBagService? BagService { get; init; }
    public IImageService? ImageService { get; init; }
    public ZorvAppSettings? AppSettings { get; init; }
    public TimelineAbTestingFlags? AbTestingFlags { get; init; }

    public IExplosionsManager ExplosionsManager => TimelineContext.ExplosionsManager;
    public FunctionArrowsManager FunctionArrowsManager => TimelineContext.FunctionArrowsManager;
    public AlignmentLinesManager AlignmentLinesManager => TimelineContext.AlignmentLinesManager;
    public TimelineData TimelineData => TimelineContext.TimelineData;
}

/// <summary>One change of step.</summary>
/// <param name="FromStep">None at the first one.</param>
/// <param name="ViewInfo">How the new step is shown.</param>
public sealed record InstructionsTransitionContext(
    TransitionTools Tools, TimelineStep? FromStep, BiStep ToBiStep, ViewInfo ViewInfo, InstructionsTransitionSettings Settings);

public sealed class InstructionsTransitionSettings
{
    /// <summary>No touches until the final state stands.</summary>
    public bool ShouldLockInput { get; set; } = true;

    /// <summary>The model is turned between the two steps.</summary>
    public bool IsRotated { get; init; }
    public bool ShowShadows { get; init; }
    public bool ShowOutline { get; init; } = true;
}
