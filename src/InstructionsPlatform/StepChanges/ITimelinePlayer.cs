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

    void OnStepRequest(int stepIndex);
    void OnNextStep();
    void OnPreviousStep();

    /// <summary>Finishes the running transition first.</summary>
    void StartTransition(ITransition transition);
    void Cleanup();
}
