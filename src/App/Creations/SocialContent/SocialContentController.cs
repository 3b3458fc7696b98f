using App.AccountService;
using App.Creations.Sharing;
using App.Data.UserData;
using App.Utility.Texts;
using Engine.Injection;
using Engine.Time;
using Foundation.Logging;

namespace App.Creations.SocialContent;

public sealed class SocialContentController : ISocialContentController
{
    private const int PicturesAtOnce = 2;

    private readonly IMoskLogger logger = new MoskLogger<SocialContentController>();
    private readonly ISocialContentService service;
    private readonly CommunityRoom community;
    private readonly BlockedPeople blocked;
    private readonly ILoginUtility login;
    private Task? userPosts, favourites, challenge, challengePosts, creationsAndAvatars, blockedUsers, check;
    private readonly Dictionary<string, object> kept = [];
    private HashSet<string> gone = [];
    private bool knowsBlocked, knowsReported;

    public SocialContentController(ISocialContentService service, CommunityRoom community, BlockedPeople blocked, ILoginUtility login)
    {
        this.service = service;
        this.community = community;
        this.blocked = blocked;
        this.login = login;
        login.OnAuthenticationChanged += isAuthenticated =>
        {
            knowsBlocked = knowsReported = false;
            if (isAuthenticated) LearnBlocked().Unawaited(); // posts from before the sign-in may be visible
            else blocked.Forget();
        };
    }

    public event Action<IReadOnlyList<MoskInspirationContentData>?, bool>? OnUserPostsUpdated;
    public event Action<IReadOnlyList<MoskInspirationContentData>?, bool>? OnFavouriteUserPostsUpdated;
    public event Action<MoskInspirationContentData?, bool>? OnWeeklyChallengeUpdated;
    public event Action<IReadOnlyList<MoskInspirationContentData>?, bool>? OnWeeklyChallengeUserPostsUpdated;
    public event Action<IReadOnlyList<UserCreationAndAvatarResponse>, bool>? OnRemoteCreationsAndAvatarsUpdated;
    public event Action<IReadOnlyList<User>?, bool>? OnBlockedUsersUpdated;

    public void RequestUserPosts() => Begin(ref userPosts, async () =>
    {
        var learning = LearnBlocked();
        var (posts, isFresh) = await Fetch(SeenPosts.Lists, service.GetPosts());
        await learning;
        OnUserPostsUpdated?.Invoke(Show(posts, static post => new(post)), isFresh);
        if (isFresh) ForgetGone(posts!);
    });

    /// <summary>Favourites come from files and the cloud, so only valid post identifiers are requested.</summary>
    public void RequestFavouriteUserPosts(IEnumerable<string> ids, IEnumerable<string> later)
    {
        string[] wanted = [.. ids.Where(static id => Guid.TryParse(id, out _))];
        Begin(ref favourites, async () =>
        {
            await LearnBlocked();
            var posts = await Try(service.GetFavorites(wanted));
            var isFresh = posts is not null;
            foreach (var post in posts ?? []) Keep(SeenPosts.KeyOf(post.Id), post);
            // Some come from a cache, behind all others.
            posts = posts?.OrderBy(post => Array.IndexOf(wanted, post.Id)).ToList() ?? await SeenPosts.Find([.. wanted, .. later]);
            // A page whose posts are all stored counts as complete, even without a network.
            var isComplete = isFresh || Array.TrueForAll(wanted, id => posts.Exists(post => post.Id == id));
            OnFavouriteUserPostsUpdated?.Invoke([.. Show(posts, static post => new(post))!.Take(wanted.Length)], isComplete);
            if (isFresh) ForgetGone(posts);
        });
    }

    public void RequestWeeklyChallenge() => Begin(ref challenge, async () =>
    {
        var (found, isFresh) = await Fetch("challenge", service.GetWeeklyChallenge());
        OnWeeklyChallengeUpdated?.Invoke(Show(found), isFresh);
    });

    public void RequestWeeklyChallengeUserPosts() => Begin(ref challengePosts, async () =>
    {
        await LearnBlocked();
        var (found, isKnown) = await Fetch("challenge", service.GetWeeklyChallenge());
        var current = Show(found);
        var (posts, isFresh) = await Fetch(SeenPosts.ChallengeLists, isKnown && current is not null
            ? service.GetWeeklyChallengePosts(current.VessaroChallengeId)
            : Task.FromResult<List<WeeklyChallengePost>?>(null));
        if (!isFresh) posts?.RemoveAll(post => !IsFor(current, post)); // the stored ones may be for an earlier challenge
        OnWeeklyChallengeUserPostsUpdated?.Invoke(Show(posts, post => new(post, ChallengeOf(post))), isFresh);
        if (isFresh) ForgetGone(posts!);
    });

    public void RequestUserCreationsAndAvatars(IEnumerable<UserCreationAndAvatarRequest> requests)
    {
        UserCreationAndAvatarRequest[] wanted = [.. requests];
        var earlier = creationsAndAvatars;
        creationsAndAvatars = Fetch();
        creationsAndAvatars.Unawaited();

        // Requests that arrive during another one are processed after it.
        async Task Fetch()
        {
            if (earlier is not null)
                await earlier.ConfigureAwait(ConfigureAwaitOptions.ContinueOnCapturedContext | ConfigureAwaitOptions.SuppressThrowing);
            // Told as they come: on a slow network all of them take a minute.
            foreach (var some in wanted.Chunk(PicturesAtOnce))
            {
                var answers = await Try<List<UserCreationAndAvatarResponse>>(service.GetUserCreationsAndAvatars(some)!) ?? [];
                var isComplete = answers.Count == some.Length
                    && answers.TrueForAll(static one => one is { UserCreationSprite: not null, AvatarSprite: not null });
                if (!isComplete) logger.Error("A null reference was found in the response from SocialContentService.");
                OnRemoteCreationsAndAvatarsUpdated?.Invoke(answers, isComplete);
            }
        }
    }

    public void RequestBlockedUsers() => Begin(ref blockedUsers, async () =>
    {
        var users = login.IsAuthenticated ? await GetBlocked() : []; // only signed-in users can block others
        OnBlockedUsersUpdated?.Invoke(users, users is not null);
    });

    private async Task<List<User>?> GetBlocked()
    {
        var deeds = blocked.Deeds;
        var users = (await Try(service.GetBlockedUsers()))?.Where(static user => user?.UserId is not null)
            .Select(static user => new User(user.UserId!, user.UserName ?? "", new(user.UserId))).ToList();
        if (users is null) return null;
        if (deeds != blocked.Deeds) return await GetBlocked();
        blocked.Replace(users.Select(static user => user.UserId));
        knowsBlocked = true;
        return users;
    }

    /// <summary>
    /// Requests for favourites and for the challenge's posts do not identify the user, and stored posts may be from before the sign-in, so
    /// the app needs the lists themselves to exclude blocked users, and posts that the user has reported on another device.
    /// </summary>
    private async Task LearnBlocked()
    {
        if (!login.IsAuthenticated) return;
        if (!knowsBlocked) await blocked.Recall();
        await Task.WhenAll(knowsBlocked ? Task.CompletedTask : GetBlocked(), knowsReported ? Task.CompletedTask : LearnReported());
    }

    private async Task LearnReported()
    {
        if (await Try(service.GetReportedPosts()) is not { } reported) return;
        knowsReported = true;
        foreach (var post in reported.Except(community.GetReportedPosts()).ToArray()) community.AddReportedPost(post);
    }

    /// <summary>
    /// Forgets posts that were withdrawn, refused or deleted with their account: the lists are asked for only every few minutes, and those
    /// that are stored for the time without a network may be older.
    /// </summary>
    private void ForgetGone(IEnumerable<SharedPost> shown)
    {
        string[] now = [.. shown.Select(static post => post?.Id).OfType<string>()];
        Begin(ref check, async () =>
        {
            if (await Try(service.FindGone([.. (await SeenPosts.Ids()).Union(now)])) is not { } missing) return;
            gone = missing;
            if (gone.Count == 0) return;
            await SeenPosts.Forget(gone);
            foreach (var post in gone) NavigationEventBus.OnPostGone.Publish(post);
        });
    }

    private static void Begin(ref Task? running, Func<Task> fetch)
    {
        if (running is { IsCompleted: false }) return;
        running = fetch();
        running.Unawaited();
    }

    /// <summary>Returns the stored content if the service does not respond: in the user's language, or else the latest.</summary>
    private async Task<(T? Content, bool IsFresh)> Fetch<T>(string name, Task<T?> fetch) where T : class
    {
        var key = $"{name}-{LocalizationManagerFacade.CurrentLocale}";
        if (await Try(fetch) is not { } answer) return (await SeenContent.Recall<T>(key) ?? await SeenContent.Recall<T>(name), false);
        Keep(key, answer);
        Keep(name, answer);
        return (answer, true);
    }

    /// <summary>
    /// Stores an answer. The service returns the same instance from its cache for some minutes, which need not be stored
    /// again.
    /// </summary>
    private void Keep<T>(string key, T answer) where T : class
    {
        if (kept.GetValueOrDefault(key) == answer) return;
        kept[key] = answer;
        SeenContent.Keep(key, answer);
    }

    /// <summary>Returns null if an answer cannot be read, so that listeners are notified in any case.</summary>
    private async Task<T?> Try<T>(Task<T?> fetch) where T : class
    {
        try { return await fetch; }
        catch (Exception error)
        {
            logger.Error($"The community's answer cannot be used: {error.Message}");
            return null;
        }
    }

    /// <summary>Excludes posts without a picture, reported posts and posts of blocked users.</summary>
    private List<MoskInspirationContentData>? Show<T>(List<T>? posts, Func<T, MoskInspirationContentData> make) where T : SharedPost
    {
        if (posts is null)
        {
            logger.Verbose("data == null");
            return null;
        }
        foreach (var post in posts.OfType<WeeklyChallengePost>().Where(static post => !HasPicture(post)))
            logger.Error($"Weekly Challenge Post {post.Id} for challenge {ChallengeOf(post)} is missing image data.");
        var reported = community.GetReportedPosts();
        return [.. posts.Where(post => post is { Id: { } id } && HasPicture(post) && !reported.Contains(id) && !gone.Contains(id)
            && !blocked.Contains(post.UserData?.Puid)).Select(make)];
    }

    private static bool HasPicture(SharedPost post) => post.Images is [{ ImageUrls: not null }, ..];

    private MoskInspirationContentData? Show(WeeklyChallengeResponseData? found)
    {
        if (!string.IsNullOrEmpty(found?.ChallengeId)) return new(found);
        logger.Error("Weekly challenge is missing or has an invalid id.");
        return null;
    }

    private static bool IsFor(MoskInspirationContentData? challenge, WeeklyChallengePost post)
    {
        var id = MoskInspirationContentData.ChallengeInAnyLanguage(challenge?.VessaroChallengeId);
        return post.SystemTags?.Any(tag => MoskInspirationContentData.ChallengeInAnyLanguage(tag) == id) == true;
    }

    /// <summary>Returns the challenge's tag for the user's language.</summary>
    private string ChallengeOf(WeeklyChallengePost post)
    {
        var language = LocalizationManagerFacade.CurrentLocale.ContentLocale.ToLowerInvariant();
        if (post.SystemTags?.FirstOrDefault(tag => tag.ToLowerInvariant().EndsWith(language, StringComparison.Ordinal)) is { } found)
            return found;
        logger.Warning($"Weekly Challenge Post has no Challenge Id. Post Id: {post.Id}.");
        return "";
    }
}

internal sealed class SocialContentInstaller : Installer
{
    public override void InstallBindings()
    {
        Bind<SocialContentController>().ToInterfaces();
        Bind<ImageService>().ToInterfaces();
        Decorate<IImageService, CachingImageService>();
        Bind<SocialContentService>().ToInterfaces();
        Decorate<ISocialContentService, CachingSocialContentService>();
        Bind<SharingUtility>().ToInterfaces();
        Bind<BlockedPeople>().AtOnce();
        Bind<BlockingUserUtility>().ToInterfaces();
    }
}
