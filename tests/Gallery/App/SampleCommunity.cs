using App.AccountService;
using App.Creations.SocialContent;
using Engine.Content;
using Engine.Injection;
using Engine.Motion;
using Engine.Pictures;
using Engine.Storage;
using Newtonsoft.Json.Linq;

namespace Gallery.App;

/// <summary>Returns the packaged posts without a service, each after a moment, and nothing without a network.</summary>
internal sealed class SampleCommunity : ISocialContentController, IImageService
{
    private const double Moment = 0.2;
    private static readonly string folder = Path.Combine(Folders.Packaged, "community");
    private readonly Dictionary<string, Sprite?> pictures = [];

    public event Action<IReadOnlyList<MoskInspirationContentData>?, bool>? OnUserPostsUpdated;
    public event Action<IReadOnlyList<MoskInspirationContentData>?, bool>? OnFavouriteUserPostsUpdated;
    public event Action<MoskInspirationContentData?, bool>? OnWeeklyChallengeUpdated;
    public event Action<IReadOnlyList<MoskInspirationContentData>?, bool>? OnWeeklyChallengeUserPostsUpdated;
    public event Action<IReadOnlyList<UserCreationAndAvatarResponse>, bool>? OnRemoteCreationsAndAvatarsUpdated;
    public event Action<IReadOnlyList<User>?, bool>? OnBlockedUsersUpdated { add { } remove { } }

    public static bool IsOffline { get; set; }

    public static IReadOnlyList<string> Names { get; } = [
        .. Directory.GetDirectories(folder).Select(static one => Path.GetFileName(one)!).Order(StringComparer.Ordinal)];

    public void RequestUserPosts() =>
        Answer(OnUserPostsUpdated, Names.Where(static name => !name.Contains("bridge", StringComparison.Ordinal)).Take(20));
    public void RequestFavouriteUserPosts(IEnumerable<string> ids, IEnumerable<string> later) => Answer(OnFavouriteUserPostsUpdated, ids);
    public void RequestWeeklyChallengeUserPosts() =>
        Answer(OnWeeklyChallengeUserPostsUpdated, Names.Where(static name => name.Contains("bridge", StringComparison.Ordinal)));
    public void RequestBlockedUsers() { }

    public void RequestWeeklyChallenge() => Tween.Later(Moment, () =>
    {
        var read = JObject.Parse(File.ReadAllText(Path.Combine(folder, "bridges.json")));
        var challenge = new WeeklyChallengeResponseData("bridges_en-gb", $"{read["title"]!["en-GB"]}", $"{read["body"]!["en-GB"]}",
            "bridges");
        OnWeeklyChallengeUpdated?.Invoke(IsOffline ? null : new(challenge), !IsOffline);
    });

    public void RequestUserCreationsAndAvatars(IEnumerable<UserCreationAndAvatarRequest> requests)
    {
        var asked = requests.ToArray();
        Tween.Later(Moment, () => OnRemoteCreationsAndAvatarsUpdated?.Invoke(
            [.. asked.Select(request => new UserCreationAndAvatarResponse(request.PostId, Picture(request.ThumbnailAddress),
                Face(request.AvatarId)))], !IsOffline));
    }

    public Sprite? FetchCreationSprite(string creationId, bool thumbnail) => Picture(Names[int.Parse(creationId) % Names.Count]);
    public Task<Sprite?> FetchAddressableSprite(string address) => Task.FromResult<Sprite?>(null);
    public Task<Sprite?> FetchImage(string url, bool useAuthorization) => Task.FromResult(IsOffline ? null : Picture(url));
    public Task<Sprite?> FetchAvatar(string avatarId) => Task.FromResult(Face(avatarId));

    private static void Answer(Action<IReadOnlyList<MoskInspirationContentData>?, bool>? listeners, IEnumerable<string> names)
    {
        string[] found = [.. names];
        Tween.Later(Moment, () => listeners?.Invoke(IsOffline ? null : [.. found.Select(static (name, i) =>
            new MoskInspirationContentData(new SharedPost(name, name, [new(new(new(name), new(name)))], new($"{i % 3}", "Noa"))))],
            !IsOffline));
    }

    private Sprite? Picture(string name)
    {
        if (IsOffline) return null;
        if (pictures.TryGetValue(name, out var known)) return known;
        var file = Path.Combine(folder, name, "photo.svg");
        return pictures[name] = Sprite.FromSvg(File.ReadAllText(File.Exists(file) ? file : Path.Combine(folder, name + ".svg")));
    }

    private static Sprite? Face(string id) =>
        Packaged.Load<Sprite>("figures/" + id switch { "0" => "lirra", "1" => "pelto", _ => "varno" });

    internal sealed class Bindings : Installer
    {
        public override void InstallBindings() => Bind<SampleCommunity>().ToInterfaces();
    }
}
