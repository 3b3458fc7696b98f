using System.Globalization;

namespace InstructionsPlatform.Services;

/// <summary>The experience's texts in its own language, which may differ from the app's.</summary>
public interface ILocalizationService
{
    void Initialize();

    /// <summary>Adds a table of texts. Tables that were added earlier have priority.</summary>
    void AddSource(string tableName);

    /// <summary>Sets the language. If it is not available, its parent language is used, and finally English.</summary>
    void SetCurrentLocale(string localeCode);
    void SetCurrentLocale(CultureInfo culture);
    CultureInfo GetCurrentLocale();
    string GetCurrentLocaleCode();
    string GetString(string key);
    IReadOnlyList<CultureInfo> GetAllLocales();
}
