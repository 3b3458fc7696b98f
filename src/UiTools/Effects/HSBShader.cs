using System.Numerics;
using System.Runtime.CompilerServices;
using Engine.Layout;
using SkiaSharp;

namespace UiTools.Effects;

/// <summary>Shifts hue, saturation and brightness. All steps are linear in the colour, so that they are combined into one matrix.</summary>
internal static class HSBShader
{
    public const string Name = "ZEKO/HSB";

    private static readonly Vector3 brightnessParts = new(0.2126f, 0.7152f, 0.0722f);
    private static readonly ConditionalWeakTable<UiMaterial, Brush> brushes = [];

    public static void Draw(SKCanvas canvas, Element element, UiMaterial material, Vector2 size, float opacity)
    {
        var brush = brushes.GetValue(material, static _ => new());
        if (brush.Version != material.Version) brush.Mix(material);
        canvas.SaveLayer(brush.Paint);
        element.DrawPlain(canvas, size, opacity);
        canvas.Restore();
    }

    /// <summary>The matrix as three rows with the factors for red, green, blue, opacity and a constant.</summary>
    internal static float[] Matrix(Vector4 values, float blend)
    {
        var hue = values.X;
        var saturation = values.Y;
        var brightness = values.Z;
        var colorize = values.W;
        // The hue is a rotation about the axis of the greys.
        var (sin, cos) = MathF.SinCos(hue * MathF.Tau);
        var (same, next, last) = (cos + (1 - cos) / 3, (1 - cos) / 3 - sin / MathF.Sqrt(3), (1 - cos) / 3 + sin / MathF.Sqrt(3));
        Span<Vector3> turned = [new(same, next, last), new(last, same, next), new(next, last, same)];
        Span<Vector3> plain = [Vector3.UnitX, Vector3.UnitY, Vector3.UnitZ];
        var pure = PureColor(hue);
        Span<float> hues = [pure.X, pure.Y, pure.Z];

        var matrix = new float[20];
        for (var row = 0; row < 3; row++)
        {
            var factors = Vector3.Lerp(turned[row], brightnessParts * hues[row], colorize);
            factors = Vector3.Lerp(brightnessParts, factors, saturation) * brightness;
            factors = Vector3.Lerp(plain[row], factors, blend);
            factors.CopyTo(matrix, row * 5);
        }
        matrix[18] = 1;
        return matrix;
    }

    /// <summary>The fully saturated colour of this hue, scaled to the luminance of white.</summary>
    private static Vector3 PureColor(float hue)
    {
        var color = new Vector3(Part(0), Part(1f / 3), Part(2f / 3));
        return color / Vector3.Dot(color, brightnessParts);

        float Part(float peak)
        {
            var distance = MathF.Abs(MathF.IEEERemainder(hue - peak, 1));
            return Math.Clamp(2 - distance * 6, 0, 1);
        }
    }

    private sealed class Brush
    {
        public SKPaint Paint { get; } = new();
        public int Version { get; private set; } = -1;

        public void Mix(UiMaterial material)
        {
            Version = material.Version;
            Paint.ColorFilter?.Dispose();
            Paint.ColorFilter = SKColorFilter.CreateColorMatrix(Matrix(material.Vector("_HSBC"), material.Float("_Blend")));
        }
    }
}
