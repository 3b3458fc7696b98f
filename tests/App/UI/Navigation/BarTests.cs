using App.AccountService;
using App.Audio;
using App.Configuration;
using App.Data;
using App.Field.Home;
using App.Figures.Bar;
using App.Play;
using App.Play.GameModes;
using App.Play.Levels;
using App.Toys;
using App.Toys.Levels;
using App.UI.Navigation;
using App.UI.Navigation.Bars;
using App.UI.Navigation.Screens;
using App.Utility;
using DeviceSdk.Figures;
using Engine.Controls;
using Engine.Injection;
using Engine.Input;
using Engine.Objects;
using Engine.Time;
using static App.UiScreenType;

namespace App.Tests.UI.Navigation;

public sealed class BarTests : IDisposable
{
    private static readonly GameModeEventData noGameMode = new(0), tiptoe = new(GameModeCodes.Gnarlok);

    private readonly Frame frame = new();
    private readonly Play play = new();
    private readonly Internet internet = new();

    public void Dispose() => frame.Dispose();

    private FigureModelManager Figures => Services.Current!.Get<FigureModelManager>();
    private T Bar<T>() where T : NavigationBarBase => frame.View.Object.AllBelow<T>(Inactive.Include).Single();

    private void Open(params UiNavigationBarType[] bars)
    {
        frame.PutUsual();
        Templates.Add("Bars/MainNavigationBar", TabBar.Make, NavigationView.NavigationBarTemplateLabel);
        foreach (var type in new[] { FieldUi, PlayCenter, Community, LevelPlayRecap })
            frame.Put(type, UiScreenDisplayLayer.Main, screen => screen.NavigationBarType = bars);
        foreach (var type in new[] { TrainingGroup, VideoContent, LevelPlayScreen, TakePhoto, SaveCreation, PeltoAndSettings })
            frame.Put(type, UiScreenDisplayLayer.Overlay, screen => screen.NavigationBarType = bars);
        frame.Open(AppStoreType.NoStore, new BarInstaller(play, internet));
        Assert.True(HandClock.AdvanceUntil(() => frame.View.LoadingComplete && !frame.Model.IsInTransition()));
        frame.Go(FieldUi);
    }

    [Fact]
    public void The_highlighted_tab_follows_the_screen()
    {
        Open(UiNavigationBarType.MainNavigationBar);
        var hub = Bar<NavigationBarHub>();
        var heard = new List<MoskScene>();
        using var listening = FeedbackEventBus.BeginSceneChange.Subscribe(heard.Add);
        string OpenTab() =>
            string.Join(' ', hub.SpriteStateSwitchers.Where(tab => tab.Image.Sprite == tab.ActiveSprite).Select(tab => tab.Name));
        Assert.Equal("Home", OpenTab());

        var icon = hub.CommunityButton.Content!.Child("Icon")!.Rect;
        var (place, middle) = (Hand.Middle(icon), Hand.Middle(hub.CommunityButton.Rect));
        Hand.Press(middle);
        HandClock.Advance(0.1);
        Assert.InRange((Hand.Middle(icon) - place).Length(), 0.1, 2); // the icon shrinks around its own middle
        Hand.Release(middle);
        HandClock.Advance(HandClock.FrameTime);
        hub.SetPlayCenterLayout(); // refused, because a screen change is running
        Assert.Equal("Community", OpenTab());
        frame.Settle();
        Assert.Equal((Community, "Community"), (frame.Controller.CurrentScreenType, OpenTab()));
        frame.Go(TrainingGroup); // this screen has no tab of its own
        Assert.Equal("Community", OpenTab());
        frame.Go(PlayCenter);
        Assert.Equal("Play", OpenTab());
        Assert.Equal([MoskScene.COMMUNITY], heard);

        play.Change(tiptoe);
        Assert.True(hub.PlayCenterActiveGameMode.Active);
        play.Change(noGameMode);
        Assert.False(hub.PlayCenterActiveGameMode.Active);
        frame.View.Object.DestroyNow();
        play.Change(tiptoe);
        NavigationEventBus.OnScreenChanging.Publish(Community); // must not reach the destroyed bar
    }

    [Fact]
    public void The_connection_is_checked_until_it_is_back()
    {
        Open(UiNavigationBarType.InternetConnection);
        var news = new List<bool>();
        using var listening = NavigationEventBus.OnInternetConnectionReturned.Subscribe(news.Add);
        HandClock.Advance(5);
        Assert.Equal((1, 0), (internet.Checks, news.Count)); // the connection was never lost

        internet.IsThere = false;
        NavigationEventBus.OnNoInternetConnectionDetected.Publish();
        HandClock.Advance(3.5);
        Assert.Equal((4, 0), (internet.Checks, news.Count));
        internet.IsThere = true;
        HandClock.Advance(5);
        Assert.Equal(5, internet.Checks);
        Assert.Equal([true], news);

        internet.IsThere = false;
        NavigationEventBus.OnNoInternetConnectionDetected.Publish();
        HandClock.Advance(2);
        frame.Go(DeviceRoster); // this screen shows no bar, but others still wait for the connection
        internet.IsThere = true;
        HandClock.Advance(2);
        Assert.Equal([true, true], news);

        internet.Checks = 0;
        NavigationEventBus.OnNoInternetConnectionDetected.Publish();
        HandClock.Advance(2);
        Assert.Equal(1, internet.Checks);

        frame.View.Object.DestroyNow();
        NavigationEventBus.OnNoInternetConnectionDetected.Publish();
        HandClock.Advance(2);
        Assert.Equal(1, internet.Checks);
    }

    [Fact]
    public void A_level_started_by_a_figure_leads_back_to_the_right_screen()
    {
        Open(UiNavigationBarType.InvisiblePlayPortal);
        Assert.Equal("on", play.Last);
        frame.Go(TrainingGroup);
        Assert.Equal("on TrainingGroup Training", play.Last);
        frame.Go(VideoContent);
        Assert.Equal("on TrainingGroup Training", play.Last);
        frame.Go(Popup);
        Assert.Equal("on VideoContent Regular", play.Last);
        frame.Go(LevelPlayScreen);
        Assert.Equal("on Popup Regular", play.Last);
        frame.Go(TrainingGroup);
        frame.Go(LevelPlayScreen);
        Assert.Equal("on TrainingGroup Training", play.Last); // the level keeps the context of the training page

        play.Change(tiptoe);
        frame.Go(TrainingGroup);
        Assert.Equal("on", play.Last); // a level in a game mode does not count as training
        frame.Go(TakePhoto);
        Assert.Equal("on FieldUi Regular", play.Last);

        play.Calls.Clear();
        frame.Go(SaveCreation);
        Assert.Empty(play.Calls);
        frame.Go(DeviceRoster);
        Assert.Equal("off", play.Last);
    }

    [Fact]
    public void A_bar_that_was_covered_by_popups_receives_each_change_only_once()
    {
        Open(UiNavigationBarType.DeepLinking, UiNavigationBarType.InvisiblePlayPortal);
        for (var i = 0; i < 3; i++)
        {
            frame.Go(Popup);
            frame.Go(FieldUi, TransitionConfigType.PopupOut, TransitionConfigType.None);
        }
        play.Calls.Clear();
        frame.Model.SetDeepLinkFadeToBlack(false);
        Assert.Equal(["on"], play.Calls);
        Assert.Single(play.Watchers);
        frame.Go(DeviceRoster);
        play.Calls.Clear();
        frame.Model.SetDeepLinkFadeToBlack(false);
        Assert.Empty(play.Calls);
        Assert.Empty(play.Watchers);
    }

    [Fact]
    public void The_bar_shows_figures_that_connect_change_their_costume_and_disconnect()
    {
        Open(UiNavigationBarType.TovanBar);
        var bar = Bar<NavigationDrumbo>();
        var sounds = new List<string>();
        using var on = FeedbackEventBus.OnCostumeChangeIn.Subscribe(() => sounds.Add("in"));
        using var off = FeedbackEventBus.OnCostumeChangeOut.Subscribe(() => sounds.Add("out"));
        string Seats() => string.Join(' ',
            bar.DrumboFigures.Select(seat => seat.Container.AnchorHigh.Y == 1 ? seat.Container.Object.Get<Picture>()!.Sprite!.Name : "-"));
        var (pelto, varno) = (new SampleFigure(FigureType.Pelto, "Pelto Ab3x_a_b"), new SampleFigure(FigureType.Varno, "Varno Cd4y"));
        Assert.True(bar.ConnectionPrompt.Object.Active);
        Assert.Equal(bar.ConnectionPrompt.ConnectPromptText.DrawnWidth + 44, bar.ConnectionPrompt.Rect.Width);

        Figures.Add(pelto);
        Figures.Add(varno);
        HandClock.Advance(0.4);
        var (peltoPicture, varnoPicture) = (Seats().Split(' ')[0], Seats().Split(' ')[1]);
        Assert.False(bar.ConnectionPrompt.Object.Active);
        Assert.Equal((true, false), (bar.DrumboFigures[0].FigureCustomIcon.Object.Active,
            bar.DrumboFigures[1].FigureCustomIcon.Object.Active));

        pelto.PutOn(OutfitValue.FoxOutfit); // the first costume that it reports is not a change
        HandClock.Advance(0.7);
        Assert.Empty(sounds);
        var fox = Seats().Split(' ')[0];
        Assert.NotEqual(peltoPicture, fox);
        pelto.PutOn(OutfitValue.NoOutfit);
        HandClock.Advance(0.2);
        Assert.Equal($"- {varnoPicture}", Seats());
        HandClock.Advance(0.5);
        Assert.Equal($"{peltoPicture} {varnoPicture}", Seats());
        Assert.Equal(["out"], sounds);

        Figures.Remove(pelto.Device.DeviceID);
        HandClock.Advance(0.7);
        Assert.Equal($"{varnoPicture} -", Seats());
        frame.Go(DeviceRoster);
        Figures.Remove(varno.Device.DeviceID);
        Figures.Add(pelto); // while the bar is hidden
        frame.Go(FieldUi);
        HandClock.Advance(0.5);
        Assert.Equal($"{peltoPicture} -", Seats());

        Hand.Tap(bar.DrumboButton.Rect);
        frame.Settle();
        Assert.Equal(PeltoAndSettings, frame.Controller.CurrentScreenType);
        frame.Go(FieldUi);
        Figures.Remove(pelto.Device.DeviceID);
        Hand.Tap(bar.ConnectionPrompt.Rect);
        frame.Settle();
        Assert.Equal(FieldUi, Assert.IsType<ScreenParameterDevicePairing>(frame.Model.CurrentParameters).ReturnScreenType);

        frame.View.Object.DestroyNow();
        Figures.Add(pelto); // must not reach the destroyed bar
    }

    private sealed class BarInstaller(Play play, Internet internet) : Installer
    {
        public override void InstallBindings()
        {
            Bind<Play>().ToInterfaces().From(play);
            Bind<Internet>().ToInterfaces().From(internet);
            Bind<GameModeEventDataCollection>().From(new GameModeEventDataCollection([noGameMode, tiptoe]));
        }
    }

    private sealed class Internet : IConnectionTestUtility
    {
        public bool IsThere = true;
        public int Checks;
        public void CancelConnectionCheck() { }
        public Task<bool> CheckConnectionWithNotification() => CheckConnection();
        public bool IsMobileConnection() => false;

        public Task<bool> CheckConnection()
        {
            Checks++;
            return Task.FromResult(IsThere);
        }
    }

    /// <summary>Records what a figure would start.</summary>
    private sealed class Play : IPlayLauncher, IGameModeProvider, IGameModel
    {
        public List<IGameView> Watchers { get; } = [];
        public List<string> Calls { get; } = [];
        public string Last => Calls[^1];
        public GameModeEventData CurrentGameMode { get; private set; } = noGameMode;
        public event Action<GameModeEventData, ReasonForGameModeChange>? GameModeChanged;

        public void InitObserver(ref Action<IGameView>? addObserverCallback, ref Action<IGameView>? removeObserverCallback) =>
            (addObserverCallback, removeObserverCallback) = (Watchers.Add, view => Watchers.Remove(view));

        public void Change(GameModeEventData mode)
        {
            CurrentGameMode = mode;
            GameModeChanged?.Invoke(mode, ReasonForGameModeChange.ReportedByFigure);
        }

        public void Activate() => Calls.Add("on");
        public void Activate(PlayLoopContext context) => Calls.Add($"on {context.PostGameLoopTargetScreen} {context.CreationType}");
        public void Deactivate() => Calls.Add("off");
        public void StartPlay() => Calls.Add("play");

        event Action<ScreenParameterLevelPlay>? IPlayLauncher.OnNewLevelPlayRequested { add { } remove { } }
        string? IGameModeProvider.LevelPlayer => null;
        void IGameModeProvider.Reset() { }
        IGameModeController? IGameModeProvider.GetGameModeController(SceneObject container) => null;
        void IGameModel.AddReportedPost(string postId) { }
        void IGameModel.AddFavoriteContent(string identifier) { }
        void IGameModel.RemoveFavoriteContent(string identifier) { }
        void IGameModel.SetExerciseCompleted(int uid) { }
        void IGameModel.SyncStateController(bool isLoginSync) { }
        Task<ResetResult> IGameModel.ResetProgress() => Task.FromResult(ResetResult.Done);
        void IGameModel.AddToTotalCoinCount(int amount) { }
        void IGameModel.SaveRace(int coins) { }
    }
}
