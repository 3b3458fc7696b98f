using Engine.Storage;
using Foundation.Text;
using Newtonsoft.Json;
using ServiceSdk.Http;

namespace ServiceSdk.Settings;

/// <summary>Keeps the settings in one file of the user's. A damaged one is set aside and counts as missing.</summary>
public sealed class SettingsStorage : ISettingsStorage
{
    private readonly SettingsFile file = new();

    internal static string FilePath => Path.Combine(Folders.Data, "SettingsStorage.json");

    private SettingsContainer Container => file.Content;

    public void Initialize()
    {
        file.Load();
        file.Save();
    }

    public void DeleteAll() => Change(static container =>
    {
        container.storedStrings.Clear();
        container.storedInts.Clear();
        container.storedFloats.Clear();
        container.storedBools.Clear();
    });

    public float GetFloat(string key, float defaultValue) => Container.storedFloats.GetValueOrDefault(key, defaultValue);
    public int GetInt(string key, int defaultValue) => Container.storedInts.GetValueOrDefault(key, defaultValue);
    public string GetString(string key, string defaultValue) => Container.storedStrings.GetValueOrDefault(key) ?? defaultValue;
    public bool GetBool(string key, bool defaultValue) => Container.storedBools.GetValueOrDefault(key, defaultValue);

    public void SetFloat(string key, float value) => Change(container => container.storedFloats[key] = value);
    public void SetInt(string key, int value) => Change(container => container.storedInts[key] = value);
    public void SetString(string key, string value) => Change(container => container.storedStrings[key] = value);
    public void SetBool(string key, bool value) => Change(container => container.storedBools[key] = value);

    public void DeleteFloat(string key) => Change(container => container.storedFloats.Remove(key));
    public void DeleteInt(string key) => Change(container => container.storedInts.Remove(key));
    public void DeleteString(string key) => Change(container => container.storedStrings.Remove(key));
    public void DeleteBool(string key) => Change(container => container.storedBools.Remove(key));

    public bool HasFloat(string key) => Container.storedFloats.ContainsKey(key);
    public bool HasInt(string key) => Container.storedInts.ContainsKey(key);
    public bool HasString(string key) => Container.storedStrings.ContainsKey(key);
    public bool HasBool(string key) => Container.storedBools.ContainsKey(key);

    private void Change(Action<SettingsContainer> change)
    {
        file.Change(change);
        file.Save();
    }

    private sealed class SettingsFile : KeptFile<SettingsContainer>
    {
        private LaterSave? later;

        protected override string Place => FilePath;

        protected override SettingsContainer Read() =>
            JsonConvert.DeserializeObject<SettingsContainer>(File.ReadAllText(Place), PrivateSettersContractResolver.Settings)
                ?? throw new JsonException("It is empty.");

        protected override bool HasDamagedNames(string file, string copy) =>
            DamagedNames.AreIn<SettingsContainer>(file, copy, PrivateSettersContractResolver.Settings);

        protected override void HasMissed() => (later ??= new(SaveWaiting)).Ask();

        protected override void Write(SettingsContainer content) =>
            SafeFile.Write(Place, JsonConvert.SerializeObject(content, PrivateSettersContractResolver.Settings));
    }
}

/// <summary>The file's form. Kinds may be missing, but nothing is null.</summary>
internal sealed class SettingsContainer
{
    [JsonProperty(Required = Required.DisallowNull)] public Dictionary<string, string> storedStrings { get; private set; } = [];
    [JsonProperty(Required = Required.DisallowNull)] public Dictionary<string, int> storedInts { get; private set; } = [];
    [JsonProperty(Required = Required.DisallowNull)] public Dictionary<string, float> storedFloats { get; private set; } = [];
    [JsonProperty(Required = Required.DisallowNull)] public Dictionary<string, bool> storedBools { get; private set; } = [];
}
