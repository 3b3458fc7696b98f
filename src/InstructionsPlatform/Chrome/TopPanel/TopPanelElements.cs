using DesignSystem.Buttons;
using DesignSystem.Tokens;
using Engine.Objects;
using InstructionsPlatform.Themes;

namespace InstructionsPlatform.Chrome.TopPanel;

/// <summary>Describes an element of the top row.</summary>
public abstract class TopPanelElementData
{
    public string Id { get; init; } = Guid.NewGuid().ToString();

    /// <summary>Whether the element belongs to the left group; otherwise it belongs to the right one.</summary>
    public bool AlignLeft { get; init; }

    /// <summary>Whether the element is visible at once; otherwise <see cref="ITopPanelControl.EnableButton"/> shows it.</summary>
    public bool Visible { get; init; } = true;

    /// <summary>Whether the element is added at the end of its group; otherwise it is added at the beginning.</summary>
    public bool SortLast { get; init; } = true;

    /// <summary>The theme of the button's background.</summary>
    public FranchiseData? Customization { get; init; }
}

public sealed class TopPanelButtonData : TopPanelElementData
{
    public ButtonOptions Options { get; init; } = ButtonVariants.CloseButton;
    public Action? OnClick { get; init; }
}

/// <summary>A button whose icon shows whether a feature is on.</summary>
public sealed class TopPanelToggleData : TopPanelElementData
{
    public required Types.Icon OnIcon { get; init; }
    public required Types.Icon OffIcon { get; init; }
    public bool IsOn { get; init; }
    public Action<bool>? OnToggle { get; init; }
}

/// <summary>An element that belongs to another agent and is shown in the top row.</summary>
public interface ITopPanelElement
{
    /// <summary>Raised when the owner has disposed the element.</summary>
    event Action<ITopPanelElement>? Destroyed;

    UiRect RectTransform { get; }

    /// <summary>Called when the top row is disposed before the element's owner.</summary>
    void OnTopPanelDispose();
}

/// <param name="ChildIndex">The position in the group, counted from the side given by <c>InsertFromLeft</c>.</param>
public readonly record struct TopPanelElementOptions(bool AlignLeft = false, bool InsertFromLeft = false, int ChildIndex = 0);
