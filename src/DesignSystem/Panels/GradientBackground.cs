/*
 * Fills a rectangle with a two-colour gradient by way of a Skia shader that is kept from one
 * drawing to the next. The generic base class owns the paint and the options, and each subclass
 * only turns options and a size into a shader. Draw builds a new shader when the size has changed
 * or SetOptions has marked the old one as stale. The setters copy the options record with one
 * value changed and pass it to SetOptions.
 */
using System.Numerics;
using Engine.Layout;
using Engine.Maths;
using Engine.Objects;
using Engine.Pictures;
using SkiaSharp;

namespace DesignSystem.Panels;

public record GradientBackgroundOptions
{
    public Color Color1 { get; init; } = Color.White;
    public Color Color2 { get; init; } = Color.White;

    /// <summary>Where along the gradient the second colour is reached, from 0 to 1.</summary>
    public float GradientEnd { get; init; } = 1;
}

public sealed record LinearGradientBackgroundOptions : GradientBackgroundOptions
{
    public float GradientStart { get; init; }

    /// <summary>The direction of the gradient: 1 for upwards, 0 for to the right.</summary>
    public int Direction { get; init; } = 1;
}

public sealed record RadialGradientBackgroundOptions : GradientBackgroundOptions
{
    /// <summary>The centre as a fraction of the rectangle, from the bottom left.</summary>
    public Vector2 Center { get; init; } = new(0.5f);

    /// <summary>The half axes of the ellipse at which the gradient ends, as fractions of the rectangle's size.</summary>
    public Vector2 GradientSize { get; init; } = Vector2.One;
}

/// <summary>A surface on which one colour runs into another.</summary>
public abstract class GradientBackground<T> : Element where T : GradientBackgroundOptions, new()
{
    [Designed] private T options = new();
    private SKPaint? paint;
    private Vector2 paintedFor;

    public T Options => options;

    public void SetOptions(T options)
    {
        this.options = options;
        // Forgetting the size makes the next Draw at a non-zero size build a new shader; without
        // this the old colours would stay.
        paintedFor = default;
        Redraw.Ask();
    }

    public void SetColor1(Color color) => SetOptions(options with { Color1 = color });
    public void SetColor2(Color color) => SetOptions(options with { Color2 = color });

    /// <summary>
    /// The base class disposes of the result, so an implementation must return a new shader for
    /// each call and not a shared one.
    /// </summary>
    protected abstract SKShader MakeShader(T options, Vector2 size, SKColor[] colors);

    protected override void Draw(SKCanvas canvas, Vector2 size, float opacity)
    {
        if (paint is null || paintedFor != size)
        {
            paint ??= new();
            paint.Shader?.Dispose();
            paint.Shader = MakeShader(options, size, [Paints.ToSkia(options.Color1), Paints.ToSkia(options.Color2)]);
            paintedFor = size;
        }
        // Opacity goes into the paint's alpha, which scales the shader's colours, so a fade needs
        // no new shader. Adding 0.5 rounds to the nearest step: 0.5 gives 128.
        paint.Color = SKColors.White.WithAlpha((byte)(opacity * 255 + 0.5f));
        canvas.DrawRect(0, 0, size.X, size.Y, paint);
    }

    protected override void Destroyed()
    {
        paint?.Shader?.Dispose();
        paint?.Dispose();
        paint = null;
    }
}

public sealed class LinearGradientBackground : GradientBackground<LinearGradientBackgroundOptions>
{
    protected override SKShader MakeShader(LinearGradientBackgroundOptions options, Vector2 size, SKColor[] colors)
    {
        // Skia's y axis points down, so the upward gradient starts at the full height and ends at
        // 0. Every direction other than 0 counts as upwards.
        var (from, to) = options.Direction == 0 ? (SKPoint.Empty, new SKPoint(size.X, 0)) : (new SKPoint(0, size.Y), SKPoint.Empty);
        return SKShader.CreateLinearGradient(from, to, colors, [options.GradientStart, options.GradientEnd], SKShaderTileMode.Clamp);
    }
}

public sealed class RadialGradientBackground : GradientBackground<RadialGradientBackgroundOptions>
{
    public void SetCenter(Vector2 center) => SetOptions(Options with { Center = center });
    public void SetGradientSize(Vector2 size) => SetOptions(Options with { GradientSize = size });
    public void SetGradientEnd(float end) => SetOptions(Options with { GradientEnd = end });

    protected override SKShader MakeShader(RadialGradientBackgroundOptions options, Vector2 size, SKColor[] colors)
    {
        // A GradientSize of 1 on a 200 by 100 rectangle gives half axes of 100 and 50. The lower
        // limit keeps the matrix invertible when a side is zero.
        var half = Vector2.Max(size * options.GradientSize / 2, new(1e-3f));
        // Scales the unit circle first and then moves it; the other order would scale the offset
        // too. The centre's y is flipped: 0.25 at height 100 lies 75 below the top.
        var ellipse = SKMatrix.CreateScale(half.X, half.Y)
            .PostConcat(SKMatrix.CreateTranslation(size.X * options.Center.X, size.Y * (1 - options.Center.Y)));
        return SKShader.CreateRadialGradient(SKPoint.Empty, 1, colors, [0, options.GradientEnd], SKShaderTileMode.Clamp, ellipse);
    }
}
