using InstructionsPlatform.Agents;

namespace InstructionsPlatform.Chrome.Popups;

/// <summary>A request for one pop-up.</summary>
public sealed class PopupArguments
{
    public enum ButtonType { Primary, Secondary, Close }

    /// <summary>The name of the pop-up's data. While a pop-up waits, further requests with its name are dropped.</summary>
    public required string PopupName { get; init; }

    /// <summary>Whether the user cannot go on: the pop-up opens again after each press.</summary>
    public bool ExitApp { get; init; }

    /// <summary>Replaces texts that the pop-up's data leave open.</summary>
    public PopupTexts? CustomPopupData { get; init; }

    // Called when a button is pressed, before the pop-up closes.
    public Action? OnPrimaryButtonClicked { get; init; }
    public Action? OnSecondaryButtonClicked { get; init; }
    public Action? OnCloseButtonClicked { get; init; }

    public bool CloseOnPrimaryButtonClicked { get; init; } = true;
    public bool CloseOnSecondaryButtonClicked { get; init; } = true;
    public bool CloseOnCloseButtonClicked { get; init; } = true;

    /// <summary>Called with the final answer, also if the pop-up could not be shown.</summary>
    public Action<ButtonType>? OnCloseWithButtonType { get; init; }

    /// <summary>Called right after <see cref="OnCloseWithButtonType"/>.</summary>
    public Action? OnClose { get; init; }
}

public sealed record PopupTexts
{
    public string Title { get; init; } = "";
    public string Description { get; init; } = "";
    public string PrimaryText { get; init; } = "";
    public string SecondaryText { get; init; } = "";
}

/// <summary>Asks the experience to show a pop-up.</summary>
public sealed class PopupEventArgument(PopupArguments popupArguments) : EventArgument
{
    public PopupArguments PopupArguments => popupArguments;
}

public sealed class DebugPopupEventArgument(string message) : EventArgument
{
    public string Message => message;
}
