namespace App.UI.ScrollViews;

/// <summary>Which part of a long list comes next.</summary>
public readonly record struct Page(int CurrentPage, int Skip, int Take)
{
    public static Page CalculatePage(int alreadyFetched, int maxToFetch, int fetchCount)
    {
        var page = alreadyFetched / fetchCount;
        return new(page, page * fetchCount, Math.Min(fetchCount, maxToFetch - alreadyFetched));
    }
}
