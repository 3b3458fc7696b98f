namespace App.Creations.Scrolling;

/// <summary>A screen whose list is loaded page by page.</summary>
public interface IPaginatedScreen
{
    /// <summary>Returns the identifiers of all posts to show, in their order.</summary>
    IReadOnlyList<string> GetIdsToFetch();
}
