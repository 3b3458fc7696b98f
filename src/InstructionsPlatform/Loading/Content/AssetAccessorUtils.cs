using System.Globalization;

namespace InstructionsPlatform.Loading.Content;

public static class AssetAccessorUtils
{
    /// <summary>Asks for a picture in another size; its other wishes stay.</summary>
    public static string FixImageResolutionsInUrlParams(string address, int width, int height)
    {
        var parts = address.Split('?');
        var queries = DecodeQueryParameters(parts.ElementAtOrDefault(1));
        queries["width"] = width.ToString(CultureInfo.InvariantCulture);
        queries["height"] = height.ToString(CultureInfo.InvariantCulture);
        return $"{parts[0]}?{string.Join('&', queries.Select(static query => $"{query.Key}={query.Value}"))}";
    }

    /// <summary>The values of a name that comes more than once are joined with commas.</summary>
    public static OrderedDictionary<string, string> DecodeQueryParameters(string? query)
    {
        var found = new OrderedDictionary<string, string>();
        foreach (var piece in (query ?? "").TrimStart('?').Split(['&', ';'], StringSplitOptions.RemoveEmptyEntries))
        {
            if (piece.Split('=', StringSplitOptions.RemoveEmptyEntries) is not [var name, .. var rest]) continue;
            var value = string.Join('=', rest);
            found[name] = found.TryGetValue(name, out var known) ? $"{known},{value}" : value;
        }
        return found;
    }
}
