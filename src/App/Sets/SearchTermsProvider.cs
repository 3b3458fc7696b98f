using System.Globalization;
using System.Text;
using App.Data;
using App.ZEKORootFacades;
using Engine.Injection;
using Engine.Time;
using Foundation.Logging;
using ServiceSdk.Localization;

namespace App.Sets;

/// <summary>By which words sets are found, in small letters: their numbers, and their names in the user's language and in English.</summary>
public sealed class SearchTermsProvider(IDataManager dataManager) : IInitialize, IDisposable
{
    private readonly IMoskLogger logger = new MoskLogger<SearchTermsProvider>();
    private OrderedDictionary<string, string> searchTerms = [], searchTermsWithoutIdentifiers = [];

    /// <summary>Leads to the set's number.</summary>
    public IReadOnlyDictionary<string, string> GetSearchTermsWithIdentifiers() => searchTerms;
    public IReadOnlyDictionary<string, string> GetSearchTermsWithoutIdentifiers() => searchTermsWithoutIdentifiers;

    /// <summary>In the form in which names and what is typed are compared: small letters, and a number that was typed in wide signs is that number.</summary>
    public static string Plain(string text) => text.Normalize(NormalizationForm.FormKC).ToLowerInvariant();

    public void Initialize()
    {
        LocalizationManagerFacade.OnLanguageChangedEvent += PrepareSearchTerms;
        var locale = LocalizationManagerFacade.CurrentLocale;
        PrepareSearchTerms(locale);
        // The first search is the slowest by far, for the runtime compiles it then. No key press should wait for that.
        var names = searchTermsWithoutIdentifiers;
        Task.Run(() => new FuzzySkuSearcher(locale).GetBestMatchingSkus(Plain("Mill"), names)).Unawaited();
    }

    public void Dispose() => LocalizationManagerFacade.OnLanguageChangedEvent -= PrepareSearchTerms;

    private void PrepareSearchTerms(Locale locale)
    {
        OrderedDictionary<string, string> all = [], names = [];
        var english = locale.Language == "en" ? null : LocalizationManagerFacade.GetLocaleTerms("en_GB");
        foreach (var set in dataManager.GetMoskContentData().Values.Where(set => !set.IsHidden).OrderBy(set => int.Parse(set.SkuNumber, CultureInfo.InvariantCulture)))
        {
            var key = "MOSK_BI/" + set.MoskCatalogData.LocalizationTag;
            if (!set.IsCollectible) Add(set.ContentIdentifier, set.SkuNumber);
            Add(LocalizationManagerFacade.GetText(key), set.SkuNumber);
            if (english is null) continue;
            if (english.TryGetValue(key, out var name)) Add(name, set.SkuNumber);
            else logger.Error("Missing translation for " + key);
        }
        (searchTerms, searchTermsWithoutIdentifiers) = (all, names);

        // A name that two sets share leads to the lower number.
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
