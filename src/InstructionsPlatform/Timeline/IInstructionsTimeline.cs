namespace InstructionsPlatform.Timeline;

/// <summary>The steps in the order in which a builder meets them, and where he is.</summary>
public interface IInstructionsTimeline : IDisposable
{
    /// <summary>Without the steps of the sub-builds.</summary>
    bool IsShallow { get; }
    int Cursor { get; }
    int PreviousCursor { get; }
    int StepCount { get; }
    bool IsFinished { get; }
    IReadOnlyList<TimelineStep> Timeline { get; }

    void Next();
    void Previous();

    /// <summary>Stays within the list.</summary>
    void SetCursor(int cursor);
    TimelineStep? GetCurrentStep();
    TimelineStep? GetPreviousStep();
}
