using System.Globalization;
using System.Text.Json;

namespace Engine.Storage;

/// <summary>The user's preferences: short texts and whole numbers by key. They are written by <see cref="Flush"/> and at the end.</summary>
public static class SavedValues
{
    private static readonly Lock gate = new();
    private static SortedDictionary<string, string>? values;
    private static bool changed;

    private static string File => Path.Combine(Folders.User, "preferences.json");

    public static bool Has(string key)
    {
        lock (gate) return Values().ContainsKey(key);
    }

    public static string Text(string key, string missing = "")
    {
        lock (gate) return Values().GetValueOrDefault(key, missing);
    }

    public static int Number(string key, int missing = 0) =>
        int.TryParse(Text(key), NumberStyles.AllowLeadingSign, CultureInfo.InvariantCulture, out var number) ? number : missing;

    public static void Set(string key, int number) => Set(key, number.ToString(CultureInfo.InvariantCulture));

    public static void Set(string key, string text)
    {
        lock (gate)
        {
            if (Values().TryGetValue(key, out var old) && old == text) return;
            Values()[key] = text;
            changed = true;
        }
    }

    public static void Delete(string key)
    {
        lock (gate) changed |= Values().Remove(key);
    }

    public static void DeleteAll()
    {
        lock (gate)
        {
            changed |= Values().Count > 0;
            Values().Clear();
        }
    }

    public static void Flush()
    {
        lock (gate)
        {
            if (!changed) return;
            SafeFile.Write(File, JsonSerializer.SerializeToUtf8Bytes(values));
            changed = false;
        }
    }

    /// <summary>Reads anew at the next question, from wherever the user's folder is then.</summary>
    internal static void Forget()
    {
        lock (gate) (values, changed) = (null, false);
    }

    private static SortedDictionary<string, string> Values() => values ??= new(
        SafeFile.Read(File, static bytes => JsonSerializer.Deserialize<Dictionary<string, string>>(bytes)!) ?? [], StringComparer.Ordinal);
}
