namespace InstructionsPlatform.Settings;

/// <summary>One object of settings, where it is kept, and what it is when nothing is kept. Readers share the object itself.</summary>
public abstract class SettingsController<T>(IPersistence persistence, Func<T> defaultSettings) where T : class
{
    /// <summary>The settings have been saved.</summary>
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

    /// <summary>Removes what is kept; the object in memory stays.</summary>
    public virtual void Delete() => persistence.Delete(PersistenceKey);

    public void Replace(T settings)
    {
        DataModel = settings;
        Save();
    }
}
