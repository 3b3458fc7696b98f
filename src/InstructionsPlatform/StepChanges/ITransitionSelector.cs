using InstructionsPlatform.Timeline;

namespace InstructionsPlatform.StepChanges;

/// <summary>Knows how one step becomes another.</summary>
public interface ITransitionSelector
{
    /// <param name="isContinuationTransition">Something that came before the step itself has just been shown.</param>
    ITransition SelectTransition(TimelineStep? from, TimelineStep toStep, bool isContinuationTransition);

    /// <summary>The same change without any movement.</summary>
    ITransition SelectInstantTransition(TimelineStep? from, TimelineStep to);

    /// <summary>Shows the current step in another view.</summary>
    ITransition SelectChangeViewTransition(ViewInfo selectedViewInfo);
    void Cleanup();
}
