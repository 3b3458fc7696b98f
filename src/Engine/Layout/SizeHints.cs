using Engine.Objects;

namespace Engine.Layout;

/// <summary>Overrides the sizes that the object's contents report to a group; −1 keeps the contents' value.</summary>
public sealed class SizeHints : Component, ISized
{
    [Designed] private float minWidth = SizeWish.Unset, minHeight = SizeWish.Unset;
    [Designed] private float width = SizeWish.Unset, height = SizeWish.Unset;
    [Designed] private float flexibleWidth = SizeWish.Unset, flexibleHeight = SizeWish.Unset;
    [Designed] private bool ignoreLayout;

    public float MinWidth { get => minWidth; set => Set(ref minWidth, value); }
    public float MinHeight { get => minHeight; set => Set(ref minHeight, value); }

    /// <summary>The preferred width.</summary>
    public float Width { get => width; set => Set(ref width, value); }
    public float Height { get => height; set => Set(ref height, value); }

    /// <summary>The object's share of the remaining space.</summary>
    public float FlexibleWidth { get => flexibleWidth; set => Set(ref flexibleWidth, value); }
    public float FlexibleHeight { get => flexibleHeight; set => Set(ref flexibleHeight, value); }

    /// <summary>Whether groups leave the object out of their layout.</summary>
    public bool IgnoreLayout { get => ignoreLayout; set => Set(ref ignoreLayout, value); }

    public SizeWish WishFor(Axis axis) =>
        axis == Axis.Horizontal ? new(minWidth, width, flexibleWidth) : new(minHeight, height, flexibleHeight);

    protected override void Enabled() => Rect.MarkLayout();
    protected override void Disabled() => Rect.MarkLayout();

    protected override void SettingChanged()
    {
        if (Object is not null) Rect.MarkLayout();
    }
}
