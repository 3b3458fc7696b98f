using Engine;
using Engine.Content;
using Engine.Storage;
using Microsoft.AspNetCore.Http;
using Newtonsoft.Json;

namespace LocalServices.Pages;

/// <summary>The services' own texts in the language that a visitor reads, or in English.</summary>
internal sealed class PageTexts
{
    private const string Standard = "en-GB", Parameter = "ui_locales";
    [OutlivesRun("texts do not change")]
    private static readonly Dictionary<string, PageTexts> known = [];

    private readonly Dictionary<string, string> texts;
    private readonly PageTexts? fallback;

    private PageTexts(string locale)
    {
        Locale = locale;
        texts = Packaged.Read($"DefaultLocalizedTexts/{locale}/service-pages", JsonConvert.DeserializeObject<Dictionary<string, string>>)
            ?? [];
        fallback = locale == Standard ? null : For(Standard);
    }

    public string Locale { get; }

    public string this[string term] => texts.GetValueOrDefault("Service/" + term) ?? fallback?[term]
        ?? throw new KeyNotFoundException($"The services have no text {term}.");

    /// <summary>With a name in the text's "[$]".</summary>
    public string this[string term, string name] => this[term].Replace("[$]", name, StringComparison.Ordinal);

    /// <summary>For the app's language, if it has put that into the page's address, or else for the browser's.</summary>
    public static PageTexts For(HttpRequest http) => For($"{http.Query[Parameter]},{http.Headers.AcceptLanguage}");

    /// <summary>The address of a page, which then speaks this language too.</summary>
    public string Lead(string address) => Page.AddressWith(address, (Parameter, Locale));

    /// <summary>For the first of the wanted languages that there is: "de-DE, en;q=0.8".</summary>
    public static PageTexts For(string? wanted)
    {
        lock (known)
        {
            var locale = (wanted ?? "").Split(',', ' ').Select(part => part.Split(';')[0].Trim()).Select(Find)
                .FirstOrDefault(found => found is not null) ?? Standard;
            if (!known.TryGetValue(locale, out var texts)) known[locale] = texts = new(locale);
            return texts;
        }
    }

    private static string? Find(string wanted) => wanted.Length < 2 ? null : Directory
        .EnumerateDirectories(Path.Combine(Folders.Packaged, "DefaultLocalizedTexts")).Select(folder => Path.GetFileName(folder))
        .OrderByDescending(locale => locale.Equals(wanted, StringComparison.OrdinalIgnoreCase))
        .FirstOrDefault(locale => locale.Split('-')[0].Equals(wanted.Split('-')[0], StringComparison.OrdinalIgnoreCase));
}
