using System.Numerics;
using Engine.Layout;
using Engine.Maths;
using Engine.Objects;
using Engine.Pictures;
using SkiaSharp;

namespace DesignSystem.Panels;

/// <summary>A rounded line along the inner edge of its rectangle, in the tint's colour.</summary>
public sealed class OutlinePanel : Element
{
    [Designed] private float radius, width;

    public void SetRounding(float radius)
    {
        this.radius = radius;
        Redraw.Ask();
    }

    public void SetWidth(float width)
    {
        this.width = width;
        Redraw.Ask();
    }

    public void SetColor(Color color) => Tint = color;

    protected override void Draw(SKCanvas canvas, Vector2 size, float opacity)
    {
        if (width <= 0) return;
        var middle = MathF.Max(0, MathF.Min(radius, MathF.Min(size.X, size.Y) / 2) - width / 2);
        canvas.DrawRoundRect(width / 2, width / 2, size.X - width, size.Y - width, middle, middle, Paints.Stroke(Tint, opacity, width));
    }

    /// <summary>Only the line catches touches; they pass through the middle.</summary>
    protected override bool Covers(Vector2 point, Vector2 size)
    {
        var toEdge = Vector2.Min(point, size - point);
        return MathF.Min(toEdge.X, toEdge.Y) <= width;
    }
}
