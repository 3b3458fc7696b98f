using System.Text;
using Engine.Storage;
using Newtonsoft.Json;
using ServiceSdk.Http;

namespace ServiceSdk.Settings;

/// <summary>Keeps the settings in one file of the user's. A damaged one is set aside and counts as missing.</summary>
public sealed class SettingsStorage : ISettingsStorage
{
    private SettingsContainer container = new();

    internal static string FilePath => Path.Combine(Folders.Data, "SettingsStorage.json");

    public void Initialize()
    {
        container = SafeFile.Read(FilePath, static bytes =>
            JsonConvert.DeserializeObject<SettingsContainer>(Encoding.UTF8.GetString(bytes), PrivateSettersContractResolver.Settings)
                ?? throw new JsonException("It is empty.")) ?? new();
        Write();
    }

    public void DeleteAll()
    {
        container = new();
        Write();
    }

    public float GetFloat(string key, float defaultValue) => container.storedFloats.GetValueOrDefault(key, defaultValue);
    public int GetInt(string key, int defaultValue) => container.storedInts.GetValueOrDefault(key, defaultValue);
    public string GetString(string key, string defaultValue) => container.storedStrings.GetValueOrDefault(key) ?? defaultValue;
    public bool GetBool(string key, bool defaultValue) => container.storedBools.GetValueOrDefault(key, defaultValue);

    public void SetFloat(string key, float value) => Set(container.storedFloats, key, value);
    public void SetInt(string key, int value) => Set(container.storedInts, key, value);
    public void SetString(string key, string value) => Set(container.storedStrings, key, value);
    public void SetBool(string key, bool value) => Set(container.storedBools, key, value);

    public void DeleteFloat(string key) => Delete(container.storedFloats, key);
    public void DeleteInt(string key) => Delete(container.storedInts, key);
    public void DeleteString(string key) => Delete(container.storedStrings, key);
    public void DeleteBool(string key) => Delete(container.storedBools, key);

    public bool HasFloat(string key) => container.storedFloats.ContainsKey(key);
    public bool HasInt(string key) => container.storedInts.ContainsKey(key);
    public bool HasString(string key) => container.storedStrings.ContainsKey(key);
    public bool HasBool(string key) => container.storedBools.ContainsKey(key);

    private void Set<T>(Dictionary<string, T> values, string key, T value)
    {
        values[key] = value;
        Write();
    }

    private void Delete<T>(Dictionary<string, T> values, string key)
    {
        values.Remove(key);
        Write();
    }

    private void Write() => SafeFile.TryWrite(FilePath, Encoding.UTF8.GetBytes(JsonConvert.SerializeObject(container, PrivateSettersContractResolver.Settings)));
}

/// <summary>The file's form. Kinds may be missing, but nothing is null.</summary>
internal sealed class SettingsContainer
{
    [JsonProperty(Required = Required.DisallowNull)] public Dictionary<string, string> storedStrings { get; private set; } = [];
    [JsonProperty(Required = Required.DisallowNull)] public Dictionary<string, int> storedInts { get; private set; } = [];
    [JsonProperty(Required = Required.DisallowNull)] public Dictionary<string, float> storedFloats { get; private set; } = [];
    [JsonProperty(Required = Required.DisallowNull)] public Dictionary<string, bool> storedBools { get; private set; } = [];
}
