using System.Globalization;
using App.Sets;
using App.Utility.Texts;
using Engine.Time;
using Foundation.Logging;

namespace App.Field.Catalogue;

/// <summary>Selects the sets for one row of the catalogue.</summary>
public interface ISkusFilter
{
    /// <summary>The key of the title's text, or a year; empty for a row without a title.</summary>
    string TitleTerm { get; }

    /// <summary>Returns the matching sets in the same order.</summary>
    IEnumerable<string> Filter(IEnumerable<string> skuNames);
}

public sealed class AllSkusFilter : ISkusFilter
{
    public string TitleTerm => "MOSK_UI/All sets";
    public IEnumerable<string> Filter(IEnumerable<string> skuNames) => skuNames;
}

public sealed class StarterSkusFilter(ContentIndex contents) : ISkusFilter
{
    public string TitleTerm => "MOSK_BI/Starter Courses";
    public IEnumerable<string> Filter(IEnumerable<string> skuNames) =>
        skuNames.Where(contents.IdentifiersOf(static set => set.IsStarterCourse).Contains);
}

public sealed class NewestSkusFilter(ContentIndex contents) : ISkusFilter
{
    public string TitleTerm => "MOSK_BI/Newest Sets";
    public IEnumerable<string> Filter(IEnumerable<string> skuNames) =>
        skuNames.Where(contents.IdentifiersOf(set => contents.IsLatestWave(set.WaveNumber)).Contains);
}

public sealed class SkusByReleaseYearFilter(ContentIndex contents, int year) : ISkusFilter
{
    public string TitleTerm => year.ToString(CultureInfo.InvariantCulture);
    public IEnumerable<string> Filter(IEnumerable<string> skuNames) =>
        skuNames.Where(contents.IdentifiersOf(set => set.ReleaseDate.Year == year).Contains);
}

file static class Records
{
    public static HashSet<string> IdentifiersOf(this ContentIndex contents, Func<MoskContentData, bool> isWanted) =>
        [.. contents.All.Values.Where(isWanted).Select(static set => set.ContentIdentifier)];
}

/// <summary>Finds the sets that contain the text, followed by similar ones. Numbers must match exactly.</summary>
public sealed class SearchTermFilter(string searchTerm, SearchTermsProvider terms) : ISkusFilter
{
    private readonly IMoskLogger logger = new MoskLogger<SearchTermFilter>();

    public string TitleTerm => "";

    public IEnumerable<string> Filter(IEnumerable<string> skuNames)
    {
        logger.Verbose($"Searching for SKUs matching {searchTerm}.");
        var text = SearchTermsProvider.Plain(searchTerm.Trim());
        var exact = terms.GetSearchTermsWithIdentifiers().Where(term => term.Key.Contains(text, StringComparison.Ordinal))
            .Select(static term => term.Value);
        if (text.All(char.IsDigit))
        {
            logger.Verbose("Search Term is a number. Fuzzy Search not possible.");
            return exact;
        }
        return exact.Concat(new FuzzySkuSearcher(LocalizationManagerFacade.CurrentLocale).GetBestMatchingSkus(text,
            terms.GetSearchTermsWithoutIdentifiers())).Distinct();
    }
}

/// <summary>Creates the filters for the catalogue's rows.</summary>
public sealed class SkusFiltersFactory(ContentIndex contents, SearchTermsProvider terms)
{
    private const int BaseYear = 2020;

    /// <summary>The year of the newest sets counts if the device's clock is behind it, or older sets would have no row.</summary>
    public IReadOnlyList<ISkusFilter> Create()
    {
        var newest = contents.All.Values.Where(set => contents.IsLatestWave(set.WaveNumber))
            .Max(static set => set.ReleaseDate.Year);
        var years = Math.Max(Clock.LocalNow.Year, newest) - BaseYear + 1;
        return
        [
            new NewestSkusFilter(contents),
            .. Enumerable.Range(BaseYear, Math.Max(years, 0)).Reverse().Select(year => new SkusByReleaseYearFilter(contents, year)),
        ];
    }

    public ISkusFilter Search(string text) => new SearchTermFilter(text, terms);
}
