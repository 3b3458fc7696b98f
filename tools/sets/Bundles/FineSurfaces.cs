using System.Numerics;
using SkiaSharp;

namespace Sets.Bundles;

/// <summary>
/// Pictures of surfaces that are finer than their geometry. Red and green are the slopes to the right and up, blue is the height of the
/// normal. Details are about 15 pixels wide, because bricks show them only as long as those cover more than one pixel of the screen.
/// </summary>
internal static class FineSurfaces
{
    private const int Side = 128, Strand = 15;

    /// <summary>The radius around a knob and around a tube that the picture shows, in centimetres.</summary>
    private const float AroundKnob = 0.26f, AroundTube = 0.36f;

    /// <summary>
    /// A knob seen from above on the left, and a tube seen from below on the right. Both are in one picture, because all bricks of a model
    /// are drawn together.
    /// </summary>
    public static byte[] KnobAndTube() => Picture(2 * Side, Side, (x, y) =>
    {
        var (isKnob, place) = (x < Side, new Vector2(x % Side, y) / Side * 2 - Vector2.One);
        var radius = place.Length() * (isKnob ? AroundKnob : AroundTube);
        // A soft ring on the knob; the tube's rim is round.
        var slope = isKnob ? Ring(radius, 0.125f, 0.03f) * 0.5f : Ring(radius, 0.2825f, 0.0425f) * 0.7f;
        return place.Length() < 1e-3f ? Vector2.Zero : place / place.Length() * slope;
    });

    /// <summary>Where a point of a knob or tube lies in their picture.</summary>
    public static Vector2 Place(Vector3 point, bool isKnob) =>
        new Vector2(point.X, point.Z) / (isKnob ? AroundKnob : AroundTube) * new Vector2(0.25f, 0.5f)
            + new Vector2(isKnob ? 0.25f : 0.75f, 0.5f);

    /// <summary>The strands of a rope, which are wound around it.</summary>
    public static byte[] Rope() => Picture(3 * Strand, 3 * Strand, static (x, y) =>
    {
        var across = ((x + y) / Strand + 0.5f) % 1 * 2 - 1;
        return new Vector2(1, 1) / MathF.Sqrt(2) * across * MathF.Abs(across) * 1.2f;
    });

    /// <summary>The slope of a ridge at this distance from its middle line; positive outside.</summary>
    private static float Ring(float radius, float middle, float halfWidth)
    {
        var across = (radius - middle) / halfWidth;
        return MathF.Abs(across) >= 1 ? 0 : MathF.Sin(across * MathF.PI);
    }

    private static byte[] Picture(int width, int height, Func<float, float, Vector2> slopeAt)
    {
        using var bitmap = new SKBitmap(width, height, SKColorType.Rgba8888, SKAlphaType.Opaque);
        for (var y = 0; y < height; y++)
            for (var x = 0; x < width; x++)
            {
                var normal = Vector3.Normalize(new(slopeAt(x + 0.5f, height - y - 0.5f), 1));
                bitmap.SetPixel(x, y, new(Byte(normal.X), Byte(normal.Y), Byte(normal.Z)));
            }
        using var packed = bitmap.Encode(SKEncodedImageFormat.Png, 100);
        return packed.ToArray();

        static byte Byte(float part) => (byte)MathF.Round(part * 127 + 128);
    }
}
