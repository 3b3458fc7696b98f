using App;
using App.Creations.Saving;
using App.Creations.Sharing;
using App.Data;
using App.Data.UserCreations;
using App.Play.Recap;
using App.Toys.Levels;
using Desktop.Bench;
using DeviceSdk.Figures;
using Engine.Injection;
using Engine.Media;
using Engine.Objects;
using Engine.Pictures;

namespace Gallery.App;

public sealed class SaveCreationPage : AppPage
{
    private static SharingState sharingState;

    public override string Title => "What was played and built: a photo, a title, and kept";
    public override double BestAfter => 5;

    protected override IEnumerable<PageState> OwnStates =>
    [
        new("With a photo", () => Show(photo: true)), new("Without one", () => Show(photo: false)),
        new("Of a game mode", () => Show(photo: true, gameMode: GameModeCodes.Gnarlok)),
        new("Only to look at", () => Show(photo: true, isEditable: false)),
        new("Shared already", () => Show(photo: true, state: SharingState.WaitingForBackend)),
        new("Signed out", () => Show(photo: true, state: SharingState.LoggedOut)),
        new("A grown-up is needed", () => Show(photo: true, state: SharingState.AccountUpgradeNeeded)),
        new("Large", () => Scenes.FindAny<NavigationScreenSaveCreation>()!.Enlarge()),
        new("Take a photo",
            () => Controller.RequestChangeScreen(UiScreenType.TakePhoto,
                new ScreenParameterTakePhoto { PlayLoopContext = new(UiScreenType.FieldUi, Make(photo: false, 0)) })),
        new("Pull the camera out", () =>
        {
            CameraFeed.PictureFile = null;
            Controller.RequestChangeScreen(UiScreenType.TakePhoto,
                new ScreenParameterTakePhoto { PlayLoopContext = new(UiScreenType.FieldUi) });
        }),
        new("Plug it in", CameraScene.Clear),
        new("Go back", () => Scenes.FindAny<NavigationScreenSaveCreation>()!.Return()),
    ];

    private protected override IEnumerable<Installer> Installers => [new SampleSharing.Bindings()];

    protected override void Begin()
    {
        CameraScene.Hold("81301");
        Show(photo: true);
    }

    private void Show(bool photo, int gameMode = 0, bool isEditable = true, SharingState state = SharingState.Unshared)
    {
        sharingState = state;
        var parameters = new ScreenParameterSaveCreation
        {
            PlayLoopContext = new(UiScreenType.FieldUi, Make(photo, gameMode), GameModeActiveHex: gameMode),
            IsEditable = isEditable,
        };
        Go(() => Controller.CurrentScreenType != UiScreenType.SaveCreation || Controller.RequestChangeScreen(UiScreenType.FieldUi))
            .ContinueWith(_ => Go(() => Controller.RequestChangeScreen(UiScreenType.SaveCreation, parameters)),
                TaskScheduler.FromCurrentSynchronizationContext());
    }

    private static int Make(bool photo, int gameMode)
    {
        var data = Get<IDataManager>();
        var uid = data.SaveNewUserCreationCoinsOnly(86);
        var creation = data.GetUserCreation(uid)!;
        (creation.Title, creation.GameModeActiveHex) = ("Lighthouse", gameMode);
        creation.GameEventList = [Met(GameEvent.PlatformCloudSpinner, 40), Met(GameEvent.EnemyCrab, 26),
            Met(GameEvent.HiddenGemPurple, 20)];
        if (!photo) return uid;
        using var seen = Texture.FromFile(File.ReadAllBytes(CameraFeed.PictureFile!))!;
        data.UpdateUserCreationPhoto(uid, new(seen.ToPng()), new(seen.ToPng()));
        return uid;

        static LevelPlayGameEvent Met(GameEvent kind, int coins) => new(kind, coins, 0, CustomBlockSetting.NotSet);
    }

    private sealed class SampleSharing : ISharingUtility
    {
        public event Action<UserCreation, SharingState>? OnCreationShared { add { } remove { } }

        public Task TryShare(UserCreation userCreation, UserGeneratedPhoto image) => Task.CompletedTask;
        public void UpgradeAccount(UiScreenType returnScreen, Action? callback) => callback?.Invoke();
        public SharingState GetSharingState(UserCreation userCreation) => sharingState;
        public Task<ModerationStatus> GetModerationStatus(UserCreation userCreation) => Task.FromResult(new ModerationStatus(sharingState));
        public Task<bool> CheckPermission() => Task.FromResult(true);

        public sealed class Bindings : Installer
        {
            public override void InstallBindings() => Bind<SampleSharing>().ToInterfaces();
        }
    }
}
