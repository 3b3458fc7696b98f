using App;
using App.Audio;
using App.Counts;
using App.Data;
using App.Figures.Connecting;
using App.Play;
using App.Play.Levels;
using App.Toys;
using App.UI.Navigation;
using Engine.Injection;
using Engine.Objects;
using Engine.Time;
using FigureSimulator.Figures;
using FigureSimulator.Toys;

namespace Journeys;

/// <summary>Two friends play, each at its own pace. What one of them does or leaves is not the other's.</summary>
public sealed class TwoPlayersTests : IDisposable
{
    private readonly Journey journey = new();
    private readonly Figure pelto, varno;

    /// <summary>How often a race was called the best one.</summary>
    private int fanfares;

    public TwoPlayersTests()
    {
        (pelto, varno) = (journey.Toys.Pelto, journey.Toys.Varno);
        journey.Toys.Companions.Befriend(pelto, varno);
        journey.Tap("Intro/Start");
        journey.WaitFor(UiScreenType.FieldUi);
        pelto.SwitchOn();
        varno.SwitchOn();
        Get<IConnectionStateManager>().ConnectToNearestDevice(this);
        journey.WaitFor("both are connected", static () => Get<IFigureModelManager>().FigureModels.Count == 2, seconds: 60);
    }

    public void Dispose() => journey.Dispose();

    private static UiScreenType Screen => Get<INavigationController>().CurrentScreenType;
    private static int Coins => Get<IDataManager>().GetTotalCoinCount();
    private static int CoinsOfRecap => Get<IGameController>().LevelPlayGameEventCollection!.TotalCoins;
    private static bool IsEndShown =>
        Scenes.FindAll<LevelPlayText>().Exists(static text => text is { Name: "EndText", Group.Opacity: > 0.9f });
    private static (int Last, int Best) Race => Get<IDataManager>().GetRacingStats() is var stats
        ? (stats.LastRaceCoins, stats.BestRaceCoins) : default;

    private static T Get<T>() where T : class => Services.Current!.Get<T>();

    private static void Collect(Figure figure, int coins)
    {
        figure.CollectCoins(Figure.CoinTag, coins);
        HandClock.Advance(0.5);
    }

    private void LeaveRecap()
    {
        journey.Tap("Next");
        journey.WaitFor(UiScreenType.SaveCreation);
        journey.Tap("SaveCreation/Save");
        journey.WaitFor(UiScreenType.FieldUi);
    }

    private void Begin(params Figure[] players)
    {
        foreach (var player in players) player.StartLevel();
        journey.WaitFor(UiScreenType.LevelPlayScreen);
    }

    private void RaceUntilPeltoFinishes()
    {
        FeedbackEventBus.BestRaceAppear.Subscribe(() => fanfares++);
        pelto.StartRace();
        journey.WaitFor("the race has begun", () => pelto.IsInLevel && varno.IsInLevel);
        HandClock.Advance(1);
        Collect(pelto, 2);
        pelto.Finish();
    }

    /// <summary>Pelto finishes a race, and its friend goes on, through the recap and into Pelto's next level.</summary>
    [Fact]
    public void A_race_grows_until_it_is_over_for_both()
    {
        RaceUntilPeltoFinishes();
        HandClock.Advance(3);
        Assert.Equal((2, 2), Race);
        Collect(varno, 8);
        Assert.Equal((10, 10), Race);
        journey.WaitFor(UiScreenType.LevelPlayRecap);
        Assert.Equal((10, 10, 1), (CoinsOfRecap, Coins, fanfares));
        Collect(varno, 1);
        LeaveRecap();
        Collect(varno, 1);
        Assert.Equal((12, 12), Race);

        Begin(pelto);
        Collect(pelto, 3);
        Collect(varno, 1);
        varno.Finish();
        HandClock.Advance(20);
        Assert.Equal((UiScreenType.LevelPlayScreen, false, 1), (Screen, IsEndShown, fanfares));
        pelto.Finish();
        journey.WaitFor(UiScreenType.LevelPlayRecap);
        Assert.Equal((3, 16, (13, 13)), (CoinsOfRecap, Coins, Race));
    }

    [Fact]
    public void Neither_the_badge_of_a_race_nor_coins_mix_with_the_next_level()
    {
        RaceUntilPeltoFinishes();
        varno.Finish();
        HandClock.Advance(4);
        varno.StartLevel();
        HandClock.Advance(1);
        Collect(varno, 4);
        HandClock.Advance(15);
        Assert.Equal((UiScreenType.LevelPlayScreen, 0, (2, 2)), (Screen, fanfares, Race));
    }

    /// <summary>One that is free stands nearer, and so does one with a friend elsewhere.</summary>
    [Fact]
    public void A_friend_that_was_off_joins_again_by_itself_although_strangers_are_nearer()
    {
        var (nuri, lirra) = (journey.Toys.Nuri, journey.Toys.Lirra);
        journey.Toys.Companions.BefriendAbsent(lirra);
        (nuri.Metres, lirra.Metres, varno.Metres) = (0.5f, 0.5f, 3);
        nuri.SwitchOn();
        lirra.SwitchOn();
        varno.SwitchOff();
        HandClock.Advance(5);
        Assert.Single(Get<IFigureModelManager>().FigureModels);
        varno.SwitchOn();
        journey.WaitFor("both are connected again", static () => Get<IFigureModelManager>().FigureModels.Count == 2, seconds: 15);
        Assert.True(varno.IsConnected);
    }

    /// <summary>The level's page and recap show who has begun it.</summary>
    [Theory]
    [InlineData(0)]
    [InlineData(3)] // the app has found the friend when the level begins
    public void A_friend_that_comes_back_joins_after_the_level(double secondsBefore)
    {
        varno.SwitchOff();
        HandClock.Advance(5);
        if (secondsBefore == 0) Begin(pelto);
        varno.SwitchOn();
        HandClock.Advance(secondsBefore);
        if (secondsBefore > 0) Begin(pelto);
        Collect(pelto, 2);
        HandClock.Advance(20);
        Assert.Single(Get<IFigureModelManager>().FigureModels);
        pelto.Finish();
        journey.WaitFor(UiScreenType.LevelPlayRecap);
        journey.WaitFor("both are connected again", static () => Get<IFigureModelManager>().FigureModels.Count == 2, seconds: 15);
        LeaveRecap();
        Begin(pelto, varno);
        Assert.Equal(2, Get<IGameController>().Players.Count);
    }

    /// <summary>Varno begins while Pelto is celebrated, and Pelto idles while Varno is.</summary>
    [Fact]
    public void Each_level_ends_with_its_own_figure()
    {
        Begin(pelto);
        Collect(pelto, 1);
        pelto.Finish();
        HandClock.Advance(1);
        varno.StartLevel();
        HandClock.Advance(1);
        Collect(varno, 2);
        HandClock.Advance(10);
        Assert.Equal((UiScreenType.LevelPlayScreen, false), (Screen, IsEndShown));
        Collect(varno, 3);
        varno.Finish();
        HandClock.Advance(0.5);
        Journey.Focus(isGained: false);
        Journey.Focus(isGained: true); // both figures tell again how they stand
        HandClock.Advance(2);
        Assert.Equal((UiScreenType.LevelPlayScreen, true), (Screen, IsEndShown));
        journey.WaitFor(UiScreenType.LevelPlayRecap);
        Assert.Equal((5, 6), (CoinsOfRecap, Coins));
    }

    /// <summary>Varno has begun later.</summary>
    [Theory]
    [InlineData(false, LevelPlayCompletionType.TimedOut)]
    [InlineData(true, LevelPlayCompletionType.Finished)]
    public void When_the_time_of_one_is_up_its_friend_can_still_win(bool wins, LevelPlayCompletionType result)
    {
        Begin(pelto);
        HandClock.Advance(10);
        varno.StartLevel();
        journey.WaitFor("Pelto's time is up", () => !pelto.IsInLevel, seconds: 100);
        HandClock.Advance(2);
        if (wins) varno.Finish();
        journey.WaitFor(UiScreenType.LevelPlayRecap);
        Assert.Equal(result,
            Assert.IsType<ScreenParameterLevelRecap>(Get<INavigationModel>().CurrentParameters).LevelPlayCompletionType);
    }

    /// <summary>Both are carried away, but only the one that plays is missed.</summary>
    [Fact]
    public void A_lost_level_looks_for_its_own_figure()
    {
        Begin(pelto);
        pelto.Metres = varno.Metres = Toy.Range + 1;
        journey.WaitFor(UiScreenType.Popup);
        pelto.Metres = 1;
        HandClock.Advance(10);
        pelto.Finish();
        journey.WaitFor(UiScreenType.LevelPlayRecap, 10);
    }

    /// <summary>Both are carried away, and the friend begins another level there, or both do.</summary>
    [Theory]
    [InlineData(false, 6)]
    [InlineData(true, 7)]
    public void A_lost_level_goes_on_as_long_as_one_of_its_figures_plays_it(bool isLeft, int coins)
    {
        Begin(pelto, varno);
        Collect(pelto, 2);
        Collect(varno, 1);
        pelto.Metres = varno.Metres = Toy.Range + 1;
        journey.WaitFor(UiScreenType.Popup);
        varno.StartLevel();
        if (isLeft) pelto.StartLevel();
        pelto.Metres = varno.Metres = 1;
        journey.WaitFor(UiScreenType.LevelPlayScreen);
        Collect(pelto, 3);
        Collect(varno, 4);
        pelto.Finish();
        journey.WaitFor(UiScreenType.LevelPlayRecap, 10);
        Assert.Equal((coins, 10), (CoinsOfRecap, Coins));
    }

    /// <summary>The other figure plays on. Both tell how they stand when the app comes to the front.</summary>
    [Fact]
    public void A_celebration_lasts_although_the_friend_tells_that_it_plays()
    {
        Begin(pelto, varno);
        Collect(pelto, 2);
        Collect(varno, 1);
        pelto.Finish();
        HandClock.Advance(1.5);
        Journey.Focus(isGained: false);
        Journey.Focus(isGained: true);
        HandClock.Advance(0.5);
        Assert.Equal((UiScreenType.LevelPlayScreen, true), (Screen, IsEndShown));
        journey.WaitFor(UiScreenType.LevelPlayRecap, 5);
        Assert.Equal(3, CoinsOfRecap);
    }

    [Fact]
    public void Only_who_has_led_this_level_is_its_first()
    {
        foreach (var coins in (int[])[1, 0])
        {
            Begin(pelto, varno);
            HandClock.Advance(1);
            Collect(varno, coins);
            pelto.Finish();
            HandClock.Advance(0.5);
            Assert.Equal(coins, Scenes.FindAll<LevelPlayFigureCircle>().Count(static circle => circle.FirstObject.Active));
            varno.Finish();
            journey.WaitFor(UiScreenType.LevelPlayRecap);
            LeaveRecap();
            HandClock.Advance(5);
        }
    }
}
