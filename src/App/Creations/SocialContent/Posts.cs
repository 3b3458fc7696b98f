using Newtonsoft.Json;

namespace App.Creations.SocialContent;

// The responses of the community service. Each response has its content in "data"; missing values are null.

public sealed record SharedPostImage(string? Url);

public sealed record SharedPostImageUrls(SharedPostImage? Medium, SharedPostImage? Small);

public sealed record SharedPostImageData(SharedPostImageUrls? ImageUrls);

public sealed record SharedPostUserData(string? Puid, string? DisplayName);

/// <summary>A creation that a user has shared.</summary>
public record SharedPost(string? Title, string? Id, IReadOnlyList<SharedPostImageData>? Images, SharedPostUserData? UserData);

/// <summary>A post for a weekly challenge.</summary>
/// <param name="SystemTags">The tags that identify the challenge, one for each language.</param>
public sealed record WeeklyChallengePost(string? Title, string? Id, IReadOnlyList<SharedPostImageData>? Images,
    SharedPostUserData? UserData, IReadOnlyList<string>? SystemTags)
    : SharedPost(Title, Id, Images, UserData);

public sealed record SharedPostsResponse(SharedPost[]? Data)
{
    public bool IsSuccessful => Data is { Length: > 0 };
}

public sealed record WeeklyChallengePostsResponse(WeeklyChallengePost[]? Data)
{
    public bool IsSuccessful => Data is { Length: > 0 };
}

public sealed record WeeklyChallengeResponseData(string? ChallengeId, string? Title, string? Body, string? ImageUrl);

public sealed record WeeklyChallengeResponse(WeeklyChallengeResponseData? Data)
{
    public bool IsSuccessful => !string.IsNullOrEmpty(Data?.ChallengeId);
}

public sealed record SharedPostResponseData(string? Id);

public sealed record SharedPostResponse(SharedPostResponseData? Data)
{
    /// <summary>Whether the service will never take this post.</summary>
    [JsonIgnore] public bool IsRefused { get; init; }
    public bool IsSuccessful => !string.IsNullOrEmpty(Data?.Id);
}

public sealed record ReportResponseData(string? AlbumId, string? ReportReason);

public sealed record ReportResponse(ReportResponseData? Data);

public sealed record ReportedPostsResponse(List<string>? Data);

public enum ModerationState { NotShared, WaitingOnApproval, ApprovalRejected, ApprovalAccepted }

public sealed record SharedPostModerationStatusData(string? Id, string? Status, IReadOnlyList<string>? RejectionReasons, bool IsAppealed);

public sealed record ModerationStatusResponse(SharedPostModerationStatusData? Data)
{
    /// <summary>Whether the service says that it has no such post, which an empty answer does not prove.</summary>
    public bool IsGone => Data is { Id: null, Status: "Gone" };

    public ModerationState State => Data?.Status switch
    {
        "PendingModeration" or "InModeration" or "PreModerated" or "Draft" or "InTransit" or "InImageRecognition" =>
            ModerationState.WaitingOnApproval,
        "Approved" => ModerationState.ApprovalAccepted,
        "Rejected" => ModerationState.ApprovalRejected,
        _ => ModerationState.NotShared,
    };
}

public sealed record SharedPostPermissionResponseData(bool CanPost);

public sealed record SharedPostPermissionResponse(SharedPostPermissionResponseData? Data);

public sealed record BlockedUserData(string? UserId, string? UserName);

public sealed record BlockedUsersResponse(List<BlockedUserData>? Data);

public sealed record BlockUserData(string? UserId);

public sealed record BlockUserResponse(BlockUserData? Data);

/// <summary>Sent to the service by name.</summary>
public enum ReactionType { COOL, LIKE, LOL, LOVE, MAGIC, PARTY, WOW, YOU_ROCK }

public sealed record AddReactionData(string? PostId, string? ReactionType, int ReactionsCount);

public sealed record AddReactionResponse(AddReactionData? Data);

public sealed record RemoveReactionData(string? PostId);

public sealed record RemoveReactionResponse(RemoveReactionData? Data);

public sealed record ReactionsCountData(string? PostId, int ReactionsCount);

public sealed record ReactionsCountResponse(ReactionsCountData? Data);

public sealed record MyReactionData(string? PostId, bool IsReacted, int ReactionsCount);

public sealed record MyReactionResponse(MyReactionData? Data);

/// <param name="IsSigned">Whether the report is made in the name of the user who is signed in.</param>
public sealed record ReportPostRequestData(string ReportedObjectId, string ReportReason, bool IsSigned);

/// <summary>The data of a shared creation. Nothing else is sent.</summary>
public class SharedPostCreateRequestData
{
    public string Title { get; init; } = "";
    public string Description => "";
    public int CoinScore { get; init; }
    public IReadOnlyList<string> GameMetadata => [];

    /// <summary>The photo in Base64.</summary>
    [JsonProperty("File")] public string ImageFile { get; init; } = "";
    public string PostType { get; init; } = "generic";

    /// <summary>The id that the post gets. The service creates no second post with the same id.</summary>
    public string PostId { get; init; } = "";
}

public sealed class WeeklyChallengePostCreateRequestData : SharedPostCreateRequestData
{
    public string ChallengeId { get; init; } = "";
}
