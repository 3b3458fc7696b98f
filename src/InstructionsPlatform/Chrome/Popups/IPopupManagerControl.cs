using DesignSystem.Tokens;
using InstructionsPlatform.Agents;

namespace InstructionsPlatform.Chrome.Popups;

/// <summary>Shows one pop-up at a time; the others wait by their priority.</summary>
public interface IPopupManagerControl : IControl
{
    event Action? OnPopupShown;

    /// <summary>The last one has gone.</summary>
    event Action? OnPopupClosed;

    void ShowPopup(PopupArguments arguments);

    /// <summary>Several lines: the first is the title, if it is short.</summary>
    void ShowDebugPopup(string message);
    bool HasActivePopup();
    string GetActivePopupDescription();

    /// <summary>As the close button does, but unasked.</summary>
    void ClosePopup();
    void PrimaryAction();
    void SecondaryAction();
}

public sealed record CreatePopupManagerOptions
{
    public Types.ColorStyle DefaultBackgroundColorStyle { get; init; } = Types.ColorStyle.Secondary;
}

internal sealed class PopupManagerAgent() : Agent<IPopupManagerControl, CreatePopupManagerOptions>(static (made, options) =>
    new PopupManagerControl(made.Presentation<PopupManagerPresentation>(), new(), made.Parent, made.Service<Services.IAudioManager>(), options));
