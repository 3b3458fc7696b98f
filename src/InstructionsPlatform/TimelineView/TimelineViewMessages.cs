using InstructionsPlatform.Agents;
using InstructionsPlatform.Timeline;

namespace InstructionsPlatform.TimelineView;

/// <summary>Another step is current, and about to be shown.</summary>
public sealed class StepChangedEventArgument(TimelineStep step) : EventArgument
{
    public TimelineStep StepInfo => step;
}

public sealed class GoToStepEventArgument : EventArgument
{
    /// <summary>Or its number.</summary>
    public required string StepName { get; init; }
}
