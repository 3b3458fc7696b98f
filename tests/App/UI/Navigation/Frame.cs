using App.AccountService;
using App.Atlases;
using App.Configuration;
using App.Creations.Own;
using App.Data;
using App.Field.Catalogue;
using App.Figures.Connecting;
using App.Instructions;
using App.Play;
using App.Sets.Links;
using App.Toys;
using App.UI.Navigation;
using App.UI.Navigation.Bars;
using App.UI.Navigation.Screens;
using App.UI.Navigation.Transitions;
using App.UI.Notifications;
using App.Utility;
using App.Utility.Texts;
using Engine;
using Engine.Controls;
using Engine.Injection;
using Engine.Objects;
using Engine.Time;

namespace App.Tests.UI.Navigation;

/// <summary>The app's frame with test screens and bars that record their calls.</summary>
internal sealed class Frame : IDisposable
{
    private readonly EngineRun run = EngineRun.StartByHand();
    private readonly UiScreenType[] real;

    /// <param name="real">The app's own screens that the test needs. Others are not made, as each would need services of its own.</param>
    public Frame(params UiScreenType[] real)
    {
        this.real = real;
        LocalizationManagerFacade.Use(new(["en_GB"]));
    }

    public List<string> Calls { get; } = [];
    public Links Links { get; } = new();
    public NavigationView View { get; private set; } = null!;
    public INavigationController Controller { get; private set; } = null!;
    public INavigationModel Model { get; private set; } = null!;

    public string History => string.Join(' ', Model.ScreenHistory.Select(entry => entry.UiScreenType));
    public string Visible => string.Join(' ', View.Object.AllBelow<NavigationScreenBase>().Select(screen => screen.ScreenType));
    public string Bars => string.Join(' ', View.Object.AllBelow<NavigationBarBase>().Select(bar => bar.BarType));

    public TestScreen this[UiScreenType type] => (TestScreen)View.GetScreenFromType(type);

    /// <summary>Registers a test screen in place of the app's own, if the test does not need that one.</summary>
    public void Put(UiScreenType type, UiScreenDisplayLayer layer, Action<TestScreen>? fill = null)
    {
        if (real.Contains(type)) return;
        Templates.Add("Screens/" + type, () =>
        {
            var made = SceneObject.NewUi(type.ToString());
            made.Rect.Fill();
            made.Add<Shape>();
            TimelineTransitionHelper.AddTo(made);
            return made.Add<TestScreen>(screen =>
            {
                (screen.ScreenType, screen.ScreenDisplayLayer, screen.Calls) = (type, layer, Calls);
                screen.DefaultTransitionInType = TransitionConfigType.SceneFadeIn;
                screen.DefaultTransitionOutType = TransitionConfigType.SlideOutToBottom;
                fill?.Invoke(screen);
            });
        }, NavigationView.ScreenTemplateLabel);
    }

    /// <summary>Registers a test bar in place of the app's own.</summary>
    public void PutBar(UiNavigationBarType type) => Templates.Add("Bars/" + type, () =>
    {
        var made = SceneObject.NewUi(type.ToString());
        made.Rect.Fill();
        return made.Add<TestBar>(bar =>
        {
            bar.BarType = type;
            bar.TransitionInType = TransitionConfigType.NavigationBarIn;
            bar.TransitionOutType = TransitionConfigType.NavigationBarOut;
            bar.Calls = Calls;
        });
    }, NavigationView.NavigationBarTemplateLabel);

    public Frame PutUsual()
    {
        UiNavigationBarType[] tabs = [UiNavigationBarType.MainNavigationBar];
        foreach (var type in new[] { UiScreenType.FieldUi, UiScreenType.PlayCenter, UiScreenType.Community })
            Put(type, UiScreenDisplayLayer.Main, screen => screen.NavigationBarType = tabs);
        Put(UiScreenType.Intro, UiScreenDisplayLayer.Main);
        Put(UiScreenType.DeepLinkIntro, UiScreenDisplayLayer.Main);
        Put(UiScreenType.AppStartPolicy, UiScreenDisplayLayer.Main);
        Put(UiScreenType.TrainingGroup, UiScreenDisplayLayer.Overlay, screen => screen.NavigationBarType = tabs);
        Put(UiScreenType.VideoContent, UiScreenDisplayLayer.Overlay, screen => screen.ScreenOverlayLayerPriority = 1);
        Put(UiScreenType.DeviceRoster, UiScreenDisplayLayer.Overlay);
        Put(UiScreenType.Popup, UiScreenDisplayLayer.Popup, screen =>
        {
            screen.DefaultTransitionInType = TransitionConfigType.PopupIn;
            screen.DefaultTransitionOutType = TransitionConfigType.PopupOut;
        });
        PutBar(UiNavigationBarType.MainNavigationBar);
        return this;
    }

    public Frame Open(AppStoreType store = AppStoreType.NoStore, params Installer[] more)
    {
        foreach (var screen in Templates.WithLabel(NavigationView.ScreenTemplateLabel))
            if (screen.Type != typeof(TestScreen) && !real.Any(type => type.ToString() == screen.Name))
                Templates.Add("Screens/" + screen.Name, () => SceneObject.NewUi(screen.Name)); // without the label it is no screen
        Lifecycle.Build(() =>
        {
            // The frame comes first, because some services look for it; its own services are injected once all exist.
            View = Templates.Copy<NavigationView>();
            new SceneObject("Bindings").Add<TimelineGlobalBindingContainer>();
            return Services.Open([new TestInstaller(this, store), new NoAccount.Bindings(), new DataInstaller(),
                new FigureModelManagerInstaller(), new PlayInstaller(), new NavigationInstaller(), new SearchTermsInstaller(),
                new NotificationProviderInstaller(),
                new TimelineInstaller(), new InputDispatcherInstaller(), new ConnectionTestUtilityInstaller(),
                new CreationRemovalInstaller(), .. more]);
        });
        (Controller, Model) = (Services.Current!.Get<INavigationController>(), Services.Current.Get<INavigationModel>());
        return this;
    }

    /// <summary>Opens a frame with the usual screens on the home field.</summary>
    public static Frame AtHome()
    {
        var frame = new Frame().PutUsual().Open();
        Assert.True(HandClock.AdvanceUntil(() => frame.View.LoadingComplete && !frame.Model.IsInTransition()));
        frame.Go(UiScreenType.FieldUi);
        return frame;
    }

    public void Go(UiScreenType type, TransitionConfigType @out = TransitionConfigType.Default,
        TransitionConfigType @in = TransitionConfigType.Default, ScreenParameter? parameters = null)
    {
        Assert.True(Controller.RequestChangeScreen(type, @out, @in, parameters));
        Settle();
        Assert.Equal(type, Controller.CurrentScreenType);
        Calls.Clear();
    }

    /// <summary>Waits until no screen change is running and input is on.</summary>
    public void Settle()
    {
        Assert.True(HandClock.AdvanceUntil(() => !Model.IsInTransition() && Engine.Input.Pointers.On, 5));
        HandClock.Advance(0.5);
        Assert.True(Engine.Input.Pointers.On);
    }

    public void Dispose() => run.Dispose();

    private sealed class TestInstaller(Frame frame, AppStoreType store) : Installer
    {
        public override void InstallBindings()
        {
            Bind<Links>().ToInterfaces().From(frame.Links);
            Bind<BuildConfiguration>().From(new BuildConfiguration { AppStoreType = store });
            Bind<ZORVLauncher>();
            Bind<AtlasManagementSystem>(); // never loads, so that pictures take no time
            Bind<SampleConnections>().ToInterfaces();
            Bind<KnownFriends>();
            Bind<FriendshipManager>();
            Bind<AppFocusUtility>().ToInterfaces().FromNewObject();
            Bind<ParentalGateUtility>().ToInterfaces();
            Bind<OnlineHelpUtility>();
        }
    }
}

internal sealed class Links : IDeepLinkingManager
{
    public UrlContentType DeepLinkContentType { get; set; }
    public string DeepLinkContentId => "";
    public string DeepLinkNavigateToExerciseId => "";
    public bool DeepLinkActivated { get; set; }
    public bool AppAlreadyRunning { get; set; }
    public event Action<UrlContentType, string, string>? DeepLinkActionActivated;

    public void Open(UrlContentType type, string id) => DeepLinkActionActivated?.Invoke(type, id, "");
    public void ActivateDebugDeepLink(string link) => Open(DeepLinkContentType, link);
}

internal sealed class TestScreen : NavigationScreenGeneric<TestScreen.Parameters>
{
    public sealed class Parameters : ScreenParameter;

    public List<string> Calls = [];
    public Parameters? Given;
    public Task Preparation = Task.CompletedTask, CleanUp = Task.CompletedTask;
    public Action? OnBack, OnEnd;
    public bool IsOver;

    public override bool CanComeBack => !IsOver && ScreenType is not (UiScreenType.Popup or UiScreenType.DeepLinkIntro);
    public override bool CanBeInterrupted => ScreenType is not (UiScreenType.AppStartPolicy or UiScreenType.DeviceFlashing);

    public override void Return() => OnBack?.Invoke();
    public override Task PrepareScreenAsync() => Note("prepare", Preparation);
    public override void PrepareAudio() => Note("audio", 0);
    public override void OnInitialTransitionInStart() => Note("first", 0);
    public override void OnTransitionInStart() => Note("in", 0);
    public override void OnTransitionOutStart() => Note("out", 0);
    public override void OnTransitionOutEnd() => Note("left", 0);
    public override Task CleanUpScreenAsync() => Note("clean", CleanUp);
    public override void OnCleanUp() => Note("hidden", 0);

    public override void OnTransitionInEnd()
    {
        Note("there", 0);
        OnEnd?.Invoke();
    }

    public void GoBack() => Return(TransitionConfigType.SlideOutToBottom, TransitionConfigType.None, null, false);

    protected override void SetSpecificParameters(Parameters? parameters) => Given = Note("set", parameters);

    private T Note<T>(string what, T answer)
    {
        Calls.Add($"{ScreenType}.{what}");
        return answer;
    }
}

internal sealed class TestBar : NavigationBarBase
{
    public List<string> Calls = [];

    public override void OnTransitionInStart() => Calls.Add("bar in");
    public override void OnTransitionInEnd() => Calls.Add("bar there");
    public override void OnTransitionOutStart() => Calls.Add("bar out");
    public override void OnTransitionOutEnd() => Calls.Add("bar left");
    public override void OnScreenTransitionInEnd() => Calls.Add("bar's screen there");
}
