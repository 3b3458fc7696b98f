using System.Globalization;
using System.Numerics;

namespace Sets.Pictures;

/// <summary>
/// The projection of flat pictures: the model is turned by 45° and seen from 30° above. A stud is 24 units wide, a plate 12 high.
/// </summary>
internal static class Paper
{
    public const float Unit = 24;
    public static readonly Vector3 ToEye = Vector3.Normalize(new(0.612f, 0.5f, 0.612f));

    private const float Along = Unit / Place.Stud, Up = Unit / 2 / Place.Plate;

    public static Vector2 Of(Vector3 place) => new((place.Z - place.X) * Along, (place.X + place.Z) * Along / 2 - place.Y * Up);

    /// <summary>
    /// The colour of a visible side: the left one has the brick's colour, the upper one is lighter, the right one darker.
    /// </summary>
    public static string Shade(string colour, Vector3 normal) =>
        Mix(Mix(colour, 255, 0.22f * MathF.Max(normal.Y, 0) * normal.Y), 0, 0.2f * normal.Z * normal.Z);

    public static string Mix(string colour, int with, float amount)
    {
        Span<int> parts = stackalloc int[3];
        for (var i = 0; i < 3; i++)
            parts[i] = (int)MathF.Round(float.Lerp(Convert.ToInt32(colour.Substring(2 * i, 2), 16), with, Math.Clamp(amount, 0, 1)));
        return $"{parts[0]:X2}{parts[1]:X2}{parts[2]:X2}";
    }

    public static string Number(float value) => (MathF.Round(value, 1) + 0f).ToString(CultureInfo.InvariantCulture);

    /// <summary>A closed outline, written as the shortest path.</summary>
    public static string Outline(ReadOnlySpan<Vector2> corners)
    {
        var text = new System.Text.StringBuilder("M");
        var at = Round(corners[0]);
        text.Append(Number(at.X)).Append(Separated(at.Y)).Append('l');
        var isFirst = true;
        foreach (var corner in corners[1..])
        {
            var way = Round(corner) - at;
            if (way.Length() < 0.05f) continue;
            text.Append(isFirst ? Number(way.X) : Separated(way.X)).Append(Separated(way.Y));
            (at, isFirst) = (at + way, false);
        }
        return text.Append('z').ToString();
    }

    /// <summary>A horizontal circle, which the projection makes an ellipse twice as wide as high.</summary>
    public static string Ellipse(Vector2 middle, float radius)
    {
        var (rx, ry, across) = (Number(radius), Separated(radius / 2), Number(2 * radius));
        return $"M{Number(middle.X - radius)}{Separated(middle.Y)}a{rx}{ry} 0 1 0 {across} 0a{rx}{ry} 0 1 0-{across} 0z";
    }

    /// <summary>The visible part of a cylinder's side.</summary>
    public static string RoundSide(Vector2 top, float radius, float height) =>
        $"M{Number(top.X - radius)}{Separated(top.Y)}v{Number(height)}" +
            $"a{Number(radius)}{Separated(radius / 2)} 0 0 0 {Number(2 * radius)} 0v-{Number(height)}z";

    /// <summary>The darker half of a cylinder's side.</summary>
    public static string RoundShade(Vector2 top, float radius, float height) =>
        $"M{Number(top.X + radius * 0.3f)}{Separated(top.Y)}v{Number(height + radius * 0.477f)}" +
            $"a{Number(radius)}{Separated(radius / 2)} 0 0 0 {Number(radius * 0.7f)}{Separated(-radius * 0.477f)}v-{Number(height)}z";

    private static Vector2 Round(Vector2 at) => new(MathF.Round(at.X, 1), MathF.Round(at.Y, 1));

    private static string Separated(float value) => Number(value) is ['-', ..] negative ? negative : " " + Number(value);
}
