/*
 * Stands in for localization without tables: a key is its own text, and the locale stays invariant
 * whatever is set, so presentations can be made without text sources.
 */
using System.Globalization;
using InstructionsPlatform.Services;

namespace InstructionsPlatform.Tests.Agents;

internal sealed class SilentTexts : ILocalizationService
{
    public void Initialize() { }
    public void AddSource(string tableName) { }
    public void SetCurrentLocale(string localeCode) { }
    public void SetCurrentLocale(CultureInfo culture) { }
    public CultureInfo GetCurrentLocale() => CultureInfo.InvariantCulture;
    public string GetCurrentLocaleCode() => "";
    public string GetString(string key) => key;
    public IReadOnlyList<CultureInfo> GetAllLocales() => [];
}
