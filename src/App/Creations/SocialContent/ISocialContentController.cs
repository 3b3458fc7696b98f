namespace App.Creations.SocialContent;

/// <summary>Loads the user's favourite posts.</summary>
public interface IFavouritePosts
{
    event Action<IReadOnlyList<MoskInspirationContentData>?, bool>? OnFavouriteUserPostsUpdated;

    /// <param name="later">
    /// The posts of the next pages. If the service does not respond, those of them that are on the device take the places of missing ones.
    /// </param>
    void RequestFavouriteUserPosts(IEnumerable<string> ids, IEnumerable<string> later);
}

/// <summary>Loads the users whom the user has blocked.</summary>
public interface IBlockedUsers
{
    event Action<IReadOnlyList<User>?, bool>? OnBlockedUsersUpdated;

    /// <summary>Has no effect while an earlier request is running.</summary>
    void RequestBlockedUsers();
}

/// <summary>
/// Loads the content of the community, with one request of each kind at a time. Results are sent to all listeners, not only
/// to the caller, and may arrive before the request method returns. The flag tells whether the service has responded.
/// </summary>
public interface ISocialContentController : IFavouritePosts, IBlockedUsers
{
    event Action<IReadOnlyList<MoskInspirationContentData>?, bool>? OnUserPostsUpdated;
    event Action<MoskInspirationContentData?, bool>? OnWeeklyChallengeUpdated;
    event Action<IReadOnlyList<MoskInspirationContentData>?, bool>? OnWeeklyChallengeUserPostsUpdated;

    /// <summary>The flag tells whether all pictures were loaded.</summary>
    event Action<IReadOnlyList<UserCreationAndAvatarResponse>, bool>? OnRemoteCreationsAndAvatarsUpdated;

    void RequestUserPosts();
    void RequestWeeklyChallenge();
    void RequestWeeklyChallengeUserPosts();
    void RequestUserCreationsAndAvatars(IEnumerable<UserCreationAndAvatarRequest> requests);
}
