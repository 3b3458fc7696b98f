using InstructionsPlatform.Experience.Testing;
using InstructionsPlatform.StepChanges;
using InstructionsPlatform.Timeline;
using InstructionsPlatform.TimelineView;

namespace Journeys.Walks.Building;

/// <summary>What the open instructions show, read from their own parts.</summary>
internal sealed record Shown(BaseTimelineViewControl View, string Set, string Path)
{
    public static Shown? Now => TestingInterface.Instance is { } driver
        && driver.GetControlActiveInstance(typeof(BaseTimelineViewControl)) is BaseTimelineViewControl { Timeline: not null } view
        && driver.GetCurrentSkuName() is { Length: > 0 } set
            ? new(view, set, driver.GetCurrentPathName())
            : null;

    public string Key => $"{Set} {Path}";
    public IInstructionsTimeline Timeline => View.Timeline!;
    public ITransition? Transition => View.Transition;
    public bool IsDelayed => View.IsStepDelayed;
    public bool HasArrived => Transition is { IsCompleted: true } and not BagOpeningTransitionHandler;
    public bool IsAtRest => !IsDelayed && !View.IsStepCovered && HasArrived;
}
