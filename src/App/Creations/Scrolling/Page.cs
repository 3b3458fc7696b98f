namespace App.Creations.Scrolling;

/// <summary>The part of a long list that is fetched next.</summary>
public readonly record struct Page(int CurrentPage, int Skip, int Take)
{
    public static Page CalculatePage(int alreadyFetched, int maxToFetch, int fetchCount)
    {
        var page = alreadyFetched / fetchCount;
        return new(page, page * fetchCount, Math.Min(fetchCount, maxToFetch - alreadyFetched));
    }
}
