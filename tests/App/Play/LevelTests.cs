using App.Analytics;
using App.Data;
using App.Figures;
using App.Play;
using App.Play.Events;
using App.Play.GameModes;
using App.Tests.UI.Navigation;
using App.UI.Navigation;
using App.UI.Navigation.Screens.LevelPlay;
using DeviceSdk.Figures;
using Engine.Injection;
using Engine.Time;
using static App.UI.Navigation.UiScreenType;

namespace App.Tests.Play;

/// <summary>From a figure that begins to play to the coins that are the user's.</summary>
public sealed class LevelTests : IDisposable
{
    private readonly Frame frame;
    private readonly SampleFigure pelto = new(FigureType.Pelto, "Pelto");
    private readonly List<int> offloaded = [];
    private readonly IDisposable listening;

    public LevelTests()
    {
        frame = new Frame().PutUsual();
        frame.Put(LevelPlayScreen, UiScreenDisplayLayer.Overlay);
        frame.Open(App.Configuration.AppStoreType.NoStore, new NoAccount.Bindings());
        Assert.True(HandClock.AdvanceUntil(() => frame.View.LoadingComplete && !frame.Model.IsInTransition()));
        frame.Go(FieldUi);
        Get<FigureModelManager>().Add(pelto);
        listening = AnalyticsEventBus.OffloadingCoinsEvent.Subscribe(offloaded.Add);
    }

    public void Dispose()
    {
        listening.Dispose();
        frame.Dispose();
    }

    private static T Get<T>() where T : class => Services.Current!.Get<T>();
    private static int Coins => Get<IDataManager>().GetTotalCoinCount();
    private void Enter(GamePlayStateValue state) => pelto.Tell(EventSystemType.States, (int)StateDescriptor.GamePlayState, (int)state);
    private void Races(RaceStateValue state) => pelto.Tell(EventSystemType.RaceModeEgress, (int)RaceModeEgressDescriptor.RaceState, (int)state);
    private void Earn(GameEvent kind, int total) => pelto.Tell(EventSystemType.ConnectedCoinCollection, (int)kind, total);
    private void Score(int coins) => pelto.Tell(EventSystemType.LevelPlay, (int)LevelPlayDescriptors.LevelPlayCoinScore, coins);

    [Fact]
    public void A_figure_starts_a_level_only_where_a_screen_allows_it()
    {
        var launcher = Get<IPlayLauncher>();
        var game = Get<IGameController>();
        Enter(GamePlayStateValue.LevelPlay);
        Assert.False(game.IsInLevelPlay);
        Enter(GamePlayStateValue.FreePlay);

        launcher.Activate();
        pelto.Tell(EventSystemType.Commands, (int)EgressCommandDescriptor.TagId, (int)TagId.SpecialPortalCannon);
        Enter(GamePlayStateValue.LevelPlay);
        Assert.True(game.IsInLevelPlay);
        frame.Settle();
        var context = Assert.IsType<ScreenParameterLevelPlay>(frame.Model.CurrentParameters).PlayLoopContext;
        Assert.Equal((LevelPlayScreen, FieldUi, PlayPortalType.Cannon), (frame.Controller.CurrentScreenType, context.PostGameLoopTargetScreen, context.PlayPortalType));

        // While the level is shown the next one begins on the same screen.
        var again = new List<ScreenParameterLevelPlay>();
        launcher.OnNewLevelPlayRequested += again.Add;
        game.EndLevelPlay();
        Enter(GamePlayStateValue.FreePlay);
        Enter(GamePlayStateValue.LevelPlay);
        Assert.Equal(FieldUi, Assert.Single(again).PlayLoopContext.PostGameLoopTargetScreen);
    }

    [Fact]
    public void Coins_are_the_users_at_the_end_with_those_earned_alone()
    {
        var game = Get<GameController>();
        var finals = 0;
        game.OnAllCoinsCollected += () => finals++;
        pelto.State.Add(new(EventSystemType.DisconnectedData, (int)DisconnectedDataDescriptor.LevelPlay, 12));
        Get<FigureModelManager>().Remove(pelto.Device.DeviceID);
        Get<FigureModelManager>().Add(pelto);
        Earn(GameEvent.ColorBlue, 50); // before the level
        game.StartLevelPlay(0);
        Earn(GameEvent.ColorBlue, 20);
        Earn(GameEvent.EnemyCrab, 8);
        Score(30);
        Score(30);
        game.EndLevelPlay();
        game.EndLevelPlay();
        Earn(GameEvent.ColorBlue, 60); // too late
        Assert.Equal((42, 1, 0), (Coins, finals, game.DisconnectedPlayCoins));
        Assert.Equal([12], offloaded);
        Assert.Equal(30, game.LevelPlayGameEventCollection!.TotalCoins);
    }

    [Fact]
    public void A_level_that_goes_on_after_a_lost_link_counts_only_what_is_new()
    {
        var game = Get<GameController>();
        var figures = Get<FigureModelManager>();
        Enter(GamePlayStateValue.LevelPlay);
        game.StartLevelPlay(0);
        Earn(GameEvent.ColorBlue, 5);
        figures.Remove(pelto.Device.DeviceID);
        game.EndLevelPlay();
        pelto.State.Add(new(EventSystemType.States, (int)StateDescriptor.GamePlayState, (int)GamePlayStateValue.LevelPlay));
        figures.Add(pelto);
        game.StartLevelPlay(0);
        Earn(GameEvent.ColorBlue, 7);
        Earn(GameEvent.EnemyCrab, 1);
        Enter(GamePlayStateValue.LevelPlayFinish);
        Score(9); // one has got lost on its way
        game.EndLevelPlay();
        Assert.Equal(9, Coins);

        Enter(GamePlayStateValue.LevelPlay);
        game.StartLevelPlay(0);
        Earn(GameEvent.ColorBlue, 8);
        game.EndLevelPlay();
        Assert.Equal(17, Coins);
    }

    [Fact]
    public void A_figure_that_plays_on_its_own_way_loses_nothing()
    {
        var game = Get<GameController>();
        Enter(GamePlayStateValue.FreePlay);
        Enter(GamePlayStateValue.LevelPlay); // while a screen is shown that allows no level
        Earn(GameEvent.ColorBlue, 4);
        Earn(GameEvent.ColorBlue, 6);
        Enter(GamePlayStateValue.LevelPlayFinish);
        Score(6);
        Assert.Equal((6, false), (Coins, game.IsInLevelPlay));

        // A friend begins a level while it still celebrates; then it joins in, and begins once more.
        game.StartLevelPlay(0);
        Score(6);
        foreach (var earned in (int[])[3, 2])
        {
            Enter(GamePlayStateValue.LevelPlay);
            Earn(GameEvent.ColorBlue, earned);
            Enter(GamePlayStateValue.LevelPlayFinish);
            Score(earned);
        }
        game.EndLevelPlay();
        Assert.Equal(11, Coins);
    }

    [Fact]
    public void A_race_whose_countdown_nobody_heard_still_has_its_screen()
    {
        Races(RaceStateValue.CountdownStarted);
        Get<IPlayLauncher>().Activate();
        Races(RaceStateValue.RaceStarted);
        frame.Settle();
        var context = Assert.IsType<ScreenParameterLevelPlay>(frame.Model.CurrentParameters).PlayLoopContext;
        Assert.Equal((LevelPlayScreen, FieldUi, true), (frame.Controller.CurrentScreenType, context.PostGameLoopTargetScreen, context.IsRace));
    }

    [Fact]
    public void A_race_that_is_given_up_leads_back()
    {
        Get<IPlayLauncher>().Activate();
        Races(RaceStateValue.CountdownStarted);
        frame.Settle();
        Assert.Equal((LevelPlayScreen, false), (frame.Controller.CurrentScreenType, Get<IGameController>().IsInLevelPlay));
        Races(RaceStateValue.CountdownStarted); // the second figure
        Races(RaceStateValue.RaceEnded);
        frame.Settle();
        Assert.Equal(FieldUi, frame.Controller.CurrentScreenType);

        Races(RaceStateValue.CountdownStarted);
        Races(RaceStateValue.RaceStarted);
        Races(RaceStateValue.RaceEnded);
        frame.Settle();
        Assert.Equal((LevelPlayScreen, true), (frame.Controller.CurrentScreenType, Get<IGameController>().IsInLevelPlay));
    }

    [Fact]
    public void The_game_mode_is_what_the_figure_says_and_ends_with_the_last_one()
    {
        var provider = Get<IGameModeProvider>();
        var changes = new List<string>();
        provider.GameModeChanged += (mode, reason) => changes.Add($"{mode.GameModeActiveHex:X4} {reason}");
        void Report(AppGameModeCommonEgressDescriptors what, int code) => pelto.Tell(EventSystemType.AppGameModeCommonEgress, (int)what, code);
        Report(AppGameModeCommonEgressDescriptors.Ready, -1);
        Report(AppGameModeCommonEgressDescriptors.Ready, 0x0300);
        Report(AppGameModeCommonEgressDescriptors.Ready, 0x0700); // of a newer figure
        Report(AppGameModeCommonEgressDescriptors.Finish, 0);
        Report(AppGameModeCommonEgressDescriptors.Ready, 0x0100);
        Get<FigureModelManager>().Remove(pelto.Device.DeviceID);
        Assert.Equal(["0300 ReportedByFigure", "0000 ReportedByFigure", "0100 ReportedByFigure", "0000 FigureDisconnected"], changes);
    }
}
