using System.Globalization;
using System.Numerics;
using InstructionsLibrary.Bricks;
using InstructionsLibrary.Geometry;
using InstructionsLibrary.Instructions;

namespace InstructionsLibrary.Reading;

/// <summary>Turns attributes into values. A list with the wrong count reads as the default.</summary>
internal static class GenericParser
{
    private const float RadiansPerDegree = 0.017453292f;

    public static string? ReadString(this Element element, string name) =>
        element.TryRead(name, out var text) ? text.ToString() : null;

    public static string? ReadUuidReference(this Element element, string name) => element.ReadString(name);

    public static int? ReadOptionalInt(this Element element, string name) =>
        element.TryRead(name, out var text) ? ParseInt(text, name) : null;

    public static int ReadInt(this Element element, string name) => element.ReadOptionalInt(name) ?? 0;

    /// <summary>−1 stands for no reference.</summary>
    public static int ReadReference(this Element element, string name) => element.ReadOptionalInt(name) ?? -1;

    public static List<int> ReadIntList(this Element element, string name)
    {
        var list = new List<int>();
        if (!element.TryRead(name, out var text) || text.IsEmpty) return list;
        foreach (var piece in text.Split(',')) list.Add(ParseInt(text[piece], name));
        return list;
    }

    // A single number may group its digits with commas, so "1,5" is 15: files rely on it.
    public static float? ReadOptionalFloat(this Element element, string name) =>
        element.TryRead(name, out var text) ? ParseFloat(text, name, NumberStyles.Float | NumberStyles.AllowThousands) : null;

    public static float ReadFloat(this Element element, string name) => element.ReadOptionalFloat(name) ?? 0;

    public static Vector2? ReadOptionalVector2(this Element element, string name)
    {
        Span<float> numbers = stackalloc float[2];
        return element.ReadNumbers(name, numbers) ? new Vector2(numbers) : null;
    }

    public static Vector2 ReadVector2(this Element element, string name) => element.ReadOptionalVector2(name) ?? default;

    public static Vector3 ReadVector3(this Element element, string name)
    {
        Span<float> numbers = stackalloc float[3];
        return element.ReadNumbers(name, numbers) ? new Vector3(numbers) : default;
    }

    public static Quaternion ReadQuaternion(this Element element, string name)
    {
        Span<float> numbers = stackalloc float[4];
        return element.ReadNumbers(name, numbers) ? new Quaternion(numbers[0], numbers[1], numbers[2], numbers[3]) : Quaternion.Identity;
    }

    public static Box? ReadOptionalBox(this Element element, string name)
    {
        Span<float> numbers = stackalloc float[6];
        return element.ReadNumbers(name, numbers) ? new Box(new Vector3(numbers), new Vector3(numbers[3..])) : null;
    }

    public static Box ReadBox(this Element element, string name) => element.ReadOptionalBox(name) ?? default;

    /// <summary>A matrix of four rows and three columns, or else a position and a rotation.</summary>
    /// <param name="prefix">Stands before the attributes' names, as in "explosionPosition".</param>
    public static Transformation ReadTransformation(this Element element, string? prefix = null)
    {
        var (matrix, position, rotation) = string.IsNullOrEmpty(prefix)
            ? ("transformation", "position", "rotation")
            : (prefix + "Transformation", prefix + "Position", prefix + "Rotation");
        if (!element.Has(matrix)) return new(element.ReadVector3(position), element.ReadQuaternion(rotation));

        Span<float> n = stackalloc float[12];
        return new(element.ReadNumbers(matrix, n)
            ? new Matrix4x4(n[0], n[1], n[2], 0, n[3], n[4], n[5], 0, n[6], n[7], n[8], 0, n[9], n[10], n[11], 1)
            : default);
    }

    /// <param name="isStep">A step without any of the attributes has no orientation of its own; a sub-build always has one.</param>
    public static BIOrientation? ReadBIOrientation(this Element element, bool isStep) =>
        isStep && !element.Has("pivot") && !element.Has("rotation") && !element.Has("position")
            ? null
            : new()
            {
                Pivot = element.ReadVector3("pivot"),
                Rotation = element.ReadVector3("rotation") * RadiansPerDegree,
                Translation = element.ReadVector3("position"),
            };

    public static bool? ReadOptionalBoolean(this Element element, string name) => element.TryRead(name, out var text)
        ? text is "1" || text.Equals("yes", StringComparison.OrdinalIgnoreCase) || text.Equals("true", StringComparison.OrdinalIgnoreCase)
        : null;

    public static bool ReadBoolean(this Element element, string name) => element.ReadOptionalBoolean(name) ?? false;

    public static BICamera.Type? ReadBICameraType(this Element element, string name) => element.ReadOptionalEnum<BICamera.Type>(name);

    public static Part.Type ReadPartType(this Element element, string name) => element.ReadOptionalEnum<Part.Type>(name) ?? Part.Type.Rigid;

    public static PreferredFitting? ReadOptionalPreferredFitting(this Element element, string name) =>
        element.ReadOptionalEnum<PreferredFitting>(name);

    private static T? ReadOptionalEnum<T>(this Element element, string name) where T : struct, Enum =>
        element.TryRead(name, out var text) ? ParseEnum<T>(text) : null;

    /// <summary>By name in any letter case, by number, or as a list of names.</summary>
    public static T ParseEnum<T>(ReadOnlySpan<char> text) where T : struct, Enum
    {
        var isNumber = int.TryParse(text, NumberStyles.Integer, CultureInfo.InvariantCulture, out _);
        return Enum.TryParse<T>(text, ignoreCase: true, out var value) && (!isNumber || Enum.IsDefined(value))
            ? value
            : throw new FormatException($"String ({text}) is not an encoded enum of type ({typeof(T).FullName})");
    }

    /// <summary>A list such as "21:ShinyPlastic,3:9": colour and shader of each surface.</summary>
    public static void ReadSurfaceDescriptions(this Element element, string name, List<SurfaceDescription> surfaces)
    {
        if (!element.TryRead(name, out var text)) return;
        surfaces.EnsureCapacity(text.Count(',') + 1);
        foreach (var entry in text.Split(','))
            if (SplitInTwo(text[entry], ':', out var color, out var shader))
                surfaces.Add(new(ParseInt(color, name), ParseEnum<SurfaceDescription.Shader>(shader)));
    }

    /// <summary>A list such as "300_7;2:Front": the image, with its name and revision, and the surface that bears it.</summary>
    public static List<DecorationDescription> ReadDecorationDescriptions(this Element element, string name)
    {
        if (element.ReadString(name) is not { } text) return [];
        var decorations = new List<DecorationDescription>();
        foreach (var entry in text.Split(','))
            if (entry.Split(':') is [var image, var surface])
                decorations.Add(image.Split(';') is [var title, var revision]
                    ? new(image, surface, title, revision)
                    : new(image, surface, image, ""));
        return decorations;
    }

    /// <summary>False when the separator does not stand in the text exactly once.</summary>
    public static bool SplitInTwo(ReadOnlySpan<char> text, char separator, out ReadOnlySpan<char> first, out ReadOnlySpan<char> second)
    {
        var at = text.IndexOf(separator);
        first = at < 0 ? text : text[..at];
        second = text[(at + 1)..];
        return at >= 0 && !second.Contains(separator);
    }

    /// <summary>False when the attribute is absent or has another count of pieces.</summary>
    private static bool ReadNumbers(this Element element, string name, Span<float> numbers)
    {
        if (!element.TryRead(name, out var text) || text.Count(',') != numbers.Length - 1) return false;
        var i = 0;
        foreach (var piece in text.Split(',')) numbers[i++] = ParseFloat(text[piece], name, NumberStyles.Float);
        return true;
    }

    public static int ParseInt(ReadOnlySpan<char> text, string name) =>
        int.TryParse(text, NumberStyles.Integer, CultureInfo.InvariantCulture, out var value)
            ? value
            : throw new FormatException($"\"{name}\" should be a whole number of 32 bits, not \"{text}\"");

    private static float ParseFloat(ReadOnlySpan<char> text, string name, NumberStyles style) =>
        TryParsePlain(text, out var plain) ? plain
        : float.TryParse(text, style, CultureInfo.InvariantCulture, out var value) && float.IsFinite(value)
            ? value // one part without a place would make the whole model invisible
            : throw new FormatException($"\"{name}\" should be a number, not \"{text}\"");

    /// <summary>Numbers like "-12.345", which large sets have by the hundred thousand, several times as fast as the runtime does.
    /// Up to eight digits, one division in double precision rounds to the very same float.</summary>
    private static bool TryParsePlain(ReadOnlySpan<char> text, out float value)
    {
        value = 0;
        var isNegative = text is ['-', ..];
        if (isNegative) text = text[1..];
        if (text.Length is 0 or > 9) return false;
        var (digits, divisor) = (0, 0);
        foreach (var c in text)
        {
            if (c is >= '0' and <= '9') (digits, divisor) = (digits * 10 + c - '0', divisor * 10);
            else if (c == '.' && divisor == 0) divisor = 1;
            else return false;
        }
        if (divisor == 1 || text.Length == 9 && divisor == 0) return false;
        value = (float)(divisor == 0 ? digits : digits / (double)divisor);
        if (isNegative) value = -value;
        return true;
    }
}
