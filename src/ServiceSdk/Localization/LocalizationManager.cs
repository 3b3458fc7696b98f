using Engine.Storage;
using Foundation.Logging;
using Newtonsoft.Json;

namespace ServiceSdk.Localization;

/// <summary>
/// The texts that people read, by term, in the language that they chose. Each language has a folder with one file for
/// each feature, so that nobody has to share one.
/// </summary>
public sealed class LocalizationManager
{
    private static readonly ILog log = LogManager.GetLogger<LocalizationManager>();

    private readonly Dictionary<string, IReadOnlyDictionary<string, string>> terms = [];
    private readonly Locale fallback;

    /// <param name="supported">In the order in which they are offered; the first stands in where another has no text.</param>
    /// <param name="selected">The locale chosen earlier, if any.</param>
    public LocalizationManager(IEnumerable<string> supported, string selected = "")
    {
        SupportedLocales = [.. supported.Select(Locale.Parse)];
        if (SupportedLocales.Count == 0) throw new ArgumentException("No supported locales have been found.");
        fallback = SupportedLocales[0];
        CurrentLocale = selected is "" ? fallback : GetLocale(selected);
    }

    /// <summary>Called with the new one.</summary>
    public event Action<Locale>? LanguageChanged;

    public IReadOnlyList<Locale> SupportedLocales { get; }
    public Locale CurrentLocale { get; private set; }

    public void ChangeLanguage(Locale locale)
    {
        if (locale == CurrentLocale) return;
        CurrentLocale = locale;
        LanguageChanged?.Invoke(locale);
    }

    /// <summary>The supported locale that comes closest: this one, else one of the same region, else the first.</summary>
    public Locale GetLocale(string code)
    {
        var wanted = code.Replace('-', '_');
        foreach (var locale in SupportedLocales)
            if (locale.FullLocale.Equals(wanted, StringComparison.OrdinalIgnoreCase)) return locale;
        var region = wanted[(wanted.LastIndexOf('_') + 1)..].ToUpperInvariant();
        foreach (var locale in SupportedLocales)
        {
            if (locale.Region != region) continue;
            log.Warn($"Locale '{code}' not found. Using {locale} instead.");
            return locale;
        }
        log.Warn($"Locale '{code}' not found and no other languages for this region has been found. Using fallback locale {fallback} instead.");
        return fallback;
    }

    /// <summary>The term's text in the current language, else in the first one, else nothing.</summary>
    public string GetText(string term) =>
        Find(term, CurrentLocale) is { Length: > 0 } text ? text : Find(term, fallback) ?? "";

    /// <summary>All texts of a language by term.</summary>
    public IReadOnlyDictionary<string, string> GetLocaleTerms(string locale)
    {
        var folder = locale.Replace('_', '-');
        if (!terms.TryGetValue(folder, out var known)) terms[folder] = known = Read(folder);
        return known;
    }

    private string? Find(string term, Locale locale) => GetLocaleTerms(locale.ContentLocale).GetValueOrDefault(term);

    private static Dictionary<string, string> Read(string locale)
    {
        var all = new Dictionary<string, string>(StringComparer.Ordinal);
        var folder = Folders.Inside(Folders.Packaged, Path.Combine("DefaultLocalizedTexts", locale));
        if (!Directory.Exists(folder)) return all;
        foreach (var file in Directory.EnumerateFiles(folder, "*.json"))
        {
            try
            {
                foreach (var (term, text) in JsonConvert.DeserializeObject<Dictionary<string, string>>(File.ReadAllText(file)) ?? []) all[term] = text;
            }
            catch (JsonException error) { log.Error($"The texts of {file} cannot be read.", error); }
        }
        return all;
    }
}
