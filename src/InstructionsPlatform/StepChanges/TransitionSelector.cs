using InstructionsPlatform.Steps;

namespace InstructionsPlatform.StepChanges;

/// <summary>Selects transitions with the selector for the kind of step, after the other selector has cleared the view.</summary>
public sealed class TransitionSelector(ITransitionSelector instructionsTransitionSelector, ITransitionSelector mediaStepTransitionSelector)
    : ITransitionSelector
{
    public ITransition SelectTransition(TimelineStep? from, TimelineStep toStep, bool isContinuationTransition) =>
        SelectorFor(from, toStep).SelectTransition(from, toStep, isContinuationTransition);

    public ITransition SelectInstantTransition(TimelineStep? from, TimelineStep to) =>
        SelectorFor(from, to).SelectInstantTransition(from, to);

    /// <summary>Only steps of the model have several views.</summary>
    public ITransition SelectChangeViewTransition(ViewInfo selectedViewInfo) =>
        instructionsTransitionSelector.SelectChangeViewTransition(selectedViewInfo);

    public void Cleanup()
    {
        instructionsTransitionSelector.Cleanup();
        mediaStepTransitionSelector.Cleanup();
    }

    private ITransitionSelector SelectorFor(TimelineStep? from, TimelineStep to)
    {
        var (own, other) = to is NonBiStep
            ? (mediaStepTransitionSelector, instructionsTransitionSelector)
            : (instructionsTransitionSelector, mediaStepTransitionSelector);
        if (from is NonBiStep != to is NonBiStep) other.Cleanup();
        return own;
    }
}
