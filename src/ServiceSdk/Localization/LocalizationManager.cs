using Engine.Content;
using Engine.Storage;
using Foundation.Logging;
using Newtonsoft.Json;
using ServiceSdk.Settings;

namespace ServiceSdk.Localization;

/// <summary>
/// The texts that people read, by term, in the language that they chose. Each language has a folder with one file for each
/// feature, so that features can be changed independently.
/// </summary>
public sealed class LocalizationManager
{
    private static readonly ILog log = LogManager.GetLogger<LocalizationManager>();

    private const string SelectedKey = "SelectedLocale";

    private readonly Dictionary<string, IReadOnlyDictionary<string, string>> terms = [];
    private readonly ISettingsStorage? storage;
    private readonly Locale fallback;

    /// <param name="supported">The languages in the order in which they are offered.</param>
    /// <param name="wished">The language for a user who has not chosen yet; empty for the fallback.</param>
    /// <param name="fallback">The language for terms without a text in the current one; empty for the first.</param>
    /// <param name="storage">Remembers the user's choice.</param>
    public LocalizationManager(IEnumerable<string> supported, string wished = "", string fallback = "", ISettingsStorage? storage = null)
    {
        SupportedLocales = [.. supported.Select(Locale.Parse)];
        if (SupportedLocales.Count == 0)
        {
            log.Error("No supported locales have been found. Please run the setup first.");
            SupportedLocales = [new("en", "GB")];
        }
        this.storage = storage;
        this.fallback = Supported(fallback) ?? SupportedLocales[0];
        CurrentLocale = Supported(storage?.GetString(SelectedKey, "") ?? "") ?? Speaking(wished)
            ?? (wished is "" ? this.fallback : GetLocale(wished));
    }

    /// <summary>Called with the new language.</summary>
    public event Action<Locale>? LanguageChanged;

    public IReadOnlyList<Locale> SupportedLocales { get; }
    public Locale CurrentLocale { get; private set; }

    public void ChangeLanguage(Locale locale)
    {
        if (locale == CurrentLocale) return;
        CurrentLocale = locale;
        storage?.SetString(SelectedKey, locale.FullLocale.ToLowerInvariant());
        LanguageChanged?.Invoke(locale);
    }

    /// <summary>The supported locale that comes closest: this one, else one of the same region, else the first.</summary>
    public Locale GetLocale(string code)
    {
        if (Supported(code) is { } exact) return exact;
        var region = code[(code.LastIndexOfAny(['_', '-']) + 1)..].ToUpperInvariant();
        foreach (var locale in SupportedLocales)
        {
            if (locale.Region != region) continue;
            log.Warn($"Locale '{code}' not found. Using {locale.FullLocale} instead.");
            return locale;
        }
        log.Warn($"Locale '{code}' not found and no other languages for this region has been found. " +
            $"Using fallback locale {fallback.FullLocale} instead.");
        return fallback;
    }

    /// <summary>The term's text in the current language, else in the fallback, else an empty one.</summary>
    public string GetText(string term) =>
        Find(term, CurrentLocale) is { Length: > 0 } text ? text : Find(term, fallback) ?? "";

    /// <summary>All texts of a language by term.</summary>
    public IReadOnlyDictionary<string, string> GetLocaleTerms(string locale)
    {
        var folder = locale.Replace('_', '-');
        if (!terms.TryGetValue(folder, out var known)) terms[folder] = known = Read(folder);
        return known;
    }

    private Locale? Supported(string code)
    {
        var wanted = code.Replace('-', '_');
        foreach (var locale in SupportedLocales)
            if (locale.FullLocale.Equals(wanted, StringComparison.OrdinalIgnoreCase)) return locale;
        return null;
    }

    /// <summary>Finds the language whatever the region, so that a user from Austria gets German at the first start.</summary>
    private Locale? Speaking(string code)
    {
        if (Supported(code) is { } exact) return exact;
        var language = code.Split('-', '_')[0];
        foreach (var locale in SupportedLocales)
            if (locale.Language.Equals(language, StringComparison.OrdinalIgnoreCase)) return locale;
        return null;
    }

    private string? Find(string term, Locale locale) => GetLocaleTerms(locale.ContentLocale).GetValueOrDefault(term);

    private static Dictionary<string, string> Read(string locale)
    {
        var all = new Dictionary<string, string>(StringComparer.Ordinal);
        foreach (var name in NamesOf(locale))
            foreach (var (term, text) in Packaged.Read(name, JsonConvert.DeserializeObject<Dictionary<string, string>>) ?? [])
                all[term] = text;
        return all;
    }

    /// <summary>
    /// The language's files, with those that are missing: most other languages have them. First come the app's own, then those of the sets.
    /// </summary>
    private static IEnumerable<string> NamesOf(string locale)
    {
        const string folder = "DefaultLocalizedTexts/", ofSets = "/texts/";
        if (!Directory.Exists(Folders.Inside(Folders.Packaged, folder + locale))) return [];
        var files = new Dictionary<string, HashSet<string>>(StringComparer.OrdinalIgnoreCase);
        var locales = new HashSet<string>(StringComparer.OrdinalIgnoreCase);
        foreach (var name in Packaged.Names)
        {
            var start = name.StartsWith(folder, StringComparison.Ordinal) ? folder.Length
                : name.IndexOf(ofSets, StringComparison.Ordinal) is >= 0 and var at ? at + ofSets.Length
                : -1;
            if (start < 0) continue;
            var end = name.IndexOf('/', start) is >= 0 and var slash ? slash : name.Length;
            var inThis = name[..start] + locale + name[end..];
            if (!files.TryGetValue(inThis, out var known)) files[inThis] = known = new(StringComparer.OrdinalIgnoreCase);
            known.Add(name[start..end]);
            locales.Add(name[start..end]);
        }
        return files.Where(file => file.Value.Contains(locale) || file.Value.Count > locales.Count / 2)
            .Select(static file => file.Key).OrderByDescending(name => name.StartsWith(folder, StringComparison.Ordinal));
    }
}
