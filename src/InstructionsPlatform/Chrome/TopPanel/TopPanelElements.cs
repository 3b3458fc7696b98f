using DesignSystem.Buttons;
using DesignSystem.Tokens;
using Engine.Layout;

namespace InstructionsPlatform.Chrome.TopPanel;

/// <summary>Something in the top row, as its owner describes it.</summary>
public abstract class TopPanelElementData
{
    public string Id { get; init; } = Guid.NewGuid().ToString();

    /// <summary>In the left group, else in the right one.</summary>
    public bool AlignLeft { get; init; }

    /// <summary>If not, it waits for <see cref="ITopPanelControl.EnableButton"/>.</summary>
    public bool Visible { get; init; } = true;

    /// <summary>If not, it goes in front of what its group has already.</summary>
    public bool SortLast { get; init; } = true;

    /// <summary>The theme of its ground.</summary>
    public FranchiseData? Customization { get; init; }
}

public sealed class TopPanelButtonData : TopPanelElementData
{
    public ButtonOptions Options { get; init; } = ButtonVariants.CloseButton;
    public Action? OnClick { get; init; }
}

/// <summary>A button that shows by its icon whether something is on.</summary>
public sealed class TopPanelToggleData : TopPanelElementData
{
    public required Types.Icon OnIcon { get; init; }
    public required Types.Icon OffIcon { get; init; }
    public bool IsOn { get; init; }
    public Action<bool>? OnToggle { get; init; }
}

/// <summary>Something that another agent owns and lends to the top row.</summary>
public interface ITopPanelElement
{
    /// <summary>Its owner has ended it.</summary>
    event Action<ITopPanelElement>? Destroyed;

    UiRect RectTransform { get; }

    /// <summary>The top row ends before its owner.</summary>
    void OnTopPanelDispose();
}

/// <param name="ChildIndex">Its place in the group, counted from that side.</param>
public readonly record struct TopPanelElementOptions(bool AlignLeft = false, bool InsertFromLeft = false, int ChildIndex = 0);
