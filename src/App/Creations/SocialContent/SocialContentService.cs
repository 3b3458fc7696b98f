using System.Globalization;
using System.Runtime.CompilerServices;
using App.AccountService;
using Engine.Time;
using Foundation.Logging;
using Newtonsoft.Json;
using Newtonsoft.Json.Linq;

namespace App.Creations.SocialContent;

public sealed class SocialContentService(IHttpServiceFacade httpService, IConfigurationManagerFacade config, IImageService imageService)
    : ISocialContentService
{
    private const int MaxPageSize = 20, UserCreationsAndAvatarsDegreesOfParallelism = 2, HoursShown = 168, MostIdsAtOnce = 100;
    internal const string MoskServiceEndPointKey = "moskservice";
    private const string DateFormat = "yyyy-MM-dd HH:mm:ss";

    private readonly IMoskLogger logger = new MoskLogger<SocialContentService>();

    /// <summary>Determined on first use, because the configuration may be loaded after the services are created.</summary>
    private string BaseEndpoint => field ??= config.GetApplicationEndpoint(MoskServiceEndPointKey, out var found)
        ? $"{found}" : throw new InvalidOperationException($"No such endpoint '{MoskServiceEndPointKey}'.");

    public async Task<List<SharedPost>?> GetPosts() =>
        Tell(Begin("Retrieving Posts"), await Get<SharedPostsResponse>("api/v1/posts" + LastWeek, true),
            static answer => answer.IsSuccessful)?.Data?.ToList();

    public async Task<List<SharedPost>?> GetFavorites(string[] ids) =>
        Tell(Begin("Retrieving Favorites"), ids.Length == 0 ? [] : await GetPosts(ids));

    public async Task<HashSet<string>?> FindGone(IReadOnlyCollection<string> ids)
    {
        var gone = ids.ToHashSet();
        foreach (var some in ids.Chunk(MostIdsAtOnce))
        {
            if (await GetPosts(some) is not { } found) return null;
            gone.ExceptWith(found.Select(static post => post?.Id).OfType<string>());
        }
        return gone;
    }

    public async Task<SharedPostResponse?> SharePost(SharedPostCreateRequestData shareRequestData)
    {
        var (request, isRefused) = (Begin("Uploading post"), false);
        var answer = await Read(httpService.Post<SharedPostResponse>(BaseEndpoint, "api/v1/posts", JObject.FromObject(shareRequestData),
            useAuthorization: true, () => isRefused = true));
        return Tell(request, isRefused ? new(Data: null) { IsRefused = true } : answer, static answer => answer.IsSuccessful);
    }

    public async Task<ModerationStatusResponse?> GetPostModerationStatus(string id) =>
        Tell(Begin("Retrieving moderation status"),
            await Get<ModerationStatusResponse>($"api/v1/posts/{Safe(id)}/moderation-progress", true),
            details: static answer => $" Status: {answer.Data?.Status}.");

    public async Task<WeeklyChallengeResponseData?> GetWeeklyChallenge() =>
        Tell(Begin("Retrieving Weekly Challenge"), await Get<WeeklyChallengeResponse>("api/v1/weekly/challenge", false),
            static answer => answer.IsSuccessful)?.Data;

    public async Task<List<WeeklyChallengePost>?> GetWeeklyChallengePosts(string? challengeId)
    {
        var query = LastWeek + (string.IsNullOrEmpty(challengeId) ? "" : "&challengeId=" + Safe(challengeId));
        return Tell(Begin("Retrieving Weekly Challenge Posts"),
            await Get<WeeklyChallengePostsResponse>("api/v1/weekly/challenge/contributions" + query, false),
            static answer => answer.IsSuccessful)?.Data?.ToList();
    }

    public async Task<ReportResponse?> ReportPost(ReportPostRequestData reportPostRequestData) =>
        Tell(Begin("Reporting post"), await Post<ReportResponse>("api/v1/posts/report",
            new()
            {
                ["reportedObjectId"] = reportPostRequestData.ReportedObjectId,
                ["reportReason"] = reportPostRequestData.ReportReason,
            }, reportPostRequestData.IsSigned));

    public async Task<List<string>?> GetReportedPosts() =>
        Tell(Begin("Retrieving Reported Posts"), await Get<ReportedPostsResponse>("api/v1/user/reported-posts", true))?.Data;

    public async Task<JToken?> AppealPost(string postId) =>
        Tell(Begin("Appealing Post"), await Post<JToken>("api/v1/posts/appeal", new() { ["albumId"] = postId }, true));

    public async Task<bool> HasPostPermission()
    {
        logger.Verbose("Retrieving sharing permissions.");
        var may = (await Get<SharedPostPermissionResponse>("api/v1/user/permissions", true))?.Data?.CanPost ?? false;
        logger.Info($"Sharing permissions retrieved. Has permissions: {may}.");
        return may;
    }

    public async Task<List<UserCreationAndAvatarResponse>> GetUserCreationsAndAvatars(IEnumerable<UserCreationAndAvatarRequest> requests)
    {
        logger.Verbose($"Retrieving User Creations and Avatars. Batch size: {UserCreationsAndAvatarsDegreesOfParallelism}.");
        var answers = new List<UserCreationAndAvatarResponse>();
        foreach (var batch in requests.Chunk(UserCreationsAndAvatarsDegreesOfParallelism))
        {
            logger.Verbose($"Requesting ({batch.Length}) user creations: {string.Join(", ", batch.Select(static one => one.PostId))}");
            var fetched = await Task.WhenAll(batch.Select(Fetch));
            var failed = fetched.Count(static one => one.UserCreationSprite is null || one.AvatarSprite is null);
            logger.Verbose($"Retrieved ({fetched.Length}) user creations. Responses that contains null: {failed}. "
                + $"{string.Join(", ", fetched.Select(static one => one.PostId))}");
            answers.AddRange(fetched);
        }
        logger.Info("Retrieved User Creations and Avatars.");
        return answers;

        async Task<UserCreationAndAvatarResponse> Fetch(UserCreationAndAvatarRequest request)
        {
            var image = await imageService.FetchImage(request.ThumbnailAddress, true);
            var avatar = await imageService.FetchAvatar(request.AvatarId);
            if (image is null || avatar is null)
                logger.Error($"Fetching failed for postID: {request.PostId}. Image: {image}, Avatar: {avatar}.");
            return new(request.PostId, image, avatar);
        }
    }

    public async Task<List<BlockedUserData>?> GetBlockedUsers() =>
        Tell(Begin("Retrieving Blocked Users"), await Get<BlockedUsersResponse>("api/v1/user/blocked-users", true)) is { } answer
            ? answer.Data ?? []
            : null;

    public async Task<BlockUserData?> BlockUser(string userId, string userName) =>
        Tell(Begin("Blocking User"),
            await Post<BlockUserResponse>("api/v1/user/block", new() { ["userId"] = userId, ["userName"] = userName }, true)) is { } answer
            ? answer.Data ?? new(null)
            : null;

    public async Task<BlockUserData?> UnblockUser(string userId) =>
        Tell(Begin("Unblocking User"),
            await Post<BlockUserResponse>("api/v1/user/unblock", new() { ["userId"] = userId }, true)) is { } answer
            ? answer.Data ?? new(null)
            : null;

    public async Task<AddReactionData?> AddReaction(string postId, ReactionType reactionType) =>
        Tell(Begin("Adding Reaction", $" Post Id: {postId}, Reaction Type: {reactionType}."),
            await Post<AddReactionResponse>("api/v1/reactions/add", new() { ["postId"] = postId, ["reactionType"] = $"{reactionType}" },
                true)) is { } answer
            ? answer.Data ?? new(null, null, 0)
            : null;

    public async Task<RemoveReactionData?> RemoveReaction(string postId) =>
        Tell(Begin("Removing Reaction", $" Post Id: {postId}."),
            await Post<RemoveReactionResponse>("api/v1/reactions/remove", new() { ["postId"] = postId }, true)) is { } answer
            ? answer.Data ?? new(null)
            : null;

    public async Task<ReactionsCountData?> GetReactionsCount(string postId) =>
        Tell(Begin("Retrieving Reactions Count", $" Post Id: {postId}."),
            await Get<ReactionsCountResponse>("api/v1/reactions/" + Safe(postId), false)) is { } answer
            ? answer.Data ?? new(null, 0)
            : null;

    public async Task<MyReactionData?> GetMyReaction(string postId) =>
        Tell(Begin("Retrieving My Reaction", $" Post Id: {postId}."),
            await Get<MyReactionResponse>("api/v1/reactions/my/" + Safe(postId), true)) is { } answer
            ? answer.Data ?? new(null, false, 0)
            : null;

    private async Task<List<SharedPost>?> GetPosts(string[] ids)
    {
        var answer = Tell(Begin("Retrieving Posts (batched)"),
            await Post<SharedPostsResponse>("api/v1/albums/batch", new() { ["albumIds"] = new JArray(ids) }, false),
            static answer => answer.IsSuccessful);
        if (answer?.Data is { Length: > 0 } found && found.Length < ids.Length)
            logger.Warning($"Inconsistent fetch count. Ids requested: {ids.Length}. Ids received: {found.Length}.");
        return answer?.Data?.ToList();
    }

    private static string LastWeek
    {
        get
        {
            var now = Clock.LocalNow;
            return $"?pageSize={MaxPageSize}&dateFrom={Time(now.AddHours(-HoursShown))}&dateTo={Time(now)}";
        }
    }

    private static string Time(DateTime time) => Safe(time.ToString(DateFormat, CultureInfo.InvariantCulture));

    /// <summary>Escapes an untrusted text, so that it cannot change the request.</summary>
    private static string Safe(string text) => Uri.EscapeDataString(text);

    private Task<T?> Get<T>(string path, bool useAuthorization) => Read(httpService.Get<T>(BaseEndpoint, path, useAuthorization));
    private Task<T?> Post<T>(string path, JObject body, bool useAuthorization) =>
        Read(httpService.Post<T>(BaseEndpoint, path, body, useAuthorization));

    /// <summary>
    /// Returns null for responses that are not valid, because some networks answer every request with a page of their own.
    /// </summary>
    private async Task<T?> Read<T>(Task<T?> answer)
    {
        try { return await answer; }
        catch (JsonException error)
        {
            logger.Error($"The answer cannot be read: {error.Message}");
            return default;
        }
    }

    /// <summary>Logs that a request begins, and returns its name for <see cref="Tell"/>.</summary>
    private string Begin(string what, string details = "", [CallerMemberName] string caller = "")
    {
        logger.Verbose($"{what}.{details}", caller);
        return what;
    }

    /// <summary>Logs how the request ended: "Adding Reaction" as "Added Reaction." or "Adding Reaction failed."</summary>
    private T? Tell<T>(string what, T? answer, Func<T, bool>? isGood = null, Func<T, string>? details = null,
        [CallerMemberName] string caller = "") where T : class
    {
        if (answer is not null && isGood?.Invoke(answer) != false)
            logger.Info($"{what.Replace("ing ", "ed ", StringComparison.Ordinal)}.{details?.Invoke(answer)}", caller);
        else logger.Error($"{what} failed.", caller);
        return answer;
    }
}
