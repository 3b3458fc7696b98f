using InstructionsPlatform.Timeline;

namespace InstructionsPlatform.StepChanges;

/// <summary>Asks the selector that knows the kind of step, after the other one has cleared the stage.</summary>
public sealed class TransitionSelector(ITransitionSelector instructionsTransitionSelector, ITransitionSelector mediaStepTransitionSelector) : ITransitionSelector
{
    public ITransition SelectTransition(TimelineStep? from, TimelineStep toStep, bool isContinuationTransition) =>
        SelectorFor(from, toStep).SelectTransition(from, toStep, isContinuationTransition);

    public ITransition SelectInstantTransition(TimelineStep? from, TimelineStep to) => SelectorFor(from, to).SelectInstantTransition(from, to);

    /// <summary>Only the model has several views.</summary>
    public ITransition SelectChangeViewTransition(ViewInfo selectedViewInfo) => instructionsTransitionSelector.SelectChangeViewTransition(selectedViewInfo);

    public void Cleanup()
    {
        instructionsTransitionSelector.Cleanup();
        mediaStepTransitionSelector.Cleanup();
    }

    private ITransitionSelector SelectorFor(TimelineStep? from, TimelineStep to)
    {
        var (own, other) = to is NonBiStep ? (mediaStepTransitionSelector, instructionsTransitionSelector) : (instructionsTransitionSelector, mediaStepTransitionSelector);
        if (from is NonBiStep != to is NonBiStep) other.Cleanup();
        return own;
    }
}
