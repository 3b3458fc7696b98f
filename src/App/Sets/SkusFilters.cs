using System.Globalization;
using App.Data;
using App.ZEKORootFacades;
using Engine.Time;

namespace App.Sets;

/// <summary>Picks the sets of one row of the catalogue.</summary>
public interface ISkusFilter
{
    /// <summary>A term, or a year; none for a row without a title.</summary>
    string TitleTerm { get; }

    /// <summary>Keeps the order.</summary>
    IEnumerable<string> Filter(IEnumerable<string> skuNames);
}

public sealed class NewestSkusFilter(IDataManager dataManager) : ISkusFilter
{
    public string TitleTerm => "MOSK_BI/Newest Sets";

    public IEnumerable<string> Filter(IEnumerable<string> skuNames) =>
        skuNames.Where(name => dataManager.GetMoskContentDataByContentIdentifier(name) is { } set && dataManager.IsLatestWave(set.WaveNumber));
}

public sealed class SkusByReleaseYearFilter(IDataManager dataManager, int year) : ISkusFilter
{
    public string TitleTerm => year.ToString(CultureInfo.InvariantCulture);

    public IEnumerable<string> Filter(IEnumerable<string> skuNames) =>
        skuNames.Where(name => dataManager.GetMoskContentDataByContentIdentifier(name)?.ReleaseDate.Year == year);
}

/// <summary>First what holds the text, then what is like it. A number must be in it as it is.</summary>
public sealed class SearchTermFilter(string searchTerm, SearchTermsProvider terms) : ISkusFilter
{
    public string TitleTerm => "";

    public IEnumerable<string> Filter(IEnumerable<string> skuNames)
    {
        var text = searchTerm.Trim().ToLowerInvariant();
        var exact = terms.GetSearchTermsWithIdentifiers().Where(term => term.Key.Contains(text, StringComparison.Ordinal)).Select(term => term.Value);
        if (text.All(char.IsDigit)) return exact.Distinct();
        return exact.Concat(new FuzzySearcher(LocalizationManagerFacade.CurrentLocale).GetBestMatchingSkus(text, terms.GetSearchTermsWithoutIdentifiers())).Distinct();
    }
}

/// <summary>The catalogue's rows, and what stands in them.</summary>
public sealed class SkusFiltersFactory(IDataManager dataManager, SearchTermsProvider terms)
{
    private const int BaseYear = 2020, NormalSkuIdentifierCutoff = 71000;

    public IReadOnlyList<ISkusFilter> Create() =>
        [new NewestSkusFilter(dataManager), .. Enumerable.Range(BaseYear, Clock.LocalNow.Year - BaseYear + 1).Reverse().Select(year => new SkusByReleaseYearFilter(dataManager, year))];

    public ISkusFilter Search(string text) => new SearchTermFilter(text, terms);

    /// <summary>Every set, the newest first. Low numbers are not those of ordinary sets.</summary>
    public IReadOnlyList<string> GetContentIdentifiers() =>
    [
        .. dataManager.GetMoskContentData().Values.Where(set => set is { IsHidden: false, IsIdentifierBaseSku: true })
            .Select(set => (Set: set, Number: int.Parse(set.ContentIdentifier, CultureInfo.InvariantCulture)))
            .OrderByDescending(set => set.Set.WaveNumber).ThenBy(set => set.Number <= NormalSkuIdentifierCutoff).ThenBy(set => set.Number).Select(set => set.Set.ContentIdentifier),
    ];
}
