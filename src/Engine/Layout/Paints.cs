using Engine.Maths;
using SkiaSharp;

namespace Engine.Layout;

/// <summary>The brushes that all elements share; each is good until the next call.</summary>
public static class Paints
{
    private static readonly SKPaint fill = new() { IsAntialias = true };
    private static readonly SKPaint stroke = new() { IsAntialias = true, IsStroke = true };
    private static SKColor fillColor = SKColors.Black;
    private static SKColor strokeColor = SKColors.Black;
    private static float strokeWidth;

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

    public static SKColor ToSkia(Color color, float opacity = 1) =>
        new(Byte(color.R), Byte(color.G), Byte(color.B), Byte(color.A * opacity));

    private static byte Byte(float part) => (byte)(Math.Clamp(part, 0, 1) * 255 + 0.5f);
}
