using Newtonsoft.Json.Linq;

namespace App.Creations.SocialContent;

/// <summary>Access to the community service. Methods return null if a request fails.</summary>
public interface ISocialContentService
{
    /// <summary>Returns the posts of the last week.</summary>
    Task<List<SharedPost>?> GetPosts();
    Task<List<SharedPost>?> GetFavorites(string[] ids);

    /// <summary>Returns those of the posts that the service no longer has.</summary>
    Task<HashSet<string>?> FindGone(IReadOnlyCollection<string> ids);
    Task<SharedPostResponse?> SharePost(SharedPostCreateRequestData shareRequestData);
    Task<ModerationStatusResponse?> GetPostModerationStatus(string id);
    Task<WeeklyChallengeResponseData?> GetWeeklyChallenge();
    Task<List<WeeklyChallengePost>?> GetWeeklyChallengePosts(string? challengeId);
    Task<ReportResponse?> ReportPost(ReportPostRequestData reportPostRequestData);

    /// <summary>Returns the posts that the user has reported, on any device.</summary>
    Task<List<string>?> GetReportedPosts();
    Task<JToken?> AppealPost(string postId);
    Task<bool> HasPostPermission();

    /// <summary>Returns one result for each request. Two requests run at the same time; pictures may be missing.</summary>
    Task<List<UserCreationAndAvatarResponse>> GetUserCreationsAndAvatars(IEnumerable<UserCreationAndAvatarRequest> requests);
    Task<List<BlockedUserData>?> GetBlockedUsers();
    Task<BlockUserData?> BlockUser(string userId, string userName);
    Task<BlockUserData?> UnblockUser(string userId);
    Task<AddReactionData?> AddReaction(string postId, ReactionType reactionType);
    Task<RemoveReactionData?> RemoveReaction(string postId);
    Task<ReactionsCountData?> GetReactionsCount(string postId);
    Task<MyReactionData?> GetMyReaction(string postId);
}

public sealed record UserCreationAndAvatarRequest(string PostId, string ThumbnailAddress, string AvatarId);

public sealed record UserCreationAndAvatarResponse(string PostId, Engine.Pictures.Sprite? UserCreationSprite,
    Engine.Pictures.Sprite? AvatarSprite);
