using Engine.Storage;
using Foundation.Logging;
using Foundation.Text;
using Newtonsoft.Json;

namespace ModelToolkit.Utilities;

/// <summary>Whole objects in the user's preferences. What cannot be read is removed, and costs only itself.</summary>
public static class PrefsSerializer
{
    public static T? Load<T>(string key)
    {
        if (SavedValues.TextOfCopy(key) is { } copy) TakeIfDamaged<T>(key, copy);
        T? loaded = default;
        Read(key, text => loaded = JsonConvert.DeserializeObject<T>(text));
        return loaded;
    }

    /// <summary>Fills in what the stored text names and leaves the rest as it is; false if there is nothing to read.</summary>
    public static bool PopulateObject(string key, object obj) => Read(key, text => JsonConvert.PopulateObject(text, obj));

    public static void Save<T>(string key, T obj)
    {
        SavedValues.Set(key, JsonConvert.SerializeObject(obj));
        SavedValues.Flush();
    }

    private static void TakeIfDamaged<T>(string key, string copy)
    {
        try
        {
            if (SavedValues.Has(key) && DamagedNames.AreIn<T>(SavedValues.Text(key), copy)) SavedValues.Set(key, copy);
        }
        catch (JsonException) { } // one of both cannot be read at all
    }

    private static bool Read(string key, Action<string> read)
    {
        if (!SavedValues.Has(key)) return false;
        try
        {
            read(SavedValues.Text(key));
            return true;
        }
        catch (Exception error)
        {
            SavedValues.Delete(key);
            ZEKOLogger.LogWarning(ModelSDKLogCategories.PrefsSerializer, $"PrefsXmlSerializer exception '{error}'");
            return false;
        }
    }
}
