using System.Globalization;
using System.Text;
using App.Sets;
using App.Utility.Texts;
using Engine.Injection;
using Engine.Time;
using Foundation.Logging;
using ServiceSdk.Localization;

namespace App.Field.Catalogue;

/// <summary>
/// Provides the search terms for all sets in lower case: their numbers, and their names in the user's language and in
/// English.
/// </summary>
public sealed class SearchTermsProvider(ContentIndex contents) : IInitialize, IDisposable
{
    private readonly IMoskLogger logger = new MoskLogger<SearchTermsProvider>();
    private OrderedDictionary<string, string> searchTerms = [], searchTermsWithoutIdentifiers = [];

    /// <summary>Returns the set's number for each search term, including numbers.</summary>
    public IReadOnlyDictionary<string, string> GetSearchTermsWithIdentifiers() => searchTerms;
    public IReadOnlyDictionary<string, string> GetSearchTermsWithoutIdentifiers() => searchTermsWithoutIdentifiers;

    /// <summary>Normalizes names and search texts for comparison: to lower case, and full-width characters to ordinary ones.</summary>
    public static string Plain(string text) => text.Normalize(NormalizationForm.FormKC).ToLowerInvariant();

    public void Initialize()
    {
        LocalizationManagerFacade.OnLanguageChangedEvent += PrepareSearchTerms;
        var locale = LocalizationManagerFacade.CurrentLocale;
        PrepareSearchTerms(locale);
        // The first search is by far the slowest, because the runtime compiles the code then. It is done here so that no key press is
        // delayed.
        var names = searchTermsWithoutIdentifiers;
        Task.Run(() => new FuzzySkuSearcher(locale).GetBestMatchingSkus(Plain("Mill"), names)).Unawaited();
    }

    public void Dispose() => LocalizationManagerFacade.OnLanguageChangedEvent -= PrepareSearchTerms;

    private void PrepareSearchTerms(Locale locale)
    {
        OrderedDictionary<string, string> all = [], names = [];
        var english = locale.Language == "en" ? null : LocalizationManagerFacade.GetLocaleTerms("en_GB");
        foreach (var set in contents.All.Values.Where(set => !set.IsHidden)
            .OrderBy(set => int.Parse(set.SkuNumber, CultureInfo.InvariantCulture)))
        {
            var key = "MOSK_BI/" + set.MoskCatalogData.LocalizationTag;
            if (!set.IsCollectible) Add(set.ContentIdentifier, set.SkuNumber);
            Add(LocalizationManagerFacade.GetText(key), set.SkuNumber);
            if (english is null) continue;
            if (english.TryGetValue(key, out var name)) Add(name, set.SkuNumber);
            else logger.Error("Missing translation for " + key);
        }
        (searchTerms, searchTermsWithoutIdentifiers) = (all, names);

        // If two sets have the same name, it leads to the lower number.
        void Add(string text, string skuNumber)
        {
            var term = Plain(text);
            if (term is "") return;
            all.TryAdd(term, skuNumber);
            if (term != skuNumber) names.TryAdd(term, skuNumber);
        }
    }
}

internal sealed class SearchTermsInstaller : Installer
{
    public override void InstallBindings()
    {
        Bind<SearchTermsProvider>().ToSelfAndInterfaces();
        Bind<SkusFiltersFactory>();
        Bind<CatalogDataProvider>();
    }
}
