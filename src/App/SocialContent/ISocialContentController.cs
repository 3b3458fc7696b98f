
namespace App.SocialContent;

/// <summary>Fetches the posts that the user has kept.</summary>
public interface IFavouritePosts
{
    event Action<IReadOnlyList<MoskInspirationContentData>?, bool>? OnFavouriteUserPostsUpdated;
    void RequestFavouriteUserPosts(IEnumerable<string> ids);
}

/// <summary>Lists those whom the user has blocked.</summary>
public interface IBlockedUsers
{
    event Action<IReadOnlyList<User>?, bool>? OnBlockedUsersUpdated;

    /// <summary>Does nothing while an earlier request is under way.</summary>
    void RequestBlockedUsers();
}

/// <summary>
/// Fetches what the community shows, one fetch of a kind at a time. Answers go to everybody who listens, not only to who has
/// asked, and may come before the request returns; the flag says whether the service gave one.
/// </summary>
public interface ISocialContentController : IFavouritePosts, IBlockedUsers
{
    event Action<IReadOnlyList<MoskInspirationContentData>?, bool>? OnUserPostsUpdated;
    event Action<MoskInspirationContentData?, bool>? OnWeeklyChallengeUpdated;
    event Action<IReadOnlyList<MoskInspirationContentData>?, bool>? OnWeeklyChallengeUserPostsUpdated;

    /// <summary>The flag: no picture is missing.</summary>
    event Action<IReadOnlyList<UserCreationAndAvatarResponse>, bool>? OnRemoteCreationsAndAvatarsUpdated;

    void RequestUserPosts();
    void RequestWeeklyChallenge();
    void RequestWeeklyChallengeUserPosts();
    void RequestUserCreationsAndAvatars(IEnumerable<UserCreationAndAvatarRequest> requests);
}
