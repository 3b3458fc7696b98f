using System.Globalization;
using Engine;
using Newtonsoft.Json;

namespace Analytics.Requests;

public interface IJsonSerializerBridge
{
    string Serialize(object? data);
    T? DeSerialize<T>(string data);
}

/// <summary>The tracker's way to JSON. The tracker service installs the real one.</summary>
public static class JsonSerializer
{
    private static IJsonSerializerBridge bridge = new DummyJsonSerializerBridge();

    static JsonSerializer() => StaticState.Cleared += static () => SetBridge(null);

    public static void SetBridge(IJsonSerializerBridge? newBridge) => bridge = newBridge ?? new DummyJsonSerializerBridge();
    public static string Serialize(object? data) => bridge.Serialize(data);
    public static T? DeSerialize<T>(string data) => bridge.DeSerialize<T>(data);
}

/// <summary>Takes the place of the real bridge until that is installed; every use throws.</summary>
public sealed class DummyJsonSerializerBridge : IJsonSerializerBridge
{
    public static readonly string ImplementText =
        string.Format(CultureInfo.InvariantCulture, "Please provide a valid implementation of the {0}",
            typeof(IJsonSerializerBridge).FullName);

    public string Serialize(object? data) => throw new NotSupportedException(ImplementText);
    public T? DeSerialize<T>(string data) => throw new NotSupportedException(ImplementText);
}

public sealed class JsonSerializerBridge : IJsonSerializerBridge
{
    // A text that looks like a date stays the text that it was.
    private static readonly JsonSerializerSettings settings = new()
    {
        DateParseHandling = DateParseHandling.None,
        Culture = CultureInfo.InvariantCulture,
    };

    public string Serialize(object? data)
    {
        if (data is null) return "";
        try { return JsonConvert.SerializeObject(data, settings); }
        catch (JsonException)
        {
            EngineLog.Error($"JsonSerialization: Error serializing '{data.GetType().Name}' to JSON string.");
            return "";
        }
    }

    public T? DeSerialize<T>(string data)
    {
        var read = JsonConvert.DeserializeObject<T>(data, settings);
        if (read is null) EngineLog.Error($"JsonSerialization: Error deserializing JSON string to '{typeof(T).Name}'.");
        return read;
    }
}
