using System.Globalization;
using Engine.Devices;

namespace InstructionsPlatform.Loading.Content;

public static class AssetAccessorUtils
{
    /// <summary>The address from which a picture of a story is loaded.</summary>
    public static string InScreenSize(string address) =>
        FixImageResolutionsInUrlParams(address, (int)Device.Pixels.X, (int)Device.Pixels.Y);

    /// <summary>Replaces the picture size in the address and keeps the other parameters.</summary>
    public static string FixImageResolutionsInUrlParams(string address, int width, int height)
    {
        var parts = address.Split('?');
        var queries = DecodeQueryParameters(parts.ElementAtOrDefault(1));
        queries["width"] = width.ToString(CultureInfo.InvariantCulture);
        queries["height"] = height.ToString(CultureInfo.InvariantCulture);
        return $"{parts[0]}?{string.Join('&', queries.Select(static query => $"{query.Key}={query.Value}"))}";
    }

    /// <summary>The parameters by name. The values of a name that occurs several times are joined with commas.</summary>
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
