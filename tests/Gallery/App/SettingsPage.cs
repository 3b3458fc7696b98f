using App;
using App.AccountService;
using App.Creations.SocialContent;
using App.Settings;
using App.Toys;
using Engine.Content;
using Engine.Injection;
using Engine.Motion;
using Engine.Objects;
using Engine.Pictures;

namespace Gallery.App;

public sealed class SettingsPage : AppPage
{
    private readonly SampleFigure pelto = new(FigureType.Pelto, "Pelto Ab3x_a_b"), varno = new(FigureType.Varno, "Varno Cd4y_c_r");

    public override string Title => "What grown-ups look after, the languages, and the notice before the first start";

    private protected override IEnumerable<Installer> Installers => [new CommunityInstaller()];

    protected override IEnumerable<PageState> OwnStates =>
    [
        new("Grown-ups", () => Controller.RequestChangeScreen(UiScreenType.SettingsForGrownUps)),
        new("Varno too", () => Figures.Add(varno)),
        new("Terms", () => Scenes.FindAny<NavigationScreenForGrownUps>()!.PolicyButtons[0].Click()),
        new("Cookies", () => Scenes.FindAny<NavigationScreenForGrownUps>()!.PolicyButtons[1].Click()),
        new("Privacy", () => Scenes.FindAny<NavigationScreenForGrownUps>()!.PolicyButtons[2].Click()),
        new("Restore", () => Scenes.FindAny<DeviceGrownUpsCardView>()!.RestoreDeviceButton.Click()),
        new("Reset", () => Scenes.FindAny<NavigationScreenForGrownUps>()!.ResetProgressButton.Click()),
        new("Blocked accounts", () => Controller.RequestChangeScreen(UiScreenType.BlockedAccounts)),
        new("Languages", () => Controller.RequestChangeScreen(UiScreenType.SettingsLanguageSelection)),
        new("Notice", () => Controller.RequestChangeScreen(UiScreenType.AppStartPolicy)),
    ];

    protected override void Begin()
    {
        Figures.Add(pelto);
        Controller.RequestChangeScreen(UiScreenType.SettingsForGrownUps);
    }

    private sealed class CommunityInstaller : Installer
    {
        public override void InstallBindings() => Bind<Community>().ToInterfaces();
    }

    /// <summary>A community with three users whom the user has blocked; one of them cannot be unblocked.</summary>
    private sealed class Community : IBlockedUsers, IBlockingUserUtility, IImageService
    {
        private readonly List<User> blocked = [.. new[] { "Noa", "Juno", "Kim" }.Select(name => new User(name, name, new(name)))];

        public event Action<IReadOnlyList<User>?, bool>? OnBlockedUsersUpdated;

        public void RequestBlockedUsers() => Tween.Later(0.3, () => OnBlockedUsersUpdated?.Invoke([.. blocked], true));
        public Task<bool> BlockUser(string userId, string userName) => Task.FromResult(false);
        public Task<bool> UnblockUser(string userId) =>
            Task.FromResult(userId != "Kim" && blocked.RemoveAll(user => user.UserId == userId) > 0);
        public Sprite? FetchCreationSprite(string creationId, bool thumbnail) => null;
        public Task<Sprite?> FetchImage(string url, bool useAuthorization) => Task.FromResult<Sprite?>(null);
        public Task<Sprite?> FetchAddressableSprite(string address) => Task.FromResult<Sprite?>(null);
        public Task<Sprite?> FetchAvatar(string avatarId) =>
            Task.FromResult(Packaged.Load<Sprite>(avatarId == "Juno" ? "figures/varno" : "figures/lirra"));
    }
}
