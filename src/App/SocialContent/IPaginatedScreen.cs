namespace App.SocialContent;

/// <summary>A screen whose list is fetched page by page.</summary>
public interface IPaginatedScreen
{
    /// <summary>Every post that it wants to show, in their order.</summary>
    IReadOnlyList<string> GetIdsToFetch();
}
