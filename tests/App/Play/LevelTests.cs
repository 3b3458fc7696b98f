using App.Counts;
using App.Data;
using App.Data.UserData;
using App.Play;
using App.Play.GameModes;
using App.Play.Levels;
using App.Tests.UI.Navigation;
using App.Toys;
using App.Toys.Levels;
using App.UI.Navigation;
using DeviceSdk.Figures;
using Engine.Injection;
using Engine.Time;
using static App.UiScreenType;

namespace App.Tests.Play;

/// <summary>Levels, from the figure's start to the coins in the user's total.</summary>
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

    private void Disconnect() => Get<FigureModelManager>().Remove(pelto.Device.DeviceID);

    private void Enter(GamePlayStateValue state) => pelto.Tell(EventSystemType.States, (int)StateDescriptor.GamePlayState, (int)state);
    private void Races(RaceStateValue state) =>
        pelto.Tell(EventSystemType.RaceModeEgress, (int)RaceModeEgressDescriptor.RaceState, (int)state);
    private void Earn(GameEvent kind, int total) => pelto.Tell(EventSystemType.ConnectedCoinCollection, (int)kind, total);

    /// <summary>Ends the figure's level.</summary>
    /// <param name="ticks">The level's duration in tenths of a second.</param>
    private void PlayFor(int ticks)
    {
        pelto.Tell(EventSystemType.AppGameModeCommonEgress, (int)AppGameModeCommonEgressDescriptors.ElapsedTimeInLevelPlay, ticks);
        Enter(GamePlayStateValue.LevelPlayFinish);
    }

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
        Assert.Equal((LevelPlayScreen, FieldUi, PlayPortalType.Cannon),
            (frame.Controller.CurrentScreenType, context.PostGameLoopTargetScreen, context.PlayPortalType));

        // While the level is shown the next one begins on the same screen.
        var again = new List<ScreenParameterLevelPlay>();
        launcher.OnNewLevelPlayRequested += again.Add;
        game.EndLevelPlay();
        Enter(GamePlayStateValue.FreePlay);
        Enter(GamePlayStateValue.LevelPlay);
        Assert.Equal(FieldUi, Assert.Single(again).PlayLoopContext.PostGameLoopTargetScreen);
    }

    /// <summary>Both figures were connected on a screen that allows no level. The friend tells last, but does not play.</summary>
    [Fact]
    public void A_level_that_is_shown_late_has_the_portal_of_the_figure_that_plays_it()
    {
        pelto.Tell(EventSystemType.Commands, (int)EgressCommandDescriptor.TagId, (int)TagId.SpecialPortalCannon);
        Enter(GamePlayStateValue.LevelPlay);
        var varno = new SampleFigure(FigureType.Varno, "Varno");
        Get<FigureModelManager>().Add(varno);
        varno.Tell(EventSystemType.Commands, (int)EgressCommandDescriptor.TagId, (int)TagId.StartPortalVarno);
        varno.Tell(EventSystemType.States, (int)StateDescriptor.GamePlayState, (int)GamePlayStateValue.FreePlay);
        Get<IPlayLauncher>().Activate();
        frame.Settle();
        Assert.Equal(PlayPortalType.Cannon,
            Assert.IsType<ScreenParameterLevelPlay>(frame.Model.CurrentParameters).PlayLoopContext.PlayPortalType);
    }

    [Theory, InlineData(false), InlineData(true)]
    public void A_level_that_is_shown_late_is_not_mixed_up_with_one_that_the_child_has_left(bool wasRace)
    {
        var (launcher, varno) = (Get<IPlayLauncher>(), new SampleFigure(FigureType.Varno, "Varno"));
        launcher.Activate();
        pelto.Tell(EventSystemType.Commands, (int)EgressCommandDescriptor.TagId, (int)TagId.SpecialPortalCannon);
        if (wasRace) Races(RaceStateValue.RaceStarted);
        else Enter(GamePlayStateValue.LevelPlay);
        frame.Settle();
        launcher.Deactivate();
        Get<IGameController>().EndLevelPlay();
        frame.Go(FieldUi);
        Get<FigureModelManager>().Add(varno);
        varno.Tell(EventSystemType.Commands, (int)EgressCommandDescriptor.TagId, (int)TagId.StartPortalVarno);
        varno.Tell(EventSystemType.States, (int)StateDescriptor.GamePlayState, (int)GamePlayStateValue.LevelPlay);
        launcher.Activate();
        frame.Settle();
        var context = Assert.IsType<ScreenParameterLevelPlay>(frame.Model.CurrentParameters).PlayLoopContext;
        Assert.Equal((PlayPortalType.RodivEvev, false), (context.PlayPortalType, context.IsRace));
    }

    [Fact]
    public void The_coins_of_a_level_are_added_at_its_end_with_those_earned_while_disconnected()
    {
        var game = Get<GameController>();
        var finals = 0;
        game.OnAllCoinsCollected += () => finals++;
        pelto.State.Add(new(EventSystemType.DisconnectedData, (int)DisconnectedDataDescriptor.LevelPlay, 12));
        Disconnect();
        Get<FigureModelManager>().Add(pelto);
        Earn(GameEvent.ColorBlue, 50); // before the level
        game.StartLevelPlay();
        Earn(GameEvent.ColorBlue, 20);
        Earn(GameEvent.EnemyCrab, 8);
        Score(30);
        Score(30);
        game.EndLevelPlay();
        game.EndLevelPlay();
        Earn(GameEvent.ColorBlue, 60); // after the level
        Assert.Equal((42, 1, 0), (Coins, finals, game.DisconnectedPlayCoins));
        Assert.Equal([12], offloaded);
        Assert.Equal(30, game.LevelPlayGameEventCollection!.TotalCoins);
    }

    [Fact]
    public void A_level_that_continues_after_a_lost_connection_counts_only_new_coins()
    {
        var game = Get<GameController>();
        var figures = Get<FigureModelManager>();
        Enter(GamePlayStateValue.LevelPlay);
        game.StartLevelPlay();
        Earn(GameEvent.ColorBlue, 5);
        Disconnect();
        game.EndLevelPlay();
        pelto.State.Add(new(EventSystemType.States, (int)StateDescriptor.GamePlayState, (int)GamePlayStateValue.LevelPlay));
        pelto.State.Add(new(EventSystemType.ConnectedCoinCollection, (int)GameEvent.ColorBlue, 5)); // as in every report within a level
        figures.Add(pelto);
        game.StartLevelPlay();
        Earn(GameEvent.ColorBlue, 7);
        Earn(GameEvent.EnemyCrab, 1);
        Enter(GamePlayStateValue.LevelPlayFinish);
        Score(9); // the event of one coin was lost
        game.EndLevelPlay();
        Assert.Equal(9, Coins);

        Enter(GamePlayStateValue.LevelPlay);
        game.StartLevelPlay();
        Earn(GameEvent.ColorBlue, 8);
        game.EndLevelPlay();
        Assert.Equal(17, Coins);
    }

    /// <summary>The figure reports five coins of a level, disappears, and reports five coins again when it is back.</summary>
    /// <param name="hours">How far the clock is set forward or back while the figure is away.</param>
    [Theory]
    [InlineData("the same level", 0, 6)]
    [InlineData("the same level", -1, 6)]
    [InlineData("the next level", 0, 11)]
    [InlineData("the next level", -1, 11)]
    [InlineData("a level that is never heard to end", 24, 11)]
    public void Coins_that_a_figure_reports_after_a_lost_connection_are_counted_once(string level, int hours, int total)
    {
        var game = Get<GameController>();
        Enter(GamePlayStateValue.LevelPlay);
        game.StartLevelPlay();
        Earn(GameEvent.ColorBlue, 5);
        HandClock.Advance(2);
        Disconnect();
        game.EndLevelPlay();
        HandClock.Turn(TimeSpan.FromHours(hours));
        HandClock.Advance(1);
        pelto.State.Add(new(EventSystemType.States, (int)StateDescriptor.GamePlayState, (int)GamePlayStateValue.LevelPlay));
        pelto.State.Add(new(EventSystemType.ConnectedCoinCollection, (int)GameEvent.ColorBlue, 5));
        Get<FigureModelManager>().Add(pelto);
        game.StartLevelPlay();
        Earn(GameEvent.ColorBlue, 6);
        if (level != "a level that is never heard to end")
        {
            PlayFor(level == "the same level" ? 31 : 11);
            Score(6);
        }
        game.EndLevelPlay();
        Assert.Equal(total, Coins);
    }

    /// <summary>Its friend plays on, so the app still shows the level in which the figure disappeared.</summary>
    [Fact]
    public void A_figure_that_comes_back_into_its_friends_level_in_its_next_one_keeps_the_coins_of_both()
    {
        var (game, figures) = (Get<GameController>(), Get<FigureModelManager>());
        figures.Add(new SampleFigure(FigureType.Varno, "Varno"));
        Enter(GamePlayStateValue.LevelPlay);
        game.StartLevelPlay();
        Earn(GameEvent.ColorBlue, 5);
        figures.Remove(pelto.Device.DeviceID);
        pelto.State.Add(new(EventSystemType.States, (int)StateDescriptor.GamePlayState, (int)GamePlayStateValue.LevelPlay));
        pelto.State.Add(new(EventSystemType.ConnectedCoinCollection, (int)GameEvent.ColorBlue, 3));
        figures.Add(pelto);
        Earn(GameEvent.ColorBlue, 4);
        game.EndLevelPlay();
        Assert.Equal(9, Coins);
    }

    /// <summary>The child presses the figure's start again in the middle of a level. Meanwhile the window comes to the front.</summary>
    [Fact]
    public void A_figure_that_begins_anew_in_the_middle_of_a_level_keeps_the_coins_of_both()
    {
        var game = Get<GameController>();
        Enter(GamePlayStateValue.LevelPlay);
        game.StartLevelPlay();
        Earn(GameEvent.ColorBlue, 5);
        Repeat(new(EventSystemType.ConnectedCoinCollection, (int)GameEvent.ColorBlue, 5));
        Earn(GameEvent.ColorBlue, 6);
        Enter(GamePlayStateValue.LevelPlay);
        Earn(GameEvent.EnemyCrab, 2);
        Repeat(new(EventSystemType.ConnectedCoinCollection, (int)GameEvent.EnemyCrab, 2));
        Earn(GameEvent.ColorBlue, 3);
        Enter(GamePlayStateValue.LevelPlayFinish);
        Score(5);
        game.EndLevelPlay();
        Assert.Equal(11, Coins);

        void Repeat(FigureEgressEventWrapper coins)
        {
            pelto.State.Clear();
            pelto.State.AddRange(
                [new(EventSystemType.States, (int)StateDescriptor.GamePlayState, (int)GamePlayStateValue.LevelPlay), coins]);
            Get<FigureModelManager>().RequestOnConnectEvents();
        }
    }

    /// <summary>The recap of the last level is open, and the child plays on.</summary>
    [Fact]
    public void The_record_of_a_level_no_longer_changes_after_its_end()
    {
        var game = Get<GameController>();
        Enter(GamePlayStateValue.LevelPlay);
        game.StartLevelPlay();
        PlayFor(100);
        game.EndLevelPlay();
        Enter(GamePlayStateValue.LevelPlay);
        pelto.Tell(EventSystemType.TagEvents, (int)TagEventDescriptors.CustomizableBlock1, 2);
        PlayFor(300);
        var record = game.LevelPlayGameEventCollection!;
        Assert.Equal((10, CustomBlockSetting.NotSet), (record.LevelPlayTime, record.FigureLevelPlayEvents.Single().CustomBlockSettings[0]));
    }

    [Fact]
    public void No_coins_are_lost_when_a_figure_plays_levels_that_the_app_does_not_show()
    {
        var game = Get<GameController>();
        Enter(GamePlayStateValue.FreePlay);
        Enter(GamePlayStateValue.LevelPlay); // while a screen is shown that allows no level
        Earn(GameEvent.ColorBlue, 4);
        Earn(GameEvent.ColorBlue, 6);
        Enter(GamePlayStateValue.LevelPlayFinish);
        Score(6);
        Assert.Equal((6, false), (Coins, game.IsInLevelPlay));

        // A friend begins a level while this figure still celebrates; then this figure joins in, and begins another level.
        game.StartLevelPlay();
        Score(6);
        foreach (var earned in (int[])[3, 2])
        {
            Enter(GamePlayStateValue.LevelPlay);
            Earn(GameEvent.ColorBlue, earned);
            Enter(GamePlayStateValue.LevelPlayFinish);
            Score(earned + 1); // the event of one coin was lost
        }
        game.EndLevelPlay();
        Assert.Equal(13, Coins);
    }

    [Fact]
    public void After_a_reset_a_figure_that_still_plays_brings_only_new_coins()
    {
        Enter(GamePlayStateValue.FreePlay);
        Enter(GamePlayStateValue.LevelPlay);
        Earn(GameEvent.ColorBlue, 4);
        Get<IDataManager>().DeleteUserStateDataStore();
        Get<IDataManager>().ReloadUserData();
        Assert.Equal(0, Coins);
        Earn(GameEvent.ColorBlue, 5);
        Assert.Equal(1, Coins);
    }

    [Fact]
    public void A_race_opens_its_screen_even_if_its_countdown_was_missed()
    {
        Enter(GamePlayStateValue.LevelPlay); // left for the race, and never shown
        Races(RaceStateValue.CountdownStarted);
        Get<IPlayLauncher>().Activate();
        Assert.False(Get<IGameController>().IsInLevelPlay);
        Races(RaceStateValue.RaceStarted);
        frame.Settle();
        var context = Assert.IsType<ScreenParameterLevelPlay>(frame.Model.CurrentParameters).PlayLoopContext;
        Assert.Equal((LevelPlayScreen, FieldUi, true),
            (frame.Controller.CurrentScreenType, context.PostGameLoopTargetScreen, context.IsRace));
    }

    /// <summary>The figure disappears during a race. Another one begins a level before a screen allows it, and later a race.</summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void A_race_that_a_lost_figure_did_not_end_makes_no_race_of_another_figures_level(bool isRace)
    {
        Races(RaceStateValue.RaceStarted);
        Disconnect();
        var varno = new SampleFigure(FigureType.Varno, "Varno");
        Get<FigureModelManager>().Add(varno);
        varno.Tell(EventSystemType.States, (int)StateDescriptor.GamePlayState, (int)GamePlayStateValue.FreePlay);
        if (isRace) varno.Tell(EventSystemType.RaceModeEgress, (int)RaceModeEgressDescriptor.RaceState, (int)RaceStateValue.RaceStarted);
        else varno.Tell(EventSystemType.States, (int)StateDescriptor.GamePlayState, (int)GamePlayStateValue.LevelPlay);
        Get<IPlayLauncher>().Activate();
        frame.Settle();
        Assert.Equal(isRace, Assert.IsType<ScreenParameterLevelPlay>(frame.Model.CurrentParameters).PlayLoopContext.IsRace);
    }

    /// <summary>
    /// Pelto has finished, and Varno still runs. After the first race it disappears for a while. During the second one, somebody resets the
    /// results; during the third one, its user signs out, and another one in.
    /// </summary>
    [Fact]
    public void A_race_grows_with_what_a_friend_still_collects_but_not_alone_and_not_after_a_reset_and_not_for_another_user()
    {
        var (figures, data, varno) = (Get<FigureModelManager>(), Get<IDataManager>(), new SampleFigure(FigureType.Varno, "Varno"));
        figures.Add(varno);
        Race();
        Assert.Equal(5, data.GetRacingStats().LastRaceCoins);
        varno.Tell(EventSystemType.ConnectedCoinCollection, (int)GameEvent.ColorBlue, 7);
        figures.Remove(varno.Device.DeviceID);
        varno.State.Add(new(EventSystemType.States, (int)StateDescriptor.GamePlayState, (int)GamePlayStateValue.FreePlay));
        varno.State.Add(new(EventSystemType.DisconnectedData, (int)DisconnectedDataDescriptor.LevelPlay, 40));
        figures.Add(varno);
        Assert.Equal((9, 9), (data.GetRacingStats().LastRaceCoins, data.GetRacingStats().BestRaceCoins));

        Race();
        data.ResetRacingStats();
        varno.Tell(EventSystemType.ConnectedCoinCollection, (int)GameEvent.ColorBlue, 8);
        Assert.Equal((0, 0), (data.GetRacingStats().LastRaceCoins, data.GetRacingStats().BestRaceCoins));

        var owners = Get<OwnerRoom>();
        owners.SignIn("Mika");
        Race();
        owners.SignOut();
        varno.Tell(EventSystemType.ConnectedCoinCollection, (int)GameEvent.ColorBlue, 8);
        owners.SignIn("Noor");
        Assert.Equal((0, 0), (data.GetRacingStats().LastRaceCoins, data.GetRacingStats().BestRaceCoins));
        owners.SignIn("Mika");
        Assert.Equal(5, data.GetRacingStats().LastRaceCoins);

        void Race()
        {
            Races(RaceStateValue.RaceStarted);
            varno.Tell(EventSystemType.RaceModeEgress, (int)RaceModeEgressDescriptor.RaceState, (int)RaceStateValue.RaceStarted);
            Earn(GameEvent.ColorBlue, 2);
            varno.Tell(EventSystemType.ConnectedCoinCollection, (int)GameEvent.ColorBlue, 3);
            Enter(GamePlayStateValue.LevelPlayFinish);
        }
    }

    /// <summary>Pelto disappears during a race, and comes back in a level.</summary>
    [Fact]
    public void Friends_race_together_although_one_has_left_its_last_race_unheard()
    {
        var (figures, varno) = (Get<FigureModelManager>(), new SampleFigure(FigureType.Varno, "Varno"));
        figures.Add(varno);
        Races(RaceStateValue.RaceStarted);
        Earn(GameEvent.ColorBlue, 5);
        figures.Remove(pelto.Device.DeviceID);
        pelto.State.Add(new(EventSystemType.States, (int)StateDescriptor.GamePlayState, (int)GamePlayStateValue.LevelPlay));
        figures.Add(pelto);
        varno.Tell(EventSystemType.RaceModeEgress, (int)RaceModeEgressDescriptor.RaceState, (int)RaceStateValue.RaceStarted);
        Races(RaceStateValue.RaceStarted);
        varno.Tell(EventSystemType.ConnectedCoinCollection, (int)GameEvent.ColorBlue, 2);
        Earn(GameEvent.ColorBlue, 3);
        Enter(GamePlayStateValue.LevelPlayFinish);
        Assert.Equal(5, Get<IDataManager>().GetRacingStats().LastRaceCoins);
    }

    [Fact]
    public void Coins_earned_alone_before_a_race_are_no_part_of_its_result()
    {
        var figures = Get<FigureModelManager>();
        figures.Remove(pelto.Device.DeviceID);
        pelto.State.Add(new(EventSystemType.DisconnectedData, (int)DisconnectedDataDescriptor.LevelPlay, 40));
        figures.Add(pelto);
        Races(RaceStateValue.RaceStarted);
        Earn(GameEvent.ColorBlue, 2);
        Enter(GamePlayStateValue.LevelPlayFinish);
        Assert.Equal((2, 40), (Get<IDataManager>().GetRacingStats().BestRaceCoins, Get<IGameController>().DisconnectedPlayCoins));
    }

    /// <summary>The app has shown a level of the same figure before. Nothing tells whether this is still the same one.</summary>
    [Fact]
    public void A_level_in_which_a_figure_comes_back_is_shown()
    {
        var launcher = Get<IPlayLauncher>();
        launcher.Activate();
        Enter(GamePlayStateValue.LevelPlay);
        frame.Settle();
        launcher.Deactivate();
        Get<IGameController>().EndLevelPlay();
        frame.Go(FieldUi);
        Disconnect();
        pelto.State.Add(new(EventSystemType.States, (int)StateDescriptor.GamePlayState, (int)GamePlayStateValue.LevelPlay));
        Get<FigureModelManager>().Add(pelto);
        launcher.Activate();
        frame.Settle();
        Assert.Equal(LevelPlayScreen, frame.Controller.CurrentScreenType);
    }

    [Fact]
    public void A_figure_that_comes_back_can_bring_its_crown()
    {
        const int crown = (int)RaceModeEgressDescriptor.OnCrownChange;
        Disconnect();
        pelto.State.Add(new(EventSystemType.RaceModeEgress, crown, (int)OnCrownChangedValue.HasCrown));
        Get<FigureModelManager>().Add(pelto);
        Assert.Equal(pelto.Device.DeviceID, Get<IGameController>().Crowned);
        Disconnect();
        Assert.Null(Get<IGameController>().Crowned);
    }

    /// <summary>The figure has left a level for the race, and says that it plays whenever the window comes to the front.</summary>
    [Fact]
    public void The_countdown_to_a_race_goes_on_when_a_figure_reports_its_state()
    {
        Get<IPlayLauncher>().Activate();
        Enter(GamePlayStateValue.LevelPlay);
        frame.Settle();
        Races(RaceStateValue.CountdownStarted);
        pelto.State.Add(new(EventSystemType.States, (int)StateDescriptor.GamePlayState, (int)GamePlayStateValue.LevelPlay));
        Get<FigureModelManager>().RequestOnConnectEvents();
        Assert.False(Get<IGameController>().IsInLevelPlay);
        Races(RaceStateValue.RaceStarted);
        Assert.True(Get<IGameController>().IsInLevelPlay);
    }

    /// <summary>Varno is not added yet, because it waits for its friend. This one calls it from its level to a race.</summary>
    [Fact]
    public void A_race_of_a_figure_that_waits_for_its_friend_begins_at_0()
    {
        var varno = new SampleFigure(FigureType.Varno, "Varno");
        Get<FigureModelManager>().Watch(varno);
        varno.RequestOnConnectEvents();
        varno.Tell(EventSystemType.States, (int)StateDescriptor.GamePlayState, (int)GamePlayStateValue.LevelPlay);
        varno.Tell(EventSystemType.ConnectedCoinCollection, (int)GameEvent.ColorBlue, 10);
        varno.State.Add(new(EventSystemType.States, (int)StateDescriptor.GamePlayState, (int)GamePlayStateValue.LevelPlay));
        varno.RequestOnConnectEvents(); // it is still the same level
        varno.Tell(EventSystemType.ConnectedCoinCollection, (int)GameEvent.ColorBlue, 12);
        varno.Tell(EventSystemType.RaceModeEgress, (int)RaceModeEgressDescriptor.RaceState, (int)RaceStateValue.RaceStarted);
        varno.Tell(EventSystemType.ConnectedCoinCollection, (int)GameEvent.ColorBlue, 8);
        Assert.Equal(20, Coins);
    }

    /// <summary>Varno has left a level that was never shown, and given up the race. It would keep Pelto's level open for ever.</summary>
    [Fact]
    public void A_figure_that_gave_up_a_race_takes_no_part_in_its_friends_level()
    {
        var varno = new SampleFigure(FigureType.Varno, "Varno");
        Get<FigureModelManager>().Add(varno);
        varno.Tell(EventSystemType.States, (int)StateDescriptor.GamePlayState, (int)GamePlayStateValue.LevelPlay);
        foreach (var state in (RaceStateValue[])[RaceStateValue.CountdownStarted, RaceStateValue.RaceEnded])
            varno.Tell(EventSystemType.RaceModeEgress, (int)RaceModeEgressDescriptor.RaceState, (int)state);
        Get<IPlayLauncher>().Activate();
        Enter(GamePlayStateValue.LevelPlay);
        Assert.Equal(pelto, Assert.Single(Get<IGameController>().Players).FigureModel);
    }

    [Fact]
    public void A_race_cancelled_in_the_countdown_returns_to_the_previous_screen()
    {
        Get<IPlayLauncher>().Activate();
        Races(RaceStateValue.CountdownStarted);
        frame.Settle();
        Assert.Equal((LevelPlayScreen, false), (frame.Controller.CurrentScreenType, Get<IGameController>().IsInLevelPlay));
        Races(RaceStateValue.CountdownStarted); // reported by the second figure too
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
    public void The_game_mode_is_that_of_the_figure_which_is_in_it()
    {
        var provider = Get<IGameModeProvider>();
        var changes = new List<string>();
        provider.GameModeChanged += (mode, reason) => changes.Add($"{mode.GameModeActiveHex:X4} {reason}");
        void Report(SampleFigure figure, int code) => figure.Tell(EventSystemType.AppGameModeCommonEgress,
            (int)(code == 0 ? AppGameModeCommonEgressDescriptors.Finish : AppGameModeCommonEgressDescriptors.Ready), code);
        string Changes()
        {
            var seen = string.Join(", ", changes);
            changes.Clear();
            return seen;
        }

        Report(pelto, -1); // it refuses one
        Report(pelto, GameModeCodes.Gnarlok);
        Report(pelto, 0x0700); // a mode that only newer figures have
        Report(pelto, 0);
        Report(pelto, GameModeCodes.BewareOfVumble);
        Assert.Equal("0300 ReportedByFigure, 0000 ReportedByFigure, 0100 ReportedByFigure", Changes());

        var varno = new SampleFigure(FigureType.Varno, "Varno");
        Get<FigureModelManager>().Add(varno);
        Report(varno, 0);
        Report(pelto, -1);
        Assert.Equal("", Changes());
        Report(varno, GameModeCodes.TreasureHunt);
        Report(varno, 0);
        Assert.Equal("0200 ReportedByFigure, 0100 ReportedByFigure", Changes());
        Get<FigureModelManager>().Remove(varno.Device.DeviceID);
        Assert.Equal("", Changes());
        Get<FigureModelManager>().Add(varno);
        Disconnect();
        Assert.Equal("0000 FigureDisconnected", Changes());
    }
}
