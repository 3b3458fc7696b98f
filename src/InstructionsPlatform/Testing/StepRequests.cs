using InstructionsPlatform.Agents;

namespace InstructionsPlatform.Testing;

public sealed class DebugRequestClickNextStepButton : DebugRequest;

/// <summary>By its name, or by its number.</summary>
public sealed class DebugRequestGoToStep : DebugRequest
{
    public required string StepName { get; init; }
}

/// <summary>None while something of the story is shown.</summary>
public sealed class DebugRequestCurrentStepInfo : DebugRequest;

public sealed class DebugRequestCurrentTransition : DebugRequest;

/// <summary>Its name.</summary>
public sealed class DebugRequestCurrentPath : DebugRequest;

/// <summary>As the button that closes the view.</summary>
public sealed class ExitTimelineDebugRequest : DebugRequest;
