namespace InstructionsPlatform.Settings;

/// <summary>Keeps whole objects, each under a key of its own.</summary>
public interface IPersistence
{
    /// <summary>With their environments, in the order in which they came.</summary>
    IReadOnlyList<string> GetKeys();
    string GetEnvironment();

    /// <summary>Keys of one environment are unknown in any other.</summary>
    void SetEnvironment(string? environmentIdentifier);
    T? Load<T>(string key) where T : class;
    void Save<T>(string key, T instance) where T : class;
    void Delete(string key);
    void DeleteAll();
    void DeleteEnvironment(string environmentIdentifier);
    void DeleteAllEnvironments();
    void DeleteAllEnvironmentsExcept(string except);

    /// <summary>Those of this environment that begin so.</summary>
    void DeleteAllWith(string identifier);
}

public static class PersistenceFactory
{
    public static IPersistence CreateNoPersistence() => new NoPersistence();
    public static IPersistence CreatePrefsPersistence() => new PrefsPersistence();
}

/// <summary>Forgets everything at once.</summary>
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
