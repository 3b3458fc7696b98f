using InstructionsPlatform.Agents;
using InstructionsPlatform.Steps;

namespace InstructionsPlatform.TimelineView;

/// <summary>Another step has become the current one and will be shown.</summary>
public sealed class StepChangedEventArgument(TimelineStep step) : EventArgument
{
    public TimelineStep StepInfo => step;
}

public sealed class GoToStepEventArgument : EventArgument
{
    /// <summary>The name or the number of the step.</summary>
    public required string StepName { get; init; }
}
