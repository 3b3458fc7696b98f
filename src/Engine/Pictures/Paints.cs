using Engine.Maths;
using SkiaSharp;

namespace Engine.Pictures;

/// <summary>Brushes that all elements share; each is valid until the next call.</summary>
[OutlivesRun("brushes, and how they are set")]
public static class Paints
{
    private static readonly SKPaint fill = new() { IsAntialias = true };
    private static readonly SKPaint stroke = new() { IsAntialias = true, IsStroke = true };
    private static SKColor fillColor = SKColors.Black;
    private static SKColor strokeColor = SKColors.Black;
    private static float strokeWidth;
    private static readonly SKPaint picture = new() { IsAntialias = true, Color = SKColors.White };
    private static SKColor pictureTint = SKColors.White;
    private static readonly SKPaint cut = new() { BlendMode = SKBlendMode.DstIn };

    public static SKPaint Fill(Color color, float opacity)
    {
        var wanted = ToSkia(color, opacity);
        if (wanted != fillColor) fill.Color = fillColor = wanted;
        return fill;
    }

    public static SKPaint Stroke(Color color, float opacity, float width)
    {
        var wanted = ToSkia(color, opacity);
        if (wanted != strokeColor) stroke.Color = strokeColor = wanted;
        if (width != strokeWidth) stroke.StrokeWidth = strokeWidth = width;
        return stroke;
    }

    /// <summary>Returns a brush for images, whose colours are multiplied with <paramref name="tint"/>.</summary>
    public static SKPaint Picture(Color tint, float opacity)
    {
        var wanted = ToSkia(tint, opacity);
        if (wanted == pictureTint) return picture;
        pictureTint = wanted;
        picture.Color = SKColors.White.WithAlpha(wanted.Alpha);
        picture.ColorFilter?.Dispose();
        picture.ColorFilter = wanted.WithAlpha(255) == SKColors.White
            ? null
            : SKColorFilter.CreateBlendMode(wanted.WithAlpha(255), SKBlendMode.Modulate);
        return picture;
    }

    /// <summary>
    /// Returns a brush that keeps the existing drawing only where the image covers it. Its edges are hard, like those of the layers that it
    /// clips.
    /// </summary>
    public static SKPaint Cut(float opacity)
    {
        cut.Color = SKColors.White.WithAlpha(Byte(opacity));
        return cut;
    }

    public static SKColor ToSkia(Color color, float opacity = 1) =>
        new(Byte(color.R), Byte(color.G), Byte(color.B), Byte(color.A * opacity));

    private static byte Byte(float part) => (byte)(Math.Clamp(part, 0, 1) * 255 + 0.5f);
}
