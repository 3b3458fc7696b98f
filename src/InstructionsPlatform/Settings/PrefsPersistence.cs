/*
 * Stores each object under a name made of environment and identifier, and keeps a list of these
 * keys that is itself stored as the index. The constructor brings the list in line with the saved
 * values. After that, Load and Save go through Resolve, which enters unknown keys, and the
 * deleting methods go through one private Delete, which removes values and entries together.
 */
using Engine;
using Engine.Storage;
using ModelToolkit.Utilities;

namespace InstructionsPlatform.Settings;

/// <summary>
/// Stores objects in the user's preferences. A separate index lists the keys. Keys that are missing in it, for example because it is
/// damaged, are added again, and keys without an object are removed.
/// </summary>
public sealed class PrefsPersistence : IPersistence
{
    private const string Keys = "Keys", FirstEnvironment = "Default";

    private static string defaultEnvironment = FirstEnvironment;

    private readonly List<Key> keys;
    /// <summary>
    /// Copied when the instance is created, so a later change of the default reaches it only
    /// through SetEnvironment with null or an empty name.
    /// </summary>
    private string environment = defaultEnvironment;

    static PrefsPersistence() => StaticState.Cleared += static () => defaultEnvironment = FirstEnvironment;

    public PrefsPersistence()
    {
        keys = PrefsSerializer.Load<List<Key?>>(Keys)?.OfType<Key>()
            .Where(static key => key.Environment is not null && key.Identifier is not null).ToList() ?? [];
        // With the environment "Default", the saved name "Default_PlatformUserSettings" gives the
        // identifier "PlatformUserSettings". Only names of this environment are recovered.
        var prefix = environment + "_";
        var stored = SavedValues.Keys.Where(name => name.StartsWith(prefix, StringComparison.Ordinal));
        // Except compares keys by value and skips those already listed. ToList completes the
        // query, which reads the list, before AddRange changes it.
        keys.AddRange(stored.Select(name => new Key(environment, name[prefix.Length..])).Except(keys).ToList());
        if (keys.RemoveAll(static key => !SavedValues.Has(key.Name)) > 0) SaveIndex();
    }

    /// <summary>
    /// Gives a host its own objects, beside those that others have stored under the same keys. Applies to later instances.
    /// </summary>
    public static void SetDefaultEnvironment(string environmentIdentifier) => defaultEnvironment = environmentIdentifier;

    public IReadOnlyList<string> GetKeys() => [.. keys.Select(static key => key.Name)];
    public string GetEnvironment() => environment;

    /// <summary>
    /// Trailing underscores are cut because Name adds its own: "Kids_" and "Kids" both lead to
    /// names such as "Kids_x".
    /// </summary>
    public void SetEnvironment(string? environmentIdentifier) =>
        environment = string.IsNullOrEmpty(environmentIdentifier) ? defaultEnvironment : environmentIdentifier.TrimEnd('_');

    public T? Load<T>(string key) where T : class => PrefsSerializer.Load<T>(Resolve(key).Name);
    public void Save<T>(string key, T instance) where T : class => PrefsSerializer.Save(Resolve(key).Name, instance);
    public void Delete(string key) => Delete(new Key(environment, key).Equals);
    public void DeleteAll() => Delete(static _ => true);
    public void DeleteEnvironment(string environmentIdentifier) => Delete(key => key.Environment == environmentIdentifier);
    public void DeleteAllEnvironments() => DeleteAllEnvironmentsExcept("");
    public void DeleteAllEnvironmentsExcept(string except) => Delete(key => key.Environment != except);
    public void DeleteAllWith(string identifier) =>
        Delete(key => key.Environment == environment && key.Identifier.StartsWith(identifier, StringComparison.Ordinal));

    private void Delete(Predicate<Key> isMeant)
    {
        // The values go first, because the list is what tells which names to delete.
        foreach (var key in keys.FindAll(isMeant)) SavedValues.Delete(key.Name);
        keys.RemoveAll(isMeant);
        SaveIndex();
    }

    private Key Resolve(string identifier)
    {
        // Load comes here too, so asking for an unknown key also enters it; the next constructor
        // drops it if no value was saved by then.
        var key = new Key(environment, identifier);
        if (keys.Contains(key)) return key;
        keys.Add(key);
        SaveIndex();
        return key;
    }

    private void SaveIndex() => PrefsSerializer.Save(Keys, keys);

    /// <summary>
    /// A record, because Contains, Except and Delete depend on equality by value.
    /// </summary>
    private sealed record Key(string Environment, string Identifier)
    {
        [Newtonsoft.Json.JsonIgnore] public string Name => $"{Environment}_{Identifier}";
    }
}
