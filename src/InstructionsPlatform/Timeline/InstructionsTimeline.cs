/*
 * Keeps a cursor over a list of steps; every move goes through SetCursor, which records the old
 * position and limits the new one.
 */
using InstructionsPlatform.Steps;

namespace InstructionsPlatform.Timeline;

/// <param name="timeline">The numbered steps. The timeline takes over the ownership of the list.</param>
public sealed class InstructionsTimeline(List<TimelineStep> timeline, bool isShallow) : IInstructionsTimeline
{
    public bool IsShallow => isShallow;
    public int Cursor { get; private set; }
    public int PreviousCursor { get; private set; }
    public int StepCount => timeline.Count;
    public bool IsFinished => Cursor >= StepCount - 1;
    public IReadOnlyList<TimelineStep> Timeline => timeline;

    public void Next() => SetCursor(Cursor + 1);
    public void Previous() => SetCursor(Cursor - 1);

    public void SetCursor(int cursor)
    {
        PreviousCursor = Cursor;
        // The upper limit is applied last, so an empty list gives -1 and GetCurrentStep returns
        // null. Calling Next on the last step leaves both cursors equal.
        Cursor = Math.Min(Math.Max(cursor, 0), StepCount - 1);
    }

    public TimelineStep? GetCurrentStep() => timeline.ElementAtOrDefault(Cursor);
    public TimelineStep? GetPreviousStep() => timeline.ElementAtOrDefault(PreviousCursor);
    public void Dispose() => timeline.Clear();
}
