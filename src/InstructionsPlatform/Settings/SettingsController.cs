namespace InstructionsPlatform.Settings;

/// <summary>Loads and saves one settings object, with defaults if nothing is stored. All readers share the same object.</summary>
public abstract class SettingsController<T>(IPersistence persistence, Func<T> defaultSettings) where T : class
{
    /// <summary>Raised when the settings have been saved.</summary>
    public event Action<T>? SettingsSaved;

    public T DataModel { get; private set; } = defaultSettings();
    protected IPersistence Persistence => persistence;
    protected abstract string PersistenceKey { get; }

    public virtual void Load() => DataModel = persistence.Load<T>(PersistenceKey) ?? defaultSettings();

    public virtual void Save()
    {
        persistence.Save(PersistenceKey, DataModel);
        SettingsSaved?.Invoke(DataModel);
    }

    /// <summary>Deletes the stored settings; the object in memory is not changed.</summary>
    public virtual void Delete() => persistence.Delete(PersistenceKey);

    public void Replace(T settings)
    {
        DataModel = settings;
        Save();
    }
}
