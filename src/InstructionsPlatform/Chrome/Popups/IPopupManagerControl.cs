using DesignSystem.Tokens;
using InstructionsPlatform.Agents;

namespace InstructionsPlatform.Chrome.Popups;

/// <summary>Shows one pop-up at a time; the others wait by their priority.</summary>
public interface IPopupManagerControl : IControl
{
    event Action? OnPopupShown;

    /// <summary>Raised when the last pop-up has been closed.</summary>
    event Action? OnPopupClosed;

    void ShowPopup(PopupArguments arguments);

    /// <summary>Shows a message for developers. If it has several lines, a short first line becomes the title.</summary>
    void ShowDebugPopup(string message);
    bool HasActivePopup();
    string GetActivePopupDescription();

    /// <summary>Closes the pop-up as its close button does, but without the button's action.</summary>
    void ClosePopup();
    void PrimaryAction();
    void SecondaryAction();
}

public sealed record CreatePopupManagerOptions
{
    public Types.ColorStyle DefaultBackgroundColorStyle { get; init; } = Types.ColorStyle.Secondary;
}

internal sealed class PopupManagerAgent() : Agent<IPopupManagerControl, CreatePopupManagerOptions>(static (made, options) =>
    new PopupManagerControl(made.Presentation<PopupManagerPresentation>(), new(), made.Parent,
        made.Service<Services.IAudioManager>(), options));
