using System.Globalization;
using System.Text.Json;
using Engine.Storage;

namespace Engine.Content;

/// <summary>Texts by table, locale and key. They are packaged as TextTables/(table)/(locale).json, each a map from key to text.</summary>
public static class TextTables
{
    private const string Folder = "TextTables", LastResort = "en";

    private static readonly Dictionary<(string Table, string Locale), Dictionary<string, string>?> tables = [];
    private static string[]? locales;

    static TextTables() => StaticState.Cleared += Forget;

    /// <summary>The codes of all locales that have texts.</summary>
    public static IReadOnlyList<string> Locales => locales ??= Directory.Exists(Path.Combine(Folders.Packaged, Folder))
        ? [.. Directory.EnumerateFiles(Path.Combine(Folders.Packaged, Folder), "*.json", SearchOption.AllDirectories)
            .Select(file => Path.GetFileNameWithoutExtension(file)).Distinct().Order(StringComparer.Ordinal)]
        : [];

    public static string Selected { get; set; } = LastResort;

    /// <summary>Returns the locales to search when one lacks a text: its language without the region, then English.</summary>
    public static IReadOnlyList<string> FallbacksOf(string locale)
    {
        var found = new List<string>();
        for (var at = CultureInfo.GetCultureInfo(locale).Parent; at.Name.Length > 0; at = at.Parent) found.Add(at.Name);
        found.Add(LastResort);
        return [.. found.Where(code => code != locale && Locales.Contains(code)).Distinct()];
    }

    /// <summary>Returns the text of exactly this locale; null if the table has none.</summary>
    public static string? Find(string table, string locale, string key)
    {
        if (!tables.TryGetValue((table, locale), out var texts))
            tables[(table, locale)] = texts = Packaged.File($"{Folder}/{table}/{locale}.json") is { } file ? Read(file) : null;
        return texts?.GetValueOrDefault(key);
    }

    internal static void Forget()
    {
        tables.Clear();
        (locales, Selected) = (null, LastResort);
    }

    private static Dictionary<string, string>? Read(string file)
    {
        try { return JsonSerializer.Deserialize<Dictionary<string, string>>(File.ReadAllBytes(file)); }
        catch (Exception error)
        {
            EngineLog.Error(error, file);
            return null;
        }
    }
}
