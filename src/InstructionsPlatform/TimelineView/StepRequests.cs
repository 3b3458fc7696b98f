using InstructionsPlatform.Agents;

namespace InstructionsPlatform.TimelineView;

public sealed class DebugRequestClickNextStepButton : DebugRequest;

/// <summary>Goes to a step, given by its name or its number.</summary>
public sealed class DebugRequestGoToStep : DebugRequest
{
    public required string StepName { get; init; }
}

/// <summary>Asks for the current step. There is no answer while an item of the story is shown.</summary>
public sealed class DebugRequestCurrentStepInfo : DebugRequest;

public sealed class DebugRequestCurrentTransition : DebugRequest;

/// <summary>Asks for the controls and services that transitions use.</summary>
public sealed class DebugRequestTransitionTools : DebugRequest;

/// <summary>Asks for the name of the current path.</summary>
public sealed class DebugRequestCurrentPath : DebugRequest;

public sealed class DebugRequestCurrentSkuInfo : DebugRequest;

public sealed class DebugRequestCurrentSubModel : DebugRequest;

/// <summary>Closes the view, as its close button does.</summary>
public sealed class ExitTimelineDebugRequest : DebugRequest;

/// <summary>Sets whether the parts panel animates the change from one bag to the next.</summary>
public sealed class DebugRequestToggleEopBagAnimation : DebugRequest
{
    public bool Enable { get; init; }
}
