using InstructionsPlatform.Agents;

namespace InstructionsPlatform.Experience.Testing;

/// <summary>Closes the instructions.</summary>
public sealed class ExitZorvManagerDebugRequest : DebugRequest;

/// <summary>Sets whether bags are opened. It applies from the next load on.</summary>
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

/// <summary>Sets whether the step's picture is drawn in every frame.</summary>
public sealed class DebugRequestSetDisableOdr : DebugRequest
{
    public bool DisableOdr { get; init; }
}

public sealed class DebugRequestToggleSkipConfetti : DebugRequest
{
    public bool SkipConfetti { get; init; }
}

/// <summary>Sets whether steps are shown without transitions.</summary>
public sealed class DebugRequestToggleSkipTransitions : DebugRequest
{
    public bool SkipTransitions { get; init; }
}
