using App;
using App.AccountService;
using App.Creations.Own;
using App.Creations.Sharing;
using App.Data;
using App.Data.UserCreations;
using App.Toys.Levels;
using App.UI.Navigation;
using Desktop.Bench;
using DeviceSdk.Figures;
using Engine.Injection;
using Engine.Media;
using Engine.Pictures;

namespace Gallery.App;

public sealed class OwnCreationPage : AppPage
{
    private static ModerationStatus status = new(SharingState.Unshared);
    private static bool hasPhoto = true;

    public override string Title => "An own creation, and what became of it in the community";
    public override double BestAfter => 5;

    protected override IEnumerable<PageState> OwnStates =>
    [
        .. Enum.GetValues<SharingState>().Where(static state => state < SharingState.None)
            .Select(state => new PageState($"{state}", () => Show(new(state)))),
        new("Rejected",
            () => Show(new(SharingState.ShareRejected, Reasons: ["We cannot see the whole creation", "The photo is a little too dark"]))),
        new("Appealed", () => Show(new(SharingState.ShareRejected, IsAppealed: true, ["The photo is a little too dark"]))),
        new("Without a photo", () =>
        {
            hasPhoto = false;
            Show(new(SharingState.Unshared));
        }),
        new("Menu", () => Page.EllipsisMenu.Menu.Open(instant: false)),
        new("Delete", () => Page.EllipsisMenu.Menu.Content.Children[^1].Get<global::App.UI.EllipsisMenu.MenuItem>()!.Button.Click()),
        new("Large", () => Page.OpenFullscreenPressed()),
    ];

    private protected override IEnumerable<Installer> Installers => [new SampleCommunity.Bindings()];

    private static NavigationScreenLocalUserCreation Page =>
        (NavigationScreenLocalUserCreation)Get<NavigationView>().GetScreenFromType(UiScreenType.LocalUserCreationContent);

    protected override void Begin()
    {
        hasPhoto = true;
        Show(status = new(SharingState.Unshared));
    }

    private void Show(ModerationStatus shown)
    {
        status = shown;
        var data = Get<IDataManager>();
        var creation = data.GetUserCreation(data.SaveNewUserCreationCoinsOnly(112))!;
        creation.Title = "Storm Castle";
        creation.PlayPortalType = PlayPortalType.YellowPortal;
        creation.GameModeActiveHex = GameModeCodes.Gnarlok;
        creation.GameEventList = hasPhoto
            ? [Met(GameEvent.HiddenGemPurple, 66), Met(GameEvent.GestureJump, 46)]
            : [Met(GameEvent.GestureJump, 112)];
        Go(() => Controller.CurrentScreenType != UiScreenType.LocalUserCreationContent
            || Controller.RequestChangeScreen(UiScreenType.FieldUi))
            .ContinueWith(
                _ => Go(() => Controller.RequestChangeScreen(UiScreenType.LocalUserCreationContent, new ScreenParameterUserCreation
                {
                    MoskInspirationContentData = new(creation),
                    ReturnScreenType = UiScreenType.FieldUi,
                })), TaskScheduler.FromCurrentSynchronizationContext());

        static LevelPlayGameEvent Met(GameEvent kind, int coins) => new(kind, coins, 0, CustomBlockSetting.NotSet);
    }

    /// <summary>Reports the sharing state that is chosen with the page's buttons.</summary>
    private sealed class SampleCommunity : ISharingUtility, IImageService
    {
        public event Action<UserCreation, SharingState>? OnCreationShared { add { } remove { } }

        public Task TryShare(UserCreation userCreation, UserGeneratedPhoto image) => Task.CompletedTask;
        public void UpgradeAccount(UiScreenType returnScreen, Action? callback) => callback?.Invoke();
        public SharingState GetSharingState(UserCreation userCreation) =>
            status.State is SharingState.AwaitingApproval or SharingState.ShareAccepted or SharingState.ShareRejected
                ? SharingState.WaitingForBackend
                : status.State;
        public Task<ModerationStatus> GetModerationStatus(UserCreation userCreation) => Task.FromResult(status);
        public Task<bool> CheckPermission() => Task.FromResult(true);

        public Sprite? FetchCreationSprite(string creationId, bool thumbnail)
        {
            if (!hasPhoto) return null;
            CameraScene.Hold("81301");
            return new(Texture.FromFile(File.ReadAllBytes(CameraFeed.PictureFile!))!);
        }

        public Task<Sprite?> FetchAddressableSprite(string address) => Task.FromResult<Sprite?>(null);
        public Task<Sprite?> FetchImage(string url, bool useAuthorization) => Task.FromResult<Sprite?>(null);
        public Task<Sprite?> FetchAvatar(string avatarId) => Task.FromResult<Sprite?>(null);

        public sealed class Bindings : Installer
        {
            public override void InstallBindings() => Bind<SampleCommunity>().ToInterfaces();
        }
    }
}
