namespace App.Creations.SocialContent;

/// <summary>Loads the user's favourite posts.</summary>
public interface IFavouritePosts
{
    event Action<IReadOnlyList<MoskInspirationContentData>?, bool>? OnFavouriteUserPostsUpdated;

    /// <summary>If the service does not respond, as many posts come from the device, those of <paramref name="later"/> too.</summary>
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
