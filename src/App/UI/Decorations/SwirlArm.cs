using System.Numerics;
using Engine.Layout;
using Engine.Maths;
using Engine.Pictures;
using SkiaSharp;

namespace App.UI.Decorations;

/// <summary>One curved arm of a swirl, from the middle of its rectangle to the circle inside it.</summary>
internal sealed class SwirlArm : Element
{
    /// <summary>
    /// Along each side. Skia leaves only short outlines to the graphics card, of up to ten parts, and would paint a longer one by itself,
    /// anew in each frame.
    /// </summary>
    private const int Curves = 3;
    private const float Width = 22.5f, Bend = 75;
    private SKPath? outline;
    private Vector2 outlineFor;

    protected override void Draw(SKCanvas canvas, Vector2 size, float opacity)
    {
        if (outline is null || outlineFor != size) outline = MakeOutline(size);
        canvas.DrawPath(outline, Paints.Fill(Tint, opacity));
    }

    protected override void Destroyed() => outline?.Dispose();

    private SKPath MakeOutline(Vector2 size)
    {
        outline?.Dispose();
        outlineFor = size;
        using var lines = new SKPathBuilder();
        lines.MoveTo(size.X / 2, size.Y / 2);
        for (var i = 0; i < Curves; i++) AddCurve(i, i + 1, -Width / 2);
        lines.LineTo(Point(Curves, Width / 2));
        for (var i = Curves; i > 0; i--) AddCurve(i, i - 1, Width / 2);
        lines.Close();
        return lines.Detach();

        void AddCurve(int from, int to, float side) =>
            lines.CubicTo(Point(from, side, to - from), Point(to, side, from - to), Point(to, side));

        // A point of the spiral, or one that lies so many thirds of a curve further on its tangent.
        SKPoint Point(int curve, float side, int thirds = 0)
        {
            var (part, way) = ((float)curve / Curves, thirds / 3f / Curves);
            var (sin, cos) = MathF.SinCos((side + Bend * part) * Turn.ToRadians);
            var (outwards, around) = (part + way, part * Bend * Turn.ToRadians * way);
            return new(size.X / 2 * (1 + sin * outwards + cos * around), size.Y / 2 * (1 - cos * outwards + sin * around));
        }
    }
}
