using System.Globalization;

namespace InstructionsPlatform.Services;

/// <summary>The experience's texts in its own language, which need not be the app's.</summary>
public interface ILocalizationService
{
    void Initialize();

    /// <summary>Looks texts up in this table too, after those already there.</summary>
    void AddSource(string tableName);

    /// <summary>Where the language is missing, its parent is taken, and English at the last.</summary>
    void SetCurrentLocale(string localeCode);
    void SetCurrentLocale(CultureInfo culture);
    CultureInfo GetCurrentLocale();
    string GetCurrentLocaleCode();
    string GetString(string key);
    IReadOnlyList<CultureInfo> GetAllLocales();
}
