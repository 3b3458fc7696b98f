using InstructionsPlatform.Agents;

namespace InstructionsPlatform.Testing;

/// <summary>Ends the whole visit.</summary>
public sealed class ExitZorvManagerDebugRequest : DebugRequest;

/// <summary>Whether bags are opened; it counts from the next load on.</summary>
public sealed class DebugRequestToggleBags : DebugRequest
{
    public bool Enable { get; init; }
}

public sealed class DebugRequestExitExperience : DebugRequest;

public sealed class DebugRequestClosePopup : DebugRequest;

public sealed class DebugRequestPrimaryPopupAction : DebugRequest;

public sealed class DebugRequestSecondaryPopupAction : DebugRequest;

public sealed class DebugRequestHasActivePopup : DebugRequest;

public sealed class DebugRequestActivePopupDescription : DebugRequest;

/// <summary>Lets the step's picture never rest.</summary>
public sealed class DebugRequestSetDisableOdr : DebugRequest
{
    public bool DisableOdr { get; init; }
}

public sealed class DebugRequestToggleSkipConfetti : DebugRequest
{
    public bool SkipConfetti { get; init; }
}

/// <summary>Every step stands at once.</summary>
public sealed class DebugRequestToggleSkipTransitions : DebugRequest
{
    public bool SkipTransitions { get; init; }
}
