using Analytics.Requests;

namespace Analytics.Payloads;

/// <summary>The parameters of one event. Nothing is stored for missing values and empty texts.</summary>
public sealed class TrackerPayload : AbstractPayload
{
    public TrackerPayload() { }

    /// <summary>Reads back what <see cref="AbstractPayload.ToString"/> wrote.</summary>
    public TrackerPayload(string json) =>
        payload = JsonSerializer.DeSerialize<OrderedDictionary<string, object?>>(json)
            ?? throw new FormatException("The text holds no payload.");

    private TrackerPayload(OrderedDictionary<string, object?> entries) => payload = new(entries);

    public void Add(string? key, object? value)
    {
        if (string.IsNullOrEmpty(key) || value is null or "") return;
        payload[key] = value is AbstractStringEnum text ? text.Value : value;
    }

    /// <summary>Copies the texts of another map, nothing else.</summary>
    public void AddDict(IEnumerable<KeyValuePair<string, object?>>? map)
    {
        if (map is null) return;
        foreach (var (key, value) in map)
            if (value is string) Add(key, value);
    }

    /// <summary>Stores a map as JSON under one of two keys, by whether it goes in base64.</summary>
    public void AddJson(OrderedDictionary<string, object?>? map, bool encodeBase64, string typeEncoded, string typeNotEncoded)
    {
        if (map is not { Count: > 0 }) return;
        var json = JsonSerializer.Serialize(map);
        if (encodeBase64) Add(typeEncoded, Utils.Base64EncodeString(json));
        else Add(typeNotEncoded, json);
    }

    internal TrackerPayload Copy() => new(payload);
}
