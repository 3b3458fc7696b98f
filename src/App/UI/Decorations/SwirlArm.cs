using System.Numerics;
using Engine.Layout;
using Engine.Maths;
using Engine.Pictures;
using SkiaSharp;

namespace App.UI.Decorations;

/// <summary>One curved arm of a swirl, from the middle of its rectangle to the circle inside it.</summary>
internal sealed class SwirlArm : Element
{
    private const int Steps = 24;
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
        for (var i = 1; i <= Steps; i++) lines.LineTo(Point(i, -Width / 2));
        for (var i = Steps; i > 0; i--) lines.LineTo(Point(i, Width / 2));
        lines.Close();
        return lines.Detach();

        SKPoint Point(int step, float side)
        {
            var part = (float)step / Steps;
            var (sin, cos) = MathF.SinCos((side + Bend * part) * Turn.ToRadians);
            return new(size.X / 2 * (1 + sin * part), size.Y / 2 * (1 - cos * part));
        }
    }
}
