using System.Globalization;
using System.Text;
using System.Text.Json;

namespace Engine.Storage;

/// <summary>The user's preferences: short texts and whole numbers by key. They are written by <see cref="Flush"/> and at the end.</summary>
public static class SavedValues
{
    private static readonly Lock gate = new();
    private static readonly JsonSerializerOptions oneLineEach = new() { WriteIndented = true };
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
            changed = !SafeFile.TryWrite(File, JsonSerializer.SerializeToUtf8Bytes(values, oneLineEach));
        }
    }

    /// <summary>Reads anew at the next question, from wherever the user's folder is then.</summary>
    internal static void Forget()
    {
        lock (gate) (values, changed) = (null, false);
    }

    private static SortedDictionary<string, string> Values() => values ??= new(SafeFile.Read(File, Parse) ?? [], StringComparer.Ordinal);

    private static Dictionary<string, string> Parse(byte[] bytes)
    {
        try { return JsonSerializer.Deserialize<Dictionary<string, string>>(bytes)!; }
        catch (JsonException error)
        {
            SafeFile.SetAside(File, error);
            changed = true;
            return Salvage(Encoding.UTF8.GetString(bytes));
        }
    }

    /// <summary>Each entry stands on a line of its own, so that damage costs only what it touches.</summary>
    private static Dictionary<string, string> Salvage(string text)
    {
        var found = new Dictionary<string, string>();
        foreach (var line in text.Split('\n'))
        {
            try
            {
                foreach (var (key, value) in JsonSerializer.Deserialize<Dictionary<string, string>>($"{{{line.TrimEnd().TrimEnd(',')}}}")!) found[key] = value;
            }
            catch (JsonException) { } // a brace, or the damage
        }
        return found;
    }
}
