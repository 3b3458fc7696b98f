using InstructionsPlatform.Timeline;

namespace InstructionsPlatform.StepChanges;

/// <summary>Moves along a timeline, and runs one transition at a time.</summary>
public interface ITimelinePlayer
{
    /// <summary>The builder goes on: the old step stands finished, the next one is not there yet.</summary>
    event Action<TimelineStep>? BeforeStepChange;

    /// <summary>Another step is current; its transition begins when this returns.</summary>
    event Action<TimelineStep>? StepChanged;

    ITransition? CurrentTransition { get; }

    /// <summary>The current transition is being cut short or put away: nothing that it says now means that the builder goes on.</summary>
    bool IsEnding { get; }

    /// <summary>
    /// Moves, chooses and starts in one go. What is asked for in the middle of another change comes after it, so that the step
    /// that is seen is always the one where the timeline stands.
    /// </summary>
    void Change(Action change);

    void OnStepRequest(int stepIndex);
    void OnNextStep();
    void OnPreviousStep();

    /// <summary>Finishes the running transition first.</summary>
    void StartTransition(ITransition transition);
    void Cleanup();
}
