using Engine;
using Engine.Objects;
using Engine.Storage;
using Engine.Time;
using Newtonsoft.Json;

namespace Analytics.Compliance;

/// <summary>Remembers the last answer to whether tracking is allowed, and when it last changed.</summary>
public abstract class AbstractAppConfigService : Component
{
    private readonly string preferenceKey;
    private CachedData? cachedData;

    protected AbstractAppConfigService() => preferenceKey = "Analytics-AppConfig-" + GetType().Name;

    public event Action<AppConfig>? OnConfigurationChanged;

    /// <summary>Tracking is not allowed until an answer has been stored.</summary>
    public AppConfig Config => GetCachedData().appConfig;
    public DateTime LastSavedUtcDateTime => DateTime.FromBinary(GetCachedData().utcDateTimeBinary);

    public void SetAppConfig(AppConfig newConfig)
    {
        if (newConfig == Config) return;
        cachedData = new(newConfig, Clock.UtcNow.ToBinary());
        SavedValues.Set(preferenceKey, JsonConvert.SerializeObject(cachedData));
        SavedValues.Flush();
        OnConfigurationChanged?.Invoke(newConfig);
    }

    private CachedData GetCachedData()
    {
        if (cachedData is not null) return cachedData;
        try { cachedData = JsonConvert.DeserializeObject<CachedData>(SavedValues.Text(preferenceKey)); }
        catch (JsonException error) { EngineLog.Error(error, this); }
        return cachedData ??= new(default, 0);
    }

    private sealed record CachedData(AppConfig appConfig, long utcDateTimeBinary);
}
