using System.Numerics;
using Engine.Layout;
using Engine.Maths;
using Engine.Objects;
using Engine.Pictures;
using SkiaSharp;

namespace Engine.Controls;

/// <summary>
/// A plain shape in the house style: rectangle, rounded card, pill or circle, with an optional lip or solid shadow below and a ring around
/// it. Lip, shadow and ring are drawn outside its rectangle.
/// </summary>
public sealed class Shape : Element
{
    [Designed] private Corners corners;
    [Designed] private float lip, shadow, ring, ringGap, sunk;
    [Designed] private Color lipColor = Color.Black, ringColor = Color.White, shadowColor = Look.Now.Shadow;
    [Designed] private Color? lowerColor;
    [Designed] private float gradientAngle;
    private readonly SKPoint[] radii = new SKPoint[4];
    private SKRoundRect? outline;
    private SKPaint? gradient;
    private (Vector2, Color, Color, float) gradientFor;

    public Corners Corners { get => corners; set => Set(ref corners, value); }

    /// <summary>The visible height of the button-like lip below the face.</summary>
    public float Lip { get => lip; set => Set(ref lip, value); }
    public Color LipColor { get => lipColor; set => Set(ref lipColor, value); }

    /// <summary>The distance of the shadow below the shape: 4 for cards, 8 for popups.</summary>
    public float Shadow { get => shadow; set => Set(ref shadow, value); }
    public Color ShadowColor { get => shadowColor; set => Set(ref shadowColor, value); }

    /// <summary>The width of the ring around the shape; a negative one is drawn inside.</summary>
    public float Ring { get => ring; set => Set(ref ring, value); }
    public Color RingColor { get => ringColor; set => Set(ref ringColor, value); }

    /// <summary>The gap between the edge and the ring.</summary>
    public float RingGap { get => ringGap; set => Set(ref ringGap, value); }

    /// <summary>How far the face is pressed down into the lip.</summary>
    public float Sunk { get => sunk; set => Set(ref sunk, value); }

    /// <summary>If set, the shape is filled with a gradient from the tint at the top to this colour at the bottom.</summary>
    public Color? LowerColor { get => lowerColor; set => Set(ref lowerColor, value); }

    /// <summary>Rotates the gradient, in degrees: 90 goes from left to right.</summary>
    public float GradientAngle { get => gradientAngle; set => Set(ref gradientAngle, value); }

    protected internal override void Draw(SKCanvas canvas, Vector2 size, float opacity)
    {
        if (shadow != 0 && shadowColor.A > 0) DrawFace(canvas, size, 0, shadow + lip, Paints.Fill(shadowColor, opacity));
        if (lip != 0 && lipColor.A > 0) DrawFace(canvas, size, 0, lip, Paints.Fill(lipColor, opacity));
        if (Tint.A > 0 || lowerColor is { A: > 0 })
            DrawFace(canvas, size, 0, sunk, lowerColor is { } lower ? Gradient(size, lower, opacity) : Paints.Fill(Tint, opacity));
        if (ring != 0) DrawFace(canvas, size, ring / 2 + ringGap, sunk, Paints.Stroke(ringColor, opacity, MathF.Abs(ring)));
    }

    protected internal override bool Covers(Vector2 point, Vector2 size)
    {
        var largest = Math.Min(size.X, size.Y) / 2;
        var (right, low) = (point.X > size.X / 2, point.Y > size.Y / 2);
        var radius = Math.Min(largest, (right, low) switch
        {
            (false, false) => corners.TopLeft,
            (true, false) => corners.TopRight,
            (true, true) => corners.BottomRight,
            _ => corners.BottomLeft,
        });
        var toCorner = new Vector2(right ? size.X - point.X : point.X, low ? size.Y - point.Y : point.Y);
        return toCorner.X >= radius || toCorner.Y >= radius || (toCorner - new Vector2(radius)).Length() <= radius;
    }

    protected internal override bool Clip(SKCanvas canvas, Vector2 size)
    {
        if (corners == default) canvas.ClipRect(new(0, 0, size.X, size.Y), SKClipOperation.Intersect, true);
        else canvas.ClipRoundRect(Outline(new(0, 0, size.X, size.Y), 0), SKClipOperation.Intersect, true);
        return true;
    }

    protected override void Destroyed()
    {
        outline?.Dispose();
        gradient?.Dispose();
        (outline, gradient) = (null, null);
    }

    private void DrawFace(SKCanvas canvas, Vector2 size, float grown, float lower, SKPaint paint)
    {
        var area = new SKRect(-grown, lower - grown, size.X + grown, size.Y + lower + grown);
        if (!corners.AreAlike)
        {
            canvas.DrawRoundRect(Outline(area, grown), paint);
            return;
        }
        var radius = Math.Min(corners.TopLeft, Math.Min(size.X, size.Y) / 2);
        if (radius > 0) canvas.DrawRoundRect(area, radius + grown, radius + grown, paint);
        else canvas.DrawRect(area, paint);
    }

    private SKRoundRect Outline(SKRect area, float grown)
    {
        var largest = Math.Min(area.Width, area.Height) / 2;
        radii[0] = Radius(corners.TopLeft);
        radii[1] = Radius(corners.TopRight);
        radii[2] = Radius(corners.BottomRight);
        radii[3] = Radius(corners.BottomLeft);
        outline ??= new();
        outline.SetRectRadii(area, radii);
        return outline;

        SKPoint Radius(float wished)
        {
            var radius = wished <= 0 ? 0 : Math.Min(wished + grown, largest);
            return new(radius, radius);
        }
    }

    private SKPaint Gradient(Vector2 size, Color lower, float opacity)
    {
        var wanted = (size, Tint, lower, gradientAngle);
        if (gradient is null || gradientFor != wanted)
        {
            gradient ??= new() { IsAntialias = true };
            gradient.Shader?.Dispose();
            var (sin, cos) = MathF.SinCos(gradientAngle * Turn.ToRadians);
            var way = new Vector2(sin, cos);
            var half = way * (MathF.Abs(way.X) * size.X + MathF.Abs(way.Y) * size.Y) / 2;
            var (from, to) = (size / 2 - half, size / 2 + half);
            gradient.Shader = SKShader.CreateLinearGradient(new(from.X, from.Y), new(to.X, to.Y),
                [Paints.ToSkia(Tint), Paints.ToSkia(lower)], SKShaderTileMode.Clamp);
            gradientFor = wanted;
        }
        gradient.Color = SKColors.White.WithAlpha((byte)(opacity * 255 + 0.5f));
        return gradient;
    }
}
