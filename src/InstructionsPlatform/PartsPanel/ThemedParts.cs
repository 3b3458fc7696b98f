using System.Numerics;
using Engine.Controls;
using Engine.Layout;
using Engine.Maths;
using Engine.Objects;
using InstructionsPlatform.Snapshots;
using InstructionsPlatform.Themes;

namespace InstructionsPlatform.PartsPanel;

/// <summary>The button on a part that has look-alikes.</summary>
public sealed class ConflictingElementsButton : Component
{
    [field: Designed] internal Button Button { get; set; } = null!;
    [field: Designed] internal UiGroup Group { get; set; } = null!;

    public ElementOverviewGroupEntry? EopItem { get; set; }

    /// <summary>Sets the data and the callback; an earlier callback is replaced.</summary>
    public void SetPayloadData(ElementOverviewGroupEntry entry, IBricksWidgetPresentation bricksWidget,
        Action<ConflictingElementsButton, ElementOverviewGroupEntry>? onClick)
    {
        EopItem = entry;
        Button.SetClick(() => onClick?.Invoke(this, entry));
    }

    public void SetInteractable(bool interactable)
    {
        Button.Usable = interactable;
        Group.Usable = interactable;
        Group.CatchesTouches = interactable;
    }

    public void ApplyFranchise(FranchiseData theme)
    {
        foreach (var colored in Object.AllBelow<FranchisableImageColor>()) colored.SetFranchise(theme);
    }

    protected override void Enabled()
    {
        Group.Opacity = 1;
        SetInteractable(true);
    }
}

/// <summary>Applies a colour of the theme to the element on the same object.</summary>
public sealed class FranchisableImageColor : Component
{
    public enum ColorSource
    {
        PrimaryColor, SecondaryColor, EopBackgroundColor, LoadingBarEmptyColor, LoadingBarFullColor, AlternativePrimaryColor,
        EopOutlineColor, SliderHandleBottomColor,
        SliderHandleTopColor, ButtonColorOutline, PathCompleteColor, LoadingBackgroundColor, AssemblyPathBackgroundColor,
        AssemblyPathOutlineColor, SideBarColor,
    }

    [field: Designed] public ColorSource colorSource { get; set; }

    public void SetFranchise(FranchiseData theme)
    {
        if (Get<Element>() is { } element) element.Tint = ColorOf(theme) ?? element.Tint;
    }

    private Color? ColorOf(FranchiseData theme) => colorSource switch
    {
        ColorSource.PrimaryColor => theme.PrimaryColor,
        ColorSource.SecondaryColor => theme.SecondaryColor,
        ColorSource.EopBackgroundColor => theme.EopBackgroundColor,
        ColorSource.LoadingBarEmptyColor => theme.LoadingBarEmptyColor,
        ColorSource.LoadingBarFullColor => theme.LoadingBarFullColor,
        ColorSource.AlternativePrimaryColor => theme.ProgressBarColor,
        ColorSource.EopOutlineColor => theme.EopOutlineColor,
        ColorSource.SliderHandleBottomColor => theme.SliderHandleBottomColor,
        ColorSource.SliderHandleTopColor => theme.SliderHandleTopColor,
        ColorSource.ButtonColorOutline => theme.ButtonOutlineColor,
        ColorSource.PathCompleteColor => theme.PathCompleteColor,
        ColorSource.LoadingBackgroundColor => theme.LoadingBackgroundColor,
        ColorSource.AssemblyPathBackgroundColor => theme.AssemblyPathBackgroundColor,
        ColorSource.AssemblyPathOutlineColor => theme.AssemblyPathOutlineColor,
        ColorSource.SideBarColor => theme.SideBarColor,
        _ => null,
    };
}

/// <summary>Keeps the element's size as long as there is room, and scales it down when its parent is smaller.</summary>
public sealed class EopRectScaler : Component
{
    [field: Designed] public Vector3 preferredScale { get; set; } = Vector3.One;

    protected override void EachFrame()
    {
        if (Rect.ParentRect is not { } room) return;
        var fitting = room.Size / (Rect.Size * preferredScale.AsVector2());
        Place.LocalScale = preferredScale * MathF.Min(1, MathF.Min(fitting.X, fitting.Y));
    }
}
