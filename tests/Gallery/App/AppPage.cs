using App;
using App.AccountService;
using App.Atlases;
using App.Configuration;
using App.Creations.Own;
using App.Data;
using App.Field.Catalogue;
using App.Field.Scanning;
using App.Field.Training;
using App.Figures.Connecting;
using App.Figures.Pictures;
using App.Figures.Updating;
using App.Instructions;
using App.Play;
using App.Play.Recap;
using App.Sets.Links;
using App.Start;
using App.Toys;
using App.Toys.Levels;
using App.UI.CanvasCamera;
using App.UI.Navigation;
using App.UI.Navigation.Transitions;
using App.UI.Notifications;
using App.Utility;
using App.Videos;
using DeviceSdk.Devices;
using DeviceSdk.Manager;
using Engine.Injection;
using Engine.Input;
using Engine.Objects;
using Engine.Storage;
using Engine.ThreeD;
using Engine.Time;
using Gallery.FigureSimulator;

namespace Gallery.App;

/// <summary>A page in the app's own frame, with its screens, bars and services, but without an account and a back end.</summary>
public abstract class AppPage : LocalizedPage
{
    private static Services? services;

    private protected FigureModelManager Figures => services!.Get<FigureModelManager>();
    private protected INavigationController Controller => services!.Get<INavigationController>();
    private protected INavigationModel Model => services!.Get<INavigationModel>();
    private protected static T Get<T>() where T : class => services!.Get<T>();

    /// <summary>Long enough for the frame to create its screens.</summary>
    public override double BestAfter => 3;

    protected sealed override void BuildContent(SceneObject root)
    {
        services?.Dispose(); // the services of the previous page
        _ = SharedToys.Box; // must replace the native module before the app uses it
        if (!Clock.IsHandDriven) Folders.User = Path.Combine(Folders.Home, "companion-gallery"); // never the child's own data
        Pointers.On = true; // the previous page may have been left during a screen change
        NetworkReachabilityOverride.HasConnectionOverride = true; // the connection cannot be checked without an account service
        services = Lifecycle.Build(() =>
        {
            // The frame comes first, because some services look for it; its own services are injected once all exist.
            AppScenes.AddTabs();
            Templates.Copy<NavigationView>().Object.Add<CanvasCameraSource>(source => source.CanvasCamera = Camera.ForUi("CanvasCamera"));
            new SceneObject("Bindings").Add<TimelineGlobalBindingContainer>();
            return Services.Open([new PageInstaller(), new CanvasCameraInstaller(), new NoAccount.Bindings(), new PlayInstaller(),
                new ReviewInstaller(), new AtlasManagementSystemInstaller(), new DataInstaller(), new NotificationProviderInstaller(),
                new NavigationInstaller(), new SearchTermsInstaller(), new TimelineInstaller(), new InputDispatcherInstaller(),
                new ConnectionTestUtilityInstaller(),
                new DownloadManagementSystemInstaller(), new DelayedInvocationInstaller(), new BellyScreenAnimationCollectionInstaller(),
                new OnlineHelpUtilityInstaller(), new ParentalGateUtilityInstaller(), new TrainingUtilityInstaller(),
                new SetRemovalInstaller(), new CreationRemovalInstaller(),
                new QrDecoderInstaller(), new UrlParserInstaller(), .. Installers]);
        });
        Start(root).Unawaited();
    }

    private protected virtual IEnumerable<Installer> Installers => [];

    /// <summary>Offers a state for each game mode, which gets the mode's code.</summary>
    private protected IEnumerable<PageState> EachGameMode(Action<int> show)
    {
        var words = Texts.GetLocaleTerms("en-GB"); // a state keeps its name when the language changes
        foreach (var mode in Get<GameModeEventDataCollection>().AllGameModes.Reverse())
            if (mode.GameModeViewData is { } look) yield return new(words[look.Title], () => show(mode.GameModeActiveHex));
    }

    /// <summary>Called once the home field is shown.</summary>
    protected virtual void Begin() { }

    /// <summary>Requests a screen change once no other is running, because it would be refused before, and waits for its end.</summary>
    private protected async Task Go(Func<bool> request)
    {
        await Frames.Until(() => !Model.IsInTransition());
        request();
        await Frames.Until(() => !Model.IsInTransition());
    }

    private async Task Start(SceneObject root)
    {
        await Frames.Until(() => Model.ScreenHistory.Count > 0);
        await Go(() => Controller.RequestChangeScreen(UiScreenType.FieldUi));
        if (!root.IsGone) Begin();
    }

    private sealed class PageInstaller : Installer
    {
        public override void InstallBindings()
        {
            Bind<BuildConfiguration>().From(new BuildConfiguration());
            Bind<FigureModelManager>().ToSelfAndInterfaces();
            // Pages with toys bind real connections in their place.
            Bind<SampleConnections>().ToInterfaces();
            Bind<IZEKODeviceManager>().From(static _ => ZEKODeviceManager.Instance ?? ZEKODeviceManager.Initialize());
            Bind<DeviceFlashStepProvider>();
            Bind<DeviceFlashManager>().ToInterfaces();
            Bind<KnownFriends>();
            Bind<FriendshipManager>();
            Bind<AppFocusUtility>().ToInterfaces().FromNewObject();
            Bind<ParentalGateUtility>().ToInterfaces();
            Bind<OnlineHelpUtility>();
            Bind<ZORVLauncher>();
        }
    }
}
