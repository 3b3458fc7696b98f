using InstructionsPlatform.Steps;

namespace InstructionsPlatform.StepChanges;

/// <summary>Moves along a timeline and runs one transition at a time.</summary>
public interface ITimelinePlayer
{
    /// <summary>Raised when the builder goes on, before the new step becomes the current one. The old step is complete.</summary>
    event Action<TimelineStep>? BeforeStepChange;

    /// <summary>Raised when another step has become the current one. Its transition starts afterwards.</summary>
    event Action<TimelineStep>? StepChanged;

    ITransition? CurrentTransition { get; }

    /// <summary>
    /// Whether the current transition is being completed early or cleaned up. Its events do not mean that the builder goes on
    /// then.
    /// </summary>
    bool IsEnding { get; }

    /// <summary>
    /// Moves to a step, selects the transition and starts it as one operation. Changes that are requested during another one run
    /// after it, so that the visible step always matches the timeline.
    /// </summary>
    void Change(Action change);

    void OnStepRequest(int stepIndex);
    void OnNextStep();
    void OnPreviousStep();

    /// <summary>Completes the running transition first.</summary>
    void StartTransition(ITransition transition);
    void Cleanup();
}
