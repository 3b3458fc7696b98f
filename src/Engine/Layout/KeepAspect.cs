using System.Numerics;
using Engine.Objects;

namespace Engine.Layout;

public enum AspectKind
{
    /// <summary>As large as fits into the parent.</summary>
    Inside,

    /// <summary>As small as still covers the parent.</summary>
    Around,

    /// <summary>The height follows the width.</summary>
    ByWidth,

    /// <summary>The width follows the height.</summary>
    ByHeight,
}

/// <summary>Keeps its object's width and height at a fixed ratio.</summary>
public sealed class KeepAspect : Component, IFitter
{
    [Designed] private AspectKind kind;
    [Designed] private float ratio = 1;

    public AspectKind Kind { get => kind; set => Set(ref kind, value); }

    /// <summary>Width divided by height.</summary>
    public float Ratio { get => ratio; set => Set(ref ratio, Math.Clamp(value, 0.001f, 1000)); }

    void IFitter.Fit(Axis axis)
    {
        // The parent's height, or the object's own, is known only in the second pass.
        if (axis == Axis.Horizontal) return;
        switch (kind)
        {
            case AspectKind.ByWidth:
                Rect.SetHeight(Rect.Width / ratio);
                return;
            case AspectKind.ByHeight:
                Rect.SetWidth(Rect.Height * ratio);
                break;
            default:
                if (Rect.ParentRect is not { } parent) return;
                var room = parent.Size;
                var followsWidth = room.X / ratio <= room.Y == (kind == AspectKind.Inside);
                var size = followsWidth ? new Vector2(room.X, room.X / ratio) : new Vector2(room.Y * ratio, room.Y);
                (Rect.AnchorLow, Rect.AnchorHigh) = (Vector2.Zero, Vector2.One);
                Rect.Position2 = Vector2.Zero;
                Rect.ExtraSize = size - room;
                break;
        }
        LayoutRun.LayOut(Rect, Axis.Horizontal);
    }

    protected override void Enabled() => Rect.MarkLayout();
    protected override void SizeChanged() => Rect.MarkLayout();

    protected override void SettingChanged()
    {
        if (Object is not null) Rect.MarkLayout();
    }
}
