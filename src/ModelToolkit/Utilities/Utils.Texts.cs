using System.Globalization;
using System.Numerics;
using Engine.Maths;

namespace ModelToolkit.Utilities;

/// <summary>The toolkit's common functions, one file a theme. Here: numbers, lists and addresses as text.</summary>
public static partial class Utils
{
    /// <summary>Up to ten decimals, without trailing zeros.</summary>
    public static string TrunkFloat(float f) => f.ToString("F10", CultureInfo.InvariantCulture).TrimEnd('0').TrimEnd('.');

    public static string WriteVector2(Vector2 v) => string.Create(CultureInfo.InvariantCulture, $"{v.X:F5},{v.Y:F5}");

    public static string Vector3ToString(Vector3 v, bool truncate) => truncate
        ? $"{TrunkFloat(v.X)},{TrunkFloat(v.Y)},{TrunkFloat(v.Z)}"
        : string.Create(CultureInfo.InvariantCulture, $"{v.X:F5},{v.Y:F5},{v.Z:F5}");

    public static string FloatArrayToString(float[]? numbers) =>
        string.Join(",", (numbers ?? []).Select(number => number.ToString(CultureInfo.InvariantCulture)));

    public static string IntArrayToString(int[]? numbers) => string.Join(",", numbers ?? []);

    public static float[] StringToFloatArray(string str) => [.. str.Split(',').Select(ReadFloat)];
    public static int[] StringToIntArray(string str) => [.. str.Split(',').Select(part => int.Parse(part, CultureInfo.InvariantCulture))];

    /// <summary>Zero unless there are exactly two numbers.</summary>
    public static Vector2 ReadVector2(string s) =>
        s.Split(',') is [var x, var y] ? new(ReadFloat(x), ReadFloat(y)) : Vector2.Zero;

    /// <summary>Zero unless there are exactly three numbers.</summary>
    public static Vector3 ReadVector3(string s) =>
        s.Split(',') is [var x, var y, var z] ? new(ReadFloat(x), ReadFloat(y), ReadFloat(z)) : Vector3.Zero;

    public static Vector3 FloatArrayToVector3(float[] a) => a is [var x, var y, var z] ? new(x, y, z) : Vector3.Zero;

    public static bool ConvertStringToBool(string? s) => "true".Equals(s, StringComparison.OrdinalIgnoreCase);

    /// <summary>The member of that name in any letter case, or the enumeration's zero.</summary>
    public static T TryParseEnum<T>(string? valueToParse) where T : struct, Enum =>
        Enum.TryParse<T>(valueToParse, ignoreCase: true, out var value) ? value : default;

    /// <summary>A one-line object text. Nothing is escaped.</summary>
    public static string PackDictionaryToString(IReadOnlyDictionary<string, string>? dict) =>
        dict is { Count: > 0 } ? $$"""{{{string.Join(",", dict.Select(pair => $"\"{pair.Key}\":\"{pair.Value}\""))}}}""" : "";

    /// <summary>Empty unless there is one value for each key; a repeated key keeps its last value.</summary>
    public static Dictionary<string, string> PackToDictionary(string[]? keys, string[]? values)
    {
        var dictionary = new Dictionary<string, string>();
        if (keys is null || values is null || keys.Length != values.Length) return dictionary;
        foreach (var (key, value) in keys.Zip(values)) dictionary[key] = value;
        return dictionary;
    }

    public static Dictionary<string, string> PairToDictionary(string key, string value) => new() { [key] = value };

    /// <summary>The text between its first and its last sign.</summary>
    public static string SubstringNoQuotes(string s) => s[1..^1];

    /// <summary>Joins two parts of an address with one slash, whichever slashes they bring along.</summary>
    public static string UrlCombine(string url1, string url2)
    {
        if (url1 is "") return url2;
        return url2 is "" ? url1 : $"{url1.TrimEnd('/', '\\')}/{url2.TrimStart('/', '\\')}";
    }

    /// <summary>Joins with one slash between the segments; none without a base.</summary>
    public static string? JoinUriSegments(string? uri, params string[]? segments) => string.IsNullOrWhiteSpace(uri)
        ? null
        : (segments ?? []).Aggregate(uri, (address, segment) => $"{address.TrimEnd('/')}/{segment.TrimStart('/')}");

    public static bool AreListsEqual<T>(IReadOnlyList<T>? a, IReadOnlyList<T>? b) =>
        a is null || b is null ? a == b : a.SequenceEqual(b);

    public static T? HashSetFirstElement<T>(HashSet<T> set) => set.FirstOrDefault();

    public static bool CompareVersions(Version one, Version other) => one == other;

    /// <summary>Any element; the first and the last come half as often as those between them.</summary>
    public static T? RandomFromList<T>(IReadOnlyList<T>? collection) =>
        collection is { Count: > 0 } ? collection[(int)MathF.Round(Chance.Between(0, collection.Count - 1f))] : default;

    private static float ReadFloat(string text) => float.Parse(text, CultureInfo.InvariantCulture);
}
