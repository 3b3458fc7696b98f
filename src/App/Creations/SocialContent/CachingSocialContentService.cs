using App.AccountService;
using App.Utility.Texts;
using Foundation.Caching;
using Foundation.Logging;
using Newtonsoft.Json.Linq;

namespace App.Creations.SocialContent;

/// <summary>
/// Caches posts and challenges for some minutes. Blocking a user clears the cache, so the change is visible immediately; so do signing in
/// and out, as every user gets other posts.
/// </summary>
public sealed class CachingSocialContentService : ISocialContentService
{
    private const int PostSeconds = 600, ChallengeSeconds = 1800;

    private readonly IMoskLogger logger = new MoskLogger<CachingSocialContentService>();
    private readonly ISocialContentService inner;
    private readonly TimedCache<SharedPost> socialPostCache = new(PostSeconds);
    private readonly TimedCache<WeeklyChallengeResponseData> weeklyChallengeCache = new(ChallengeSeconds);
    private readonly TimedCache<List<WeeklyChallengePost>> weeklyChallengePostCache = new(PostSeconds);

    /// <summary>Replaced, not emptied, as an answer for the previous user may still be on its way.</summary>
    private TimedCache<List<SharedPost>> batchedSocialPostCache = new(PostSeconds);

    public CachingSocialContentService(ISocialContentService inner, ILoginUtility login)
    {
        this.inner = inner;
        login.OnAuthenticationChanged += _ => ForgetPosts();
    }

    private static string PostsKey => KeyOf("posts");

    /// <summary>The service translates titles.</summary>
    private static string KeyOf(string id) => $"{id}-{LocalizationManagerFacade.CurrentLocale}";

    public async Task<List<SharedPost>?> GetPosts()
    {
        var (key, cache) = (PostsKey, batchedSocialPostCache);
        if (cache.IsCached(key))
        {
            logger.Verbose($"Fetching Posts: {key}");
            return cache.Get(key);
        }
        if (await inner.GetPosts() is not { } posts) return null;
        Keep(posts);
        return cache.Set(key, posts);
    }

    public async Task<List<SharedPost>?> GetFavorites(string[] ids)
    {
        var cached = ids.Select(KeyOf).Where(socialPostCache.IsCached).Select(key => socialPostCache.Get(key)!).ToList();
        string[] uncached = [.. ids.Except(cached.Select(static post => post.Id!))];
        logger.Verbose($"Fetching posts:\nCached: {string.Join(", ", ids.Except(uncached))}\nuncached: {string.Join(", ", uncached)}");
        if (await inner.GetFavorites(uncached) is not { } fetched) return null;
        Keep(fetched);
        return [.. fetched, .. cached];
    }

    /// <summary>Asks the service, which the other requests do only every few minutes.</summary>
    public async Task<HashSet<string>?> FindGone(IReadOnlyCollection<string> ids)
    {
        var gone = await inner.FindGone(ids);
        if (gone is not { Count: > 0 }) return gone;
        ForgetPosts();
        weeklyChallengePostCache.Clear();
        return gone;
    }

    public async Task<List<WeeklyChallengePost>?> GetWeeklyChallengePosts(string? challengeId)
    {
        var key = challengeId ?? "";
        if (!weeklyChallengePostCache.IsCached(key))
            return weeklyChallengePostCache.Set(key, await inner.GetWeeklyChallengePosts(challengeId));
        logger.Verbose($"Fetching Weekly Challenge Posts: {key}");
        return weeklyChallengePostCache.Get(key);
    }

    public async Task<WeeklyChallengeResponseData?> GetWeeklyChallenge()
    {
        var key = KeyOf("weekly-challenge");
        if (!weeklyChallengeCache.IsCached(key)) return weeklyChallengeCache.Set(key, await inner.GetWeeklyChallenge());
        logger.Verbose($"Fetching Weekly Challenge: {key}");
        return weeklyChallengeCache.Get(key);
    }

    public Task<BlockUserData?> BlockUser(string userId, string userName)
    {
        ForgetPosts();
        return inner.BlockUser(userId, userName);
    }

    public Task<BlockUserData?> UnblockUser(string userId)
    {
        ForgetPosts();
        return inner.UnblockUser(userId);
    }

    public Task<SharedPostResponse?> SharePost(SharedPostCreateRequestData shareRequestData) => inner.SharePost(shareRequestData);
    public Task<ModerationStatusResponse?> GetPostModerationStatus(string id) => inner.GetPostModerationStatus(id);
    public Task<ReportResponse?> ReportPost(ReportPostRequestData reportPostRequestData) => inner.ReportPost(reportPostRequestData);
    public Task<List<string>?> GetReportedPosts() => inner.GetReportedPosts();
    public Task<JToken?> AppealPost(string postId) => inner.AppealPost(postId);
    public Task<bool> HasPostPermission() => inner.HasPostPermission();
    public Task<List<UserCreationAndAvatarResponse>> GetUserCreationsAndAvatars(IEnumerable<UserCreationAndAvatarRequest> requests) =>
        inner.GetUserCreationsAndAvatars(requests);
    public Task<List<BlockedUserData>?> GetBlockedUsers() => inner.GetBlockedUsers();
    public Task<AddReactionData?> AddReaction(string postId, ReactionType reactionType) => inner.AddReaction(postId, reactionType);
    public Task<RemoveReactionData?> RemoveReaction(string postId) => inner.RemoveReaction(postId);
    public Task<ReactionsCountData?> GetReactionsCount(string postId) => inner.GetReactionsCount(postId);
    public Task<MyReactionData?> GetMyReaction(string postId) => inner.GetMyReaction(postId);

    private void Keep(IEnumerable<SharedPost> posts)
    {
        foreach (var post in posts)
            if (post is { Id: { } id } && !socialPostCache.IsCached(KeyOf(id))) socialPostCache.Set(KeyOf(id), post);
    }

    private void ForgetPosts()
    {
        batchedSocialPostCache = new(PostSeconds);
        socialPostCache.Clear();
    }
}
