namespace ModelToolkit.Utilities;

public static class Utils
{
    /// <summary>Joins two parts of an address with exactly one slash.</summary>
    public static string UrlCombine(string url1, string url2) =>
        url1 is "" ? url2 : url2 is "" ? url1 : $"{url1.TrimEnd('/', '\\')}/{url2.TrimStart('/', '\\')}";

    /// <summary>Appends segments with exactly one slash before each; nothing comes of a blank address.</summary>
    public static string? JoinUriSegments(string? uri, params string[] segments) =>
        string.IsNullOrWhiteSpace(uri) ? null : segments.Aggregate(uri, (joined, segment) => $"{joined.TrimEnd('/')}/{segment.TrimStart('/')}");

    /// <summary>The member with this name in any case, or the zero value.</summary>
    public static T TryParseEnum<T>(string? valueToParse) where T : struct, Enum =>
        Enum.TryParse<T>(valueToParse, ignoreCase: true, out var value) ? value : default;
}
