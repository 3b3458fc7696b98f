/*
 * Saves, loads and deletes one keychain for each environment as JSON text, under the storage key
 * from ServiceQueries. Credentials is the place it is written to; SavedValues is only read for
 * older copies, which Load moves across. An environment without an entry in ServiceQueries throws
 * KeyNotFoundException, save when all keychains are removed.
 */
using Engine.Storage;
using Foundation.Logging;
using ModelToolkit.Settings;
using Newtonsoft.Json;

namespace ModelToolkit.Ostrel;

/// <summary>The stored keychains, in the protected storage.</summary>
public static class OstrelUtils
{
    public static void RemoveStoredKeychainFromPrefs(ServiceBackend environment, bool all)
    {
        string[] keys = all
            ? [.. OstrelConstants.ServiceQueries.Values.Select(query => query.StorageKey)]
            : [OstrelConstants.ServiceQueries[environment].StorageKey];
        foreach (var key in keys)
        {
            // Both places are emptied, or Load would bring the keychain back from SavedValues.
            Credentials.Delete(key);
            SavedValues.Delete(key);
        }
        SavedValues.Flush();
    }

    internal static void Save(ServiceBackend environment, OrderedDictionary<string, string> keychain) =>
        Credentials.Set(OstrelConstants.ServiceQueries[environment].StorageKey, JsonConvert.SerializeObject(keychain));

    internal static OrderedDictionary<string, string>? Load(ServiceBackend environment)
    {
        var key = OstrelConstants.ServiceQueries[environment].StorageKey;
        try
        {
            if (Credentials.Get(key) is { } stored) return Parse(stored);
            if (!SavedValues.Has(key)) return null;
            // An earlier version kept it among the preferences. The plain copy goes only when the safe one is there.
            var plain = SavedValues.Text(key);
            // Parsing comes before storing, so unreadable text is not copied but goes to the
            // handler below.
            var keychain = Parse(plain);
            Credentials.Set(key, plain);
            if (Credentials.Get(key) == plain)
            {
                SavedValues.Delete(key);
                SavedValues.Flush();
            }
            return keychain;
        }
        catch (JsonException error)
        {
            ZEKOLogger.LogWarning("ModelSDK.OSTREL", $"The stored keychain of {environment} cannot be read: {error.Message}");
            // Without this, the same unreadable text would fail again at each load.
            RemoveStoredKeychainFromPrefs(environment, all: false);
            return null;
        }
    }

    /// <summary>
    /// The JSON text "null" parses without error to null; throwing here lets Load treat it as
    /// unreadable.
    /// </summary>
    private static OrderedDictionary<string, string> Parse(string text) =>
        JsonConvert.DeserializeObject<OrderedDictionary<string, string>>(text) ?? throw new JsonException("It is empty.");
}
