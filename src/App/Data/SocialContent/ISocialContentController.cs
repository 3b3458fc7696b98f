namespace App.Data.SocialContent;

/// <summary>
/// Fetches what the community shows. Answers go to everybody who listens, not only to who has asked; the flag says
/// whether the service gave one.
/// </summary>
public interface ISocialContentController
{
    event Action<IReadOnlyList<MoskInspirationContentData>?, bool>? OnFavouriteUserPostsUpdated;

    /// <summary>With those whom the user has blocked.</summary>
    event Action<IReadOnlyList<User>?, bool>? OnBlockedUsersUpdated;

    void RequestFavouriteUserPosts(IEnumerable<string> ids);

    /// <summary>Does nothing while an earlier request is under way.</summary>
    void RequestBlockedUsers();
}
