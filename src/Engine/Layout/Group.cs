using Engine.Objects;

namespace Engine.Layout;

/// <summary>The free space inside the edges of a group, in whole units.</summary>
public readonly record struct Padding(int Left, int Top, int Right, int Bottom)
{
    public int Across => Left + Right;
    public int Along => Top + Bottom;

    public static Padding Sides(int sides, int ends = 0) => new(sides, ends, sides, ends);

    public static implicit operator Padding(int all) => new(all, all, all, all);

    internal int Both(Axis axis) => axis == Axis.Horizontal ? Across : Along;
    internal int Before(Axis axis) => axis == Axis.Horizontal ? Left : Top;
}

/// <summary>Where contents are placed in an area that they do not fill.</summary>
public enum Align
{
    TopLeft, Top, TopRight,
    Left, Middle, Right,
    BottomLeft, Bottom, BottomRight,
}

/// <summary>Places the active children of its object, except those with <see cref="SizeHints.IgnoreLayout"/>.</summary>
public abstract class Group : Component, ISized, IArranger
{
    [Designed] private Padding padding;
    [Designed] private Align align;
    private readonly List<UiRect> members = [];

    public Padding Padding { get => padding; set => Set(ref padding, value); }
    public Align Align { get => align; set => Set(ref align, value); }

    /// <summary>The children that take part in the layout, in their order.</summary>
    protected List<UiRect> Members
    {
        get
        {
            members.Clear();
            foreach (var child in Object.Children)
                if (child is { Active: true, Place: UiRect rect } && child.Get<SizeHints>() is not { On: true, IgnoreLayout: true })
                    members.Add(rect);
            return members;
        }
    }

    public abstract SizeWish WishFor(Axis axis);
    public abstract void Arrange(Axis axis);

    /// <summary>The alignment along an axis: 0 for the start (left, top), 0.5 for the middle, 1 for the end.</summary>
    protected float AlignPart(Axis axis) => (axis == Axis.Horizontal ? (int)align % 3 : (int)align / 3) / 2f;

    protected static float SizeOf(UiRect rect, Axis axis) => axis == Axis.Horizontal ? rect.Width : rect.Height;

    /// <summary>Places a child at a distance from the group's left or top edge.</summary>
    protected static void Put(UiRect child, Axis axis, float from, float size)
    {
        if (axis == Axis.Horizontal)
        {
            child.AnchorLow = child.AnchorLow with { X = 0 };
            child.AnchorHigh = child.AnchorHigh with { X = 0 };
            child.ExtraSize = child.ExtraSize with { X = size };
            child.Position2 = child.Position2 with { X = from + size * child.Pivot.X };
        }
        else
        {
            child.AnchorLow = child.AnchorLow with { Y = 1 };
            child.AnchorHigh = child.AnchorHigh with { Y = 1 };
            child.ExtraSize = child.ExtraSize with { Y = size };
            child.Position2 = child.Position2 with { Y = -from - size * (1 - child.Pivot.Y) };
        }
    }

    protected override void Enabled() => Rect.MarkLayout();
    protected override void Disabled() => Rect.MarkLayout();
    protected override void SizeChanged() => Rect.MarkLayout();

    protected override void SettingChanged()
    {
        if (Object is not null) Rect.MarkLayout();
    }
}
