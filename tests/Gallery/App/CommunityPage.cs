using App.SocialContent;
using App.UI.Navigation;
using App.UI.Navigation.Screens.Community;
using Engine.Content;
using Engine.Injection;
using Engine.Motion;
using Engine.Objects;
using Engine.Pictures;

namespace Gallery.App;

public sealed class CommunityPage : AppPage
{
    public override string Title => "What others have built, and one of their posts";

    public override double BestAfter => 4;

    private protected override IEnumerable<Installer> Installers => [new CommunityInstaller()];

    protected override IEnumerable<PageState> OwnStates =>
    [
        new("Post", () => Scenes.FindAny<NavigationScreenCommunity>()?.Posts[0].Button.Click()),
        new("Keep", () => Scenes.FindAny<NavigationScreenRemoteUserCreation>()?.FavoriteButton.Click()),
        new("Menu", () => Scenes.FindAny<NavigationScreenRemoteUserCreation>()?.EllipsisMenu.Open(instant: false)),
        new("Back", () => Scenes.FindAny<NavigationScreenRemoteUserCreation>()?.Return()),
    ];

    protected override void Begin() => Controller.RequestChangeScreen(UiScreenType.Community);

    private sealed class CommunityInstaller : Installer
    {
        public override void InstallBindings() => Bind<Community>().ToInterfaces();
    }

    /// <summary>Six posts that take a moment to come.</summary>
    private sealed class Community : ISocialContentController, IImageService
    {
        private static readonly string[] names = ["boat", "flowers", "maze", "igloo", "tree-house", "pyramid"];

        public event Action<IReadOnlyList<MoskInspirationContentData>?, bool>? OnUserPostsUpdated;
        public event Action<IReadOnlyList<UserCreationAndAvatarResponse>, bool>? OnRemoteCreationsAndAvatarsUpdated;
        public event Action<MoskInspirationContentData?, bool>? OnWeeklyChallengeUpdated { add { } remove { } }
        public event Action<IReadOnlyList<MoskInspirationContentData>?, bool>? OnWeeklyChallengeUserPostsUpdated { add { } remove { } }
        public event Action<IReadOnlyList<MoskInspirationContentData>?, bool>? OnFavouriteUserPostsUpdated { add { } remove { } }
        public event Action<IReadOnlyList<User>?, bool>? OnBlockedUsersUpdated { add { } remove { } }

        public void RequestUserPosts() => Tween.Later(0.2, () => OnUserPostsUpdated?.Invoke([.. names.Select(static name =>
            new MoskInspirationContentData(new SharedPost(name, name, [new(new(new(name), new(name)))], new("lirra", "Noa"))))], true));

        public void RequestUserCreationsAndAvatars(IEnumerable<UserCreationAndAvatarRequest> requests) => Tween.Later(0.2, () => OnRemoteCreationsAndAvatarsUpdated?.Invoke(
            [.. requests.Select(static request => new UserCreationAndAvatarResponse(request.PostId, Picture(request.PostId), Packaged.Load<Sprite>("figures/lirra")))], true));

        public void RequestWeeklyChallenge() { }
        public void RequestWeeklyChallengeUserPosts() { }
        public void RequestFavouriteUserPosts(IEnumerable<string> ids) { }
        public void RequestBlockedUsers() { }
        public Sprite? FetchCreationSprite(string creationId, bool thumbnail) => null;
        public Task<Sprite?> FetchAddressableSprite(string address) => Task.FromResult<Sprite?>(null);
        public Task<Sprite?> FetchImage(string url, bool useAuthorization) => Task.FromResult(Picture(url));
        public Task<Sprite?> FetchAvatar(string avatarId) => Task.FromResult(Packaged.Load<Sprite>("figures/lirra"));

        private static Sprite? Picture(string name) => Packaged.Load<Sprite>("atlases/ui/" + name);
    }
}
