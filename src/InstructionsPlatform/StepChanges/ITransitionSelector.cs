using InstructionsPlatform.Steps;

namespace InstructionsPlatform.StepChanges;

/// <summary>Selects the transition between two steps.</summary>
public interface ITransitionSelector
{
    /// <param name="isContinuationTransition">Whether an interlude before the step, such as opening a bag, has just been shown.</param>
    ITransition SelectTransition(TimelineStep? from, TimelineStep toStep, bool isContinuationTransition);

    /// <summary>Selects a transition without animation.</summary>
    ITransition SelectInstantTransition(TimelineStep? from, TimelineStep to);

    /// <summary>Selects the transition that shows the current step in another view.</summary>
    ITransition SelectChangeViewTransition(ViewInfo selectedViewInfo);
    void Cleanup();
}
