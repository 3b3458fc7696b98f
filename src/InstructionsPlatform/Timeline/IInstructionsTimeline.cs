using InstructionsPlatform.Steps;

namespace InstructionsPlatform.Timeline;

/// <summary>The steps in the order in which they are shown, and the current position.</summary>
public interface IInstructionsTimeline : IDisposable
{
    /// <summary>Whether the steps of sub-builds are left out.</summary>
    bool IsShallow { get; }
    int Cursor { get; }
    int PreviousCursor { get; }
    int StepCount { get; }
    bool IsFinished { get; }
    IReadOnlyList<TimelineStep> Timeline { get; }

    void Next();
    void Previous();

    /// <summary>Sets the position and limits it to the range of the list.</summary>
    void SetCursor(int cursor);
    TimelineStep? GetCurrentStep();
    TimelineStep? GetPreviousStep();
}
