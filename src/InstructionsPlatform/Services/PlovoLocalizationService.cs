using System.Globalization;
using Engine.Content;

namespace InstructionsPlatform.Services;

public sealed class PlovoLocalizationService : ILocalizationService
{
    private const string LastResort = "en";

    private readonly List<string> tables = ["Platform"];

    public void Initialize() { }

    public void AddSource(string tableName)
    {
        if (!tables.Contains(tableName)) tables.Add(tableName);
    }

    public void SetCurrentLocale(string localeCode)
    {
        try { SetCurrentLocale(CultureInfo.GetCultureInfo(localeCode.Replace('_', '-'))); }
        catch (CultureNotFoundException) { SetCurrentLocale(LastResort); }
    }

    public void SetCurrentLocale(CultureInfo culture)
    {
        for (var at = culture; at.Name.Length > 0; at = at.Parent)
            if (Select(at.Name)) return;
        Select(LastResort);
    }

    public CultureInfo GetCurrentLocale() => CultureInfo.GetCultureInfo(TextTables.Selected);
    public string GetCurrentLocaleCode() => TextTables.Selected;

    public string GetString(string key)
    {
        if (Find(TextTables.Selected, key) is { } text) return text;
        foreach (var locale in TextTables.FallbacksOf(TextTables.Selected))
            if (Find(locale, key) is { } instead) return instead;
        return $"No translation found for {key}";
    }

    public IReadOnlyList<CultureInfo> GetAllLocales() => [.. TextTables.Locales.Select(CultureInfo.GetCultureInfo)];

    private string? Find(string locale, string key)
    {
        foreach (var table in tables)
            if (TextTables.Find(table, locale, key) is { } text) return text;
        return null;
    }

    private static bool Select(string locale)
    {
        if (!TextTables.Locales.Contains(locale)) return false;
        TextTables.Selected = locale;
        return true;
    }
}
