namespace ServiceSdk.Http;

/// <summary>Names and values in the order in which they were added: new() { ["format"] = "json" }.</summary>
public sealed class Pairs : OrderedDictionary<string, string>
{
    /// <summary>As in queries and forms.</summary>
    public string Encode() => string.Join('&', this.Select(pair => $"{Uri.EscapeDataString(pair.Key)}={Uri.EscapeDataString(pair.Value)}"));

    /// <summary>Reads what <see cref="Encode"/> writes. A name without a value is there too; of equal names the first counts.</summary>
    public static Pairs Decode(string text)
    {
        var pairs = new Pairs();
        foreach (var pair in text.Split('&', StringSplitOptions.RemoveEmptyEntries))
        {
            var parts = pair.Split('=', count: 2); // values may have the sign in them
            pairs.TryAdd(Plain(parts[0]), parts.Length > 1 ? Plain(parts[1]) : "");
        }
        return pairs;

        static string Plain(string part) => Uri.UnescapeDataString(part.Replace('+', ' '));
    }
}
