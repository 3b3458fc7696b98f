namespace InstructionsPlatform.Settings;

/// <summary>Stores whole objects, each under its own key.</summary>
public interface IPersistence
{
    /// <summary>Returns the keys with their environments, in the order in which they were added.</summary>
    IReadOnlyList<string> GetKeys();
    string GetEnvironment();

    /// <summary>Selects the environment. Each environment has its own keys.</summary>
    void SetEnvironment(string? environmentIdentifier);
    T? Load<T>(string key) where T : class;
    void Save<T>(string key, T instance) where T : class;
    void Delete(string key);
    void DeleteAll();
    void DeleteEnvironment(string environmentIdentifier);
    void DeleteAllEnvironments();
    void DeleteAllEnvironmentsExcept(string except);

    /// <summary>Deletes the keys of the current environment that start with <paramref name="identifier"/>.</summary>
    void DeleteAllWith(string identifier);
}

public static class PersistenceFactory
{
    public static IPersistence CreateNoPersistence() => new NoPersistence();
    public static IPersistence CreatePrefsPersistence() => new PrefsPersistence();
}

/// <summary>Stores nothing.</summary>
public sealed class NoPersistence : IPersistence
{
    public IReadOnlyList<string> GetKeys() => [];
    public string GetEnvironment() => "";
    public void SetEnvironment(string? environmentIdentifier) { }
    public T? Load<T>(string key) where T : class => null;
    public void Save<T>(string key, T instance) where T : class { }
    public void Delete(string key) { }
    public void DeleteAll() { }
    public void DeleteEnvironment(string environmentIdentifier) { }
    public void DeleteAllEnvironments() { }
    public void DeleteAllEnvironmentsExcept(string except) { }
    public void DeleteAllWith(string identifier) { }
}
