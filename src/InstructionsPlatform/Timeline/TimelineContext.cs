namespace InstructionsPlatform.Timeline;

/// <summary>The built timeline of one path.</summary>
public sealed class TimelineContext(TimelineData timelineData)
{
    public TimelineData TimelineData => timelineData;

    public void Cleanup() => timelineData.Cleanup();
}
