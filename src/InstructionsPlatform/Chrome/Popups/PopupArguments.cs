using InstructionsPlatform.Agents;

namespace InstructionsPlatform.Chrome.Popups;

/// <summary>What is asked of one pop-up.</summary>
public sealed class PopupArguments
{
    public enum ButtonType { Primary, Secondary, Close }

    /// <summary>Of its data. While one of a name is waiting, others of that name are dropped.</summary>
    public required string PopupName { get; init; }

    /// <summary>Says that there is no way on: after each press it is there again.</summary>
    public bool ExitApp { get; init; }

    /// <summary>In place of the data's own words, where the data leave them open.</summary>
    public PopupTexts? CustomPopupData { get; init; }

    // Called by the press, before anything closes.
    public Action? OnPrimaryButtonClicked { get; init; }
    public Action? OnSecondaryButtonClicked { get; init; }
    public Action? OnCloseButtonClicked { get; init; }

    public bool CloseOnPrimaryButtonClicked { get; init; } = true;
    public bool CloseOnSecondaryButtonClicked { get; init; } = true;
    public bool CloseOnCloseButtonClicked { get; init; } = true;

    /// <summary>Called once the answer is final, also when the pop-up could not be shown.</summary>
    public Action<ButtonType>? OnCloseWithButtonType { get; init; }

    /// <summary>Right after <see cref="OnCloseWithButtonType"/>.</summary>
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
