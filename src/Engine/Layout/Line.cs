using Engine.Objects;

namespace Engine.Layout;

/// <summary>Arranges children side by side.</summary>
public sealed class Row() : Line(Axis.Horizontal);

/// <summary>Arranges children one below the other.</summary>
public sealed class Column() : Line(Axis.Vertical);

public abstract class Line(Axis main) : Group
{
    [Designed] private float spacing;
    [Designed] private bool sizesWidth = true, sizesHeight = true, stretchesWidth, stretchesHeight, isReversed;

    public float Spacing { get => spacing; set => Set(ref spacing, value); }

    /// <summary>Whether the group sets the width of its children; if not, they keep their own, and the layout uses that.</summary>
    public bool SizesWidth { get => sizesWidth; set => Set(ref sizesWidth, value); }
    public bool SizesHeight { get => sizesHeight; set => Set(ref sizesHeight, value); }

    /// <summary>Whether the remaining space is shared among all children, not only those that ask for it.</summary>
    public bool StretchesWidth { get => stretchesWidth; set => Set(ref stretchesWidth, value); }
    public bool StretchesHeight { get => stretchesHeight; set => Set(ref stretchesHeight, value); }

    /// <summary>Whether the last child is placed first.</summary>
    public bool IsReversed { get => isReversed; set => Set(ref isReversed, value); }

    private bool Sizes(Axis axis) => axis == Axis.Horizontal ? sizesWidth : sizesHeight;
    private bool Stretches(Axis axis) => axis == Axis.Horizontal ? stretchesWidth : stretchesHeight;

    public override SizeWish WishFor(Axis axis)
    {
        var (all, members) = (default(SizeWish), Members);
        foreach (var child in members)
        {
            var wish = WishOf(child, axis);
            all = axis == main
                ? new(all.Minimum + wish.Minimum, all.Preferred + wish.Preferred, all.Flexible + wish.Flexible)
                : new(Math.Max(all.Minimum, wish.Minimum), Math.Max(all.Preferred, wish.Preferred), Math.Max(all.Flexible, wish.Flexible));
        }
        var around = Padding.Both(axis) + (axis == main ? spacing * Math.Max(0, members.Count - 1) : 0);
        return new(all.Minimum + around, all.Preferred + around, all.Flexible);
    }

    public override void Arrange(Axis axis)
    {
        var members = Members;
        if (isReversed) members.Reverse();
        var room = SizeOf(Rect, axis) - Padding.Both(axis);
        if (axis == main) ArrangeAlong(members, room);
        else ArrangeAcross(members, axis, room);
    }

    private void ArrangeAlong(List<UiRect> members, float room)
    {
        room -= spacing * Math.Max(0, members.Count - 1);
        var all = default(SizeWish);
        foreach (var child in members)
        {
            var wish = WishOf(child, main);
            all = new(all.Minimum + wish.Minimum, all.Preferred + wish.Preferred, all.Flexible + wish.Flexible);
        }
        // If there is too little room, all children shrink from their preferred towards their minimum size.
        var part = all.Preferred <= room ? 1
            : all.Preferred > all.Minimum ? Math.Clamp((room - all.Minimum) / (all.Preferred - all.Minimum), 0, 1)
            : 0;
        var left = Math.Max(0, room - all.Preferred);
        var at = Padding.Before(main)
            + (all.Flexible > 0 && Sizes(main) ? 0 : (room - (all.Minimum + (all.Preferred - all.Minimum) * part)) * AlignPart(main));
        foreach (var child in members)
        {
            var wish = WishOf(child, main);
            var space = wish.Minimum + (wish.Preferred - wish.Minimum) * part;
            if (all.Flexible > 0) space += left * wish.Flexible / all.Flexible;
            var size = Sizes(main) ? space : SizeOf(child, main);
            Put(child, main, at + (space - size) * AlignPart(main), size);
            at += space + spacing;
        }
    }

    private void ArrangeAcross(List<UiRect> members, Axis axis, float room)
    {
        foreach (var child in members)
        {
            var wish = WishOf(child, axis);
            var size = !Sizes(axis) ? SizeOf(child, axis)
                : wish.Flexible > 0 ? Math.Max(room, wish.Minimum)
                : Math.Clamp(room, wish.Minimum, wish.Preferred);
            Put(child, axis, Padding.Before(axis) + (room - size) * AlignPart(axis), size);
        }
    }

    private SizeWish WishOf(UiRect child, Axis axis)
    {
        var stretch = Stretches(axis) ? 1 : 0;
        if (!Sizes(axis))
        {
            var own = SizeOf(child, axis);
            return new(own, own, stretch);
        }
        var wish = SizeWish.Of(child, axis);
        var flexible = Math.Max(stretch, wish.Flexible);
        // A child without a preferred size keeps its present one, unless that came from this group.
        var preferred = wish.Preferred >= 0 ? wish.Preferred : flexible > 0 ? 0 : SizeOf(child, axis);
        var minimum = wish.Minimum >= 0 ? wish.Minimum : wish.Preferred >= 0 || flexible > 0 ? 0 : preferred;
        return new(minimum, preferred, flexible);
    }
}
