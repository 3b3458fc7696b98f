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

/// <summary>The parts of the view that changes of step work with.</summary>
public sealed class DebugRequestTransitionTools : DebugRequest;

/// <summary>Its name.</summary>
public sealed class DebugRequestCurrentPath : DebugRequest;

public sealed class DebugRequestCurrentSkuInfo : DebugRequest;

public sealed class DebugRequestCurrentSubModel : DebugRequest;

/// <summary>As the button that closes the view.</summary>
public sealed class ExitTimelineDebugRequest : DebugRequest;

/// <summary>Whether the step's picture is drawn live at the moment.</summary>
public sealed class DebugRequestIsOdrActive : DebugRequest;

/// <summary>Whether the parts panel shows how one bag follows another.</summary>
public sealed class DebugRequestToggleEopBagAnimation : DebugRequest
{
    public bool Enable { get; init; }
}
