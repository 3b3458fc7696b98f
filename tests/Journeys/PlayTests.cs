using System.Drawing;
using System.Numerics;
using App;
using App.Audio;
using App.Counts;
using App.Creations.Tiles;
using App.Data;
using App.Field.Training;
using App.Figures.Connecting;
using App.Play;
using App.Play.GameModes;
using App.Play.Levels;
using App.Toys;
using App.Toys.Levels;
using App.UI.Navigation;
using App.UI.Notifications;
using DeviceSdk.Figures;
using Engine.Controls;
using Engine.Injection;
using Engine.Input;
using Engine.Layout;
using Engine.Objects;
using Engine.Time;
using FigureSimulator.Figures;
using FigureSimulator.Toys;
using Foundation.Logging;

namespace Journeys;

/// <summary>A child plays with toys from the bench.</summary>
public sealed class PlayTests : IDisposable
{
    private readonly Journey journey = new();
    private readonly Figure pelto;

    public PlayTests()
    {
        pelto = journey.Toys.Pelto;
        journey.Tap("Intro/Start");
        journey.WaitFor(UiScreenType.FieldUi);
    }

    public void Dispose() => journey.Dispose();

    private static T Get<T>() where T : class => Services.Current!.Get<T>();

    private void Connect(params Figure[] figures)
    {
        foreach (var figure in figures) figure.SwitchOn();
        Get<IConnectionStateManager>().ConnectToNearestDevice(this);
        journey.WaitFor("all figures are connected", () => Get<IFigureModelManager>().FigureModels.Count == figures.Length, seconds: 60);
    }

    private Figure ConnectWithFriend()
    {
        var varno = journey.Toys.Varno;
        journey.Toys.Companions.Befriend(pelto, varno);
        Connect(pelto, varno);
        return varno;
    }

    private void SaveLevel()
    {
        journey.Tap("Next");
        journey.WaitFor(UiScreenType.SaveCreation);
        journey.Tap("SaveCreation/Save");
    }

    [Fact]
    public void Nothing_warns_while_all_goes_well()
    {
        LogManager.ListenOnEngineExceptions();
        using var heard = new HeardLog();
        var friend = journey.Toys.Varno;
        journey.Toys.Companions.Befriend(pelto, friend);
        journey.Tap("TovanBar/ConnectionPrompt");
        journey.WaitFor(UiScreenType.DeviceRoster);
        pelto.SwitchOn();
        friend.SwitchOn();
        journey.Tap("DeviceRoster/Right/Cards/Content/" + pelto.Id);
        journey.WaitFor(UiScreenType.FieldUi, 60);
        pelto.StartLevel(); // the friend only watches
        journey.WaitFor(UiScreenType.LevelPlayScreen);
        pelto.CollectCoin();
        HandClock.Advance(1);
        pelto.Finish();
        journey.WaitFor(UiScreenType.LevelPlayRecap, 20);
        SaveLevel();
        journey.WaitFor(UiScreenType.FieldUi);
        journey.Tap("MainNavigationBar/Card/Home"); // which is open already
        Get<INavigationController>().GoToDeviceRoster();
        journey.WaitFor(UiScreenType.DeviceRoster);
        journey.Tap("DeviceRoster/Back");
        journey.WaitFor(UiScreenType.FieldUi);
        BuildTests.Begin(journey);
        BuildTests.Next(journey);
        journey.Tap("TimelineView_CloseButtonId");
        BuildTests.WaitForField(journey);
        AccountTests.SignInHere(journey);
        HandClock.Advance(5);
        Assert.Empty(heard.Lines);
    }

    [Fact]
    public void The_coins_of_a_level_are_there_after_its_recap()
    {
        Connect(pelto);
        var before = Get<IDataManager>().GetTotalCoinCount();
        pelto.StartLevel();
        journey.WaitFor(UiScreenType.LevelPlayScreen);
        for (var i = 0; i < 5; i++)
        {
            pelto.CollectCoin();
            HandClock.Advance(1);
        }
        journey.Keep("level");
        pelto.Finish();
        journey.WaitFor(UiScreenType.LevelPlayRecap, 20);
        Assert.Equal(before + 5, Get<IDataManager>().GetTotalCoinCount());
        HandClock.Advance(8);
        Assert.Equal(1, Get<IDataManager>().GetUserCreationCount()); // the creation is saved before the child goes on
        journey.Keep("recap");
        SaveLevel();
        journey.WaitFor(UiScreenType.FieldUi);
        Assert.Equal(1, Get<IDataManager>().GetUserCreationCount());

        // Among the child's creations the level shows its coins, although it has no photo.
        journey.Tap("MainNavigationBar/Card/Community");
        journey.WaitFor(UiScreenType.Community);
        journey.Tap("OwnCreations/Stack");
        journey.WaitFor(UiScreenType.LocalUserCreationOverview);
        HandClock.Advance(1);
        Assert.True(Scenes.FindAll<LocalUserCreationButton>().Single().CreationScoreBar.Object.ActiveInScene);
    }

    [Fact]
    public void The_store_asks_for_a_rating_once_after_three_levels()
    {
        Connect(pelto);
        for (var level = 1; level <= 4; level++)
        {
            pelto.StartLevel();
            journey.WaitFor(UiScreenType.LevelPlayScreen);
            pelto.CollectCoins(Figure.CoinTag, 5);
            pelto.Finish();
            journey.WaitFor(UiScreenType.LevelPlayRecap, 20);
            journey.Tap("Next");
            HandClock.Advance(0.5);
            Assert.Equal(level == 3, Dialog.IsOpen);
            if (level == 3)
            {
                journey.Keep("rating");
                journey.Tap("Not now");
            }
            journey.WaitFor(UiScreenType.SaveCreation);
            journey.Tap("SaveCreation/Save");
            journey.WaitFor(UiScreenType.FieldUi);
        }
    }

    [Fact]
    public void The_next_button_covers_no_card_in_the_recap_of_a_long_level()
    {
        Connect(pelto);
        pelto.StartLevel();
        journey.WaitFor(UiScreenType.LevelPlayScreen);
        for (var i = 0; i < 14; i++) pelto.MeetSomething();
        HandClock.Advance(1);
        pelto.Finish();
        journey.WaitFor(UiScreenType.LevelPlayRecap, 20);
        var button = journey.Find("Next");
        HandClock.Advance(1);
        var next = Place(button.Rect);
        journey.Keep("long-recap");
        var cards = journey.Find("Summary").AllBelow<UiGroup>().Select(static card => Place(card.Rect)).ToArray();
        Assert.True(cards.Length > 8);
        Assert.DoesNotContain(cards, card => card.IntersectsWith(next));

        static RectangleF Place(UiRect rect)
        {
            var (low, high) = (rect.PointToWorld(new(rect.Min, 0)), rect.PointToWorld(new(rect.Min + rect.Size, 0)));
            return new(low.X, MathF.Min(low.Y, high.Y), high.X - low.X, MathF.Abs(high.Y - low.Y));
        }
    }

    [Fact]
    public void The_next_button_is_where_it_always_is_after_a_level_without_coins()
    {
        Connect(pelto);
        var places = new List<Vector2>();
        for (var coins = 0; coins < 2; coins++)
        {
            pelto.StartLevel();
            journey.WaitFor(UiScreenType.LevelPlayScreen);
            if (coins > 0) pelto.CollectCoin();
            HandClock.Advance(1);
            pelto.Finish();
            journey.WaitFor(UiScreenType.LevelPlayRecap, 20);
            var next = journey.Find("Next");
            HandClock.Advance(1);
            places.Add(Hand.Middle(next.Rect));
            SaveLevel();
            journey.WaitFor(UiScreenType.FieldUi);
        }
        Assert.Equal(places[1], places[0]);
    }

    /// <summary>The figure disappears during the ceremony, when no further event would end the level.</summary>
    [Fact]
    public void A_finished_level_counts_even_if_its_figure_disappears()
    {
        Connect(pelto);
        pelto.StartLevel();
        journey.WaitFor(UiScreenType.LevelPlayScreen);
        pelto.CollectCoin();
        pelto.Finish();
        HandClock.Advance(0.5);
        pelto.Vanish();
        journey.WaitFor(UiScreenType.LevelPlayRecap);
        SaveLevel();
        journey.WaitFor(UiScreenType.FieldUi);
        Assert.Equal((1, 1), (Get<IDataManager>().GetTotalCoinCount(), Get<IDataManager>().GetUserCreationCount()));
    }

    [Fact]
    public void A_figure_can_play_again_during_the_flag_ceremony_and_during_the_recap()
    {
        Connect(pelto);
        pelto.StartLevel();
        journey.WaitFor(UiScreenType.LevelPlayScreen);
        pelto.CollectCoins(Figure.CoinTag, 3);
        pelto.Finish();
        HandClock.Advance(2.5);
        pelto.StartRace();
        HandClock.Advance(1);
        Assert.True(journey.Find("CountDown").ActiveInScene);
        HandClock.Advance(4);
        pelto.CollectCoins(Figure.CoinTag, 2);
        pelto.Finish();
        journey.WaitFor(UiScreenType.LevelPlayRecap, 20);
        Assert.Equal((5, 2), (Get<IDataManager>().GetTotalCoinCount(), Get<IGameController>().LevelPlayGameEventCollection!.TotalCoins));

        // The recap stays until the child goes on; then the running level is shown.
        pelto.StartLevel();
        pelto.CollectCoin();
        HandClock.Advance(8);
        SaveLevel();
        journey.WaitFor(UiScreenType.LevelPlayScreen);
        pelto.CollectCoin();
        pelto.Finish();
        journey.WaitFor(UiScreenType.LevelPlayRecap, 20);
        Assert.Equal(7, Get<IDataManager>().GetTotalCoinCount());
    }

    [Fact]
    public void A_race_whose_figure_is_lost_ends_without_another_countdown()
    {
        Connect(pelto);
        pelto.StartRace();
        journey.WaitFor(UiScreenType.LevelPlayScreen);
        var countdown = journey.Find("CountDown");
        Assert.True(countdown.ActiveInScene);
        journey.WaitFor("the race begins", () => !countdown.Active);
        pelto.CollectCoin();
        pelto.Vanish();
        journey.WaitFor(UiScreenType.Popup);
        Hand.Strike((int)Key.Escape);
        Hand.Strike((int)Key.Escape); // the popup is still closing
        journey.WaitFor("the recap is there", () =>
        {
            Assert.False(countdown.Active);
            return Get<INavigationController>().CurrentScreenType == UiScreenType.LevelPlayRecap;
        });
    }

    [Fact]
    public void A_race_whose_figure_is_lost_before_it_begins_leads_back_and_leaves_the_last_level_alone()
    {
        Connect(pelto);
        pelto.StartLevel();
        journey.WaitFor(UiScreenType.LevelPlayScreen);
        pelto.CollectCoin();
        pelto.Finish();
        journey.WaitFor(UiScreenType.LevelPlayRecap, 20);
        SaveLevel();
        journey.WaitFor(UiScreenType.FieldUi);
        var data = Get<IDataManager>();
        data.DeleteUserCreation(data.GetMostRecentUserCreationUid());
        var next = data.SaveNewUserCreationCoinsOnly(0); // has the same number
        pelto.StartRace();
        journey.WaitFor(UiScreenType.LevelPlayScreen);
        pelto.Vanish();
        journey.WaitFor(UiScreenType.Popup);
        journey.Tap("BtnMOSK_UI/Cancellevel");
        journey.WaitFor(UiScreenType.FieldUi);
        Assert.Equal(0, data.GetUserCreation(next)!.CoinCount);
    }

    /// <summary>The start screen asks for a figure in that game mode, in which none is any more.</summary>
    [Fact]
    public void A_race_in_a_game_mode_whose_figure_is_lost_before_it_begins_leads_back_to_the_mode()
    {
        Connect(pelto);
        journey.Tap("MainNavigationBar/Card/Play");
        journey.Tap("GnarlokButton");
        journey.Tap("Buttons/Play");
        journey.WaitFor(UiScreenType.LevelStartCue);
        pelto.StartRace();
        journey.WaitFor(UiScreenType.LevelPlayScreen);
        pelto.Vanish();
        journey.WaitFor(UiScreenType.Popup);
        journey.Tap("BtnMOSK_UI/Cancellevel");
        journey.WaitFor(UiScreenType.GameModeDetails);
        journey.Find("Buttons/Play");
    }

    /// <summary>The app finds the figure again while it asks whether to cancel the level. The figure plays on alone until then.</summary>
    [Theory]
    [InlineData("plays on", 1)]
    [InlineData("ends the level", 1)]
    [InlineData("begins another one", 2)]
    public void A_level_is_one_creation_with_all_its_coins_however_often_its_figure_is_away(string meanwhile, int levels)
    {
        Connect(pelto);
        pelto.StartLevel();
        journey.WaitFor(UiScreenType.LevelPlayScreen);
        for (var i = 0; i < 2; i++)
        {
            pelto.CollectCoins(Figure.CoinTag, 5);
            HandClock.Advance(1);
            pelto.Metres = Toy.Range + 1;
            journey.WaitFor(UiScreenType.Popup);
            pelto.CollectCoins(Figure.CoinTag, 2);
            if (i > 0 && meanwhile != "plays on") pelto.Finish();
            if (i > 0 && meanwhile == "begins another one") pelto.StartLevel();
            pelto.Metres = 1;
            journey.WaitFor("the question is gone", static () => Get<INavigationController>().CurrentScreenType != UiScreenType.Popup);
        }
        HandClock.Advance(2);
        pelto.Finish();
        journey.WaitFor(UiScreenType.LevelPlayRecap, 20);
        var creations = Get<IDataManager>().GetUserCreations();
        Assert.Equal((levels, 14, 14), (creations.Count, creations.Values.First().CoinCount, Get<IDataManager>().GetTotalCoinCount()));
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void A_level_is_kept_although_a_friend_begins_the_next_one_in_the_same_moment(bool isLost)
    {
        var varno = ConnectWithFriend();
        pelto.StartLevel();
        journey.WaitFor(UiScreenType.LevelPlayScreen);
        pelto.CollectCoins(Figure.CoinTag, 5);
        HandClock.Advance(1);
        if (isLost) pelto.Vanish();
        else pelto.Finish();
        varno.StartLevel();
        HandClock.Advance(2);
        varno.CollectCoins(Figure.CoinTag, 2);
        HandClock.Advance(1);
        varno.Finish();
        journey.WaitFor(UiScreenType.LevelPlayRecap, 20);
        Assert.Equal([5, 2], Get<IDataManager>().GetUserCreations().Values.Select(static creation => creation.CoinCount));
    }

    /// <summary>Friends are only connected together. While one of them waits for the other, it plays on alone.</summary>
    [Fact]
    public void A_level_ends_although_its_lost_figures_have_played_something_else_meanwhile()
    {
        var varno = ConnectWithFriend();
        foreach (var figure in (Figure[])[pelto, varno]) figure.StartLevel();
        journey.WaitFor(UiScreenType.LevelPlayScreen);
        foreach (var figure in (Figure[])[pelto, varno]) figure.Metres = Toy.Range + 1;
        journey.WaitFor(UiScreenType.Popup);
        varno.Metres = 1;
        HandClock.Advance(10);
        varno.StartLevel();
        HandClock.Advance(1);
        varno.Finish();
        HandClock.Advance(60);
        pelto.Metres = 1;
        varno.SwitchOff();
        HandClock.Advance(2);
        varno.SwitchOn();
        journey.WaitFor(UiScreenType.LevelPlayRecap, 60);
    }

    [Fact]
    public void The_start_screen_shows_its_prompt_only_while_the_figure_is_connected()
    {
        Connect(pelto);
        Get<INavigationController>().RequestChangeScreen(UiScreenType.LevelStartCue,
            new ScreenParameterLevelStartCue { PlayLoopContext = new(UiScreenType.FieldUi), FigureToShow = FigureType.Pelto });
        journey.WaitFor(UiScreenType.LevelStartCue);
        var prompt = ((NavigationScreenLevelStartCue)Get<NavigationView>().GetScreenFromType(UiScreenType.LevelStartCue)).Prompt;
        Assert.True(prompt.ActiveInScene);
        pelto.Vanish();
        HandClock.Advance(1);
        Assert.False(prompt.Active);
        journey.Keep("start-cue-without-figure");
        pelto.SwitchOn();
        journey.WaitFor("Pelto is back", () => prompt.Active, seconds: 60);

        // After two levels in a row the app returns to the screen before the start screen.
        pelto.StartLevel();
        journey.WaitFor(UiScreenType.LevelPlayScreen);
        pelto.Finish();
        HandClock.Advance(1);
        pelto.StartLevel();
        HandClock.Advance(1);
        pelto.Finish();
        journey.WaitFor(UiScreenType.LevelPlayRecap, 20);
        SaveLevel();
        journey.WaitFor(UiScreenType.FieldUi);
    }

    /// <summary>The way back must not lead into a level that is over.</summary>
    [Fact]
    public void A_link_followed_during_a_level_leaves_the_level()
    {
        Connect(pelto);
        pelto.StartLevel();
        journey.WaitFor(UiScreenType.LevelPlayScreen);
        pelto.CollectCoin();
        Get<INavigationController>().GoToTrainingPage("81301", navigateToExerciseId: null);
        journey.WaitFor(UiScreenType.TrainingGroup);
        pelto.Finish();
        HandClock.Advance(20);
        Assert.Equal(UiScreenType.TrainingGroup, Get<INavigationController>().CurrentScreenType);

        // The next level begins on the linked page and leads back there.
        pelto.StartLevel();
        journey.WaitFor(UiScreenType.LevelPlayScreen);
        pelto.Finish();
        journey.WaitFor(UiScreenType.LevelPlayRecap, 20);
        SaveLevel();
        journey.WaitFor(UiScreenType.TrainingGroup);
        journey.Tap("TrainingGroup/Back");
        journey.WaitFor(UiScreenType.FieldUi);
        HandClock.Advance(20);
        Assert.Equal((UiScreenType.FieldUi, 1), (Get<INavigationController>().CurrentScreenType, Get<IDataManager>().GetTotalCoinCount()));
    }

    [Fact]
    public void A_link_followed_after_a_level_keeps_the_recap_and_the_creation()
    {
        Connect(pelto);
        pelto.StartLevel();
        journey.WaitFor(UiScreenType.LevelPlayScreen);
        pelto.CollectCoin();
        pelto.Finish();
        journey.WaitFor(UiScreenType.LevelPlayRecap, 20);
        HandClock.Advance(8);
        var counted = 0;
        using var counting = AnalyticsEventBus.PlayCompleteEvent.Subscribe(_ => counted++);
        FollowAndComeBack(UiScreenType.LevelPlayRecap);
        journey.Tap("Next");
        journey.WaitFor(UiScreenType.SaveCreation);
        FollowAndComeBack(UiScreenType.SaveCreation);
        journey.Tap("SaveCreation/Save");
        journey.WaitFor(UiScreenType.FieldUi);
        Assert.Equal((1, 0), (Get<IDataManager>().GetUserCreationCount(), counted));

        void FollowAndComeBack(UiScreenType screen)
        {
            Get<INavigationController>().GoToTrainingPage("81301", navigateToExerciseId: null);
            journey.WaitFor(UiScreenType.TrainingGroup);
            journey.Tap("TrainingGroup/Back");
            journey.WaitFor(screen);
        }
    }

    /// <summary>The child follows a link before the recap has arrived.</summary>
    [Fact]
    public void A_level_and_its_exercise_count_as_soon_as_the_figure_has_finished()
    {
        Connect(pelto);
        Get<INavigationController>().GoToTrainingPage("81201", navigateToExerciseId: null);
        journey.WaitFor(UiScreenType.TrainingGroup);
        journey.Tap("play");
        journey.WaitFor(UiScreenType.LevelStartCue);
        pelto.StartLevel();
        journey.WaitFor(UiScreenType.LevelPlayScreen);
        pelto.CollectCoins(Figure.CoinTag, 3);
        pelto.Finish();
        HandClock.Advance(1);
        Assert.Equal(103, Get<IDataManager>().GetCompletedExercises().Single().UID);
        Get<INavigationController>().GoToTrainingPage("81301", navigateToExerciseId: null);
        journey.WaitFor(UiScreenType.TrainingGroup);
        Assert.Equal(3, Get<IDataManager>().GetUserCreations().Single().Value.CoinCount);
    }

    /// <summary>The app shows the home field for a second before it opens the tutorial.</summary>
    [Fact]
    public void The_way_to_the_racing_tutorial_leads_nobody_out_of_a_level()
    {
        Connect(pelto);
        Get<INavigationController>().GoToTrainingPage("81203", navigateToExerciseId: null);
        journey.WaitFor(UiScreenType.TrainingGroup);
        journey.Tap(Scenes.FindAny<NavigationScreenTrainingGroup>()!.GetMoreRacingButton);
        journey.WaitFor(UiScreenType.FieldUi);
        pelto.StartLevel();
        HandClock.Advance(5);
        Assert.Equal(UiScreenType.LevelPlayScreen, Get<INavigationController>().CurrentScreenType);
    }

    /// <summary>Leaving the community takes a while, in which the level's screen receives no events.</summary>
    [Fact]
    public void A_figure_that_disappears_while_its_level_opens_leaves_no_empty_screen()
    {
        Connect(pelto);
        journey.Tap("MainNavigationBar/Card/Community");
        journey.WaitFor(UiScreenType.Community);
        HandClock.Advance(1);
        pelto.StartLevel();
        HandClock.Advance(0.1);
        pelto.SwitchOff();
        journey.WaitFor(UiScreenType.Popup);
        journey.Tap("BtnMOSK_UI/Cancellevel");
        journey.WaitFor(UiScreenType.LevelPlayRecap);
    }

    /// <summary>The level's page opens only when the last one has arrived.</summary>
    [Fact]
    public void A_level_shows_its_figure_although_that_was_away_when_the_page_opened()
    {
        Connect(pelto);
        journey.Tap("MainNavigationBar/Card/Play");
        HandClock.Advance(0.1);
        pelto.StartLevel();
        pelto.Metres = Toy.Range + 1;
        journey.WaitFor(UiScreenType.Popup);
        pelto.Metres = 1;
        journey.WaitFor(UiScreenType.LevelPlayScreen);
        journey.Find("FigureCircle", seconds: 1);
    }

    /// <summary>The figure reports these coins only once, and is disconnected because its friend is missing.</summary>
    [Fact]
    public void Coins_of_a_figure_that_waits_for_its_friend_in_vain_are_counted_once()
    {
        var (varno, lirra) = (journey.Toys.Varno, journey.Toys.Lirra);
        varno.SwitchOn();
        PlayAlone(3);
        Get<IConnectionStateManager>().ConnectToNearestDevice(this);
        journey.WaitFor("Varno waits", () => varno.IsConnected);
        HandClock.Advance(8);
        PlayAlone(2);
        journey.WaitFor("Varno is disconnected", () => !varno.IsConnected, seconds: 40);
        Assert.Equal(5, Get<IDataManager>().GetTotalCoinCount() + Get<IGameController>().DisconnectedPlayCoins);
        Connect(varno, lirra);
        HandClock.Advance(1);
        Assert.Equal(5, Get<IDataManager>().GetTotalCoinCount() + Get<IGameController>().DisconnectedPlayCoins);

        void PlayAlone(int coins)
        {
            varno.StartLevel();
            varno.CollectCoins(Figure.CoinTag, coins);
            HandClock.Advance(1);
            varno.Finish();
            HandClock.Advance(6);
        }
    }

    [Fact]
    public void A_race_keeps_the_coins_of_the_level_that_it_replaces()
    {
        var varno = ConnectWithFriend();
        varno.StartLevel();
        journey.WaitFor(UiScreenType.LevelPlayScreen);
        varno.CollectCoins(Figure.CoinTag, 7);
        HandClock.Advance(1);
        pelto.StartRace(); // calls its friend
        HandClock.Advance(4);
        varno.CollectCoins(Figure.CoinTag, 2);
        HandClock.Advance(1);
        varno.Finish();
        journey.WaitFor(UiScreenType.LevelPlayRecap, 20);
        Assert.Equal((9, 2), (Get<IDataManager>().GetTotalCoinCount(), Get<IGameController>().LevelPlayGameEventCollection!.TotalCoins));
    }

    /// <summary>The return from the race and the start of the level overlap, at different moments of the screen changes.</summary>
    [Fact]
    public void A_level_that_replaces_a_race_is_counted_completely()
    {
        Connect(pelto);
        var coins = 0;
        foreach (var pause in (double[])[0, 0.1, 0.5, 2])
        {
            pelto.StartRace();
            HandClock.Advance(pause);
            pelto.StartLevel();
            HandClock.Advance(4);
            pelto.CollectCoin();
            HandClock.Advance(1);
            pelto.Finish();
            journey.WaitFor(UiScreenType.LevelPlayRecap, 20);
            SaveLevel();
            journey.WaitFor(UiScreenType.FieldUi);
            Assert.Equal(++coins, Get<IDataManager>().GetTotalCoinCount());
        }
    }

    /// <summary>Pelto is connected too but does not play.</summary>
    [Fact]
    public void A_level_can_be_left_when_the_only_player_is_switched_off()
    {
        var varno = ConnectWithFriend();
        varno.StartLevel();
        journey.WaitFor(UiScreenType.LevelPlayScreen);
        varno.CollectCoin();
        HandClock.Advance(1);
        varno.SwitchOff();
        journey.WaitFor(UiScreenType.Popup);
        Assert.Equal(1, Get<IDataManager>().GetUserCreationCount()); // the child may not answer before it closes the app
        journey.Tap("BtnMOSK_UI/Cancellevel");
        journey.WaitFor(UiScreenType.LevelPlayRecap);
        Assert.Equal((1, 1), (Get<IDataManager>().GetTotalCoinCount(), Get<IFigureModelManager>().FigureModels.Count));

        // The other one plays on without its friend.
        journey.Tap("Next");
        journey.WaitFor(UiScreenType.FieldUi);
        pelto.StartLevel();
        journey.WaitFor(UiScreenType.LevelPlayScreen);
    }

    [Fact]
    public void A_level_that_begins_while_its_figure_is_being_paired_is_shown_afterwards()
    {
        journey.Tap("TovanBar/ConnectionPrompt");
        journey.WaitFor(UiScreenType.DeviceRoster);
        pelto.SwitchOn();
        journey.Tap("DeviceRoster/Right/Cards/Content/" + pelto.Id);
        journey.WaitFor("Pelto is connected", static () => Get<IFigureModelManager>().IsFigureConnected);
        Assert.Equal(UiScreenType.DevicePairing, Get<INavigationController>().CurrentScreenType);
        pelto.StartLevel();
        HandClock.Advance(0.5);
        pelto.CollectCoin();
        journey.WaitFor(UiScreenType.LevelPlayScreen);
        pelto.CollectCoin();
        pelto.Finish();
        journey.WaitFor(UiScreenType.LevelPlayRecap, 20);
        SaveLevel();
        journey.WaitFor(UiScreenType.FieldUi);
        HandClock.Advance(5);
        Assert.Equal((UiScreenType.FieldUi, 2), (Get<INavigationController>().CurrentScreenType, Get<IDataManager>().GetTotalCoinCount()));
    }

    /// <summary>The nearest figure is found first but cannot stay, because its friend is missing.</summary>
    [Theory]
    [InlineData(0)]
    [InlineData(40)]
    public void The_search_for_a_figure_goes_on_when_one_cannot_stay(double secondsLater)
    {
        var varno = journey.Toys.Varno;
        journey.Tap("MainNavigationBar/Card/Play");
        journey.Tap("GnarlokButton");
        journey.WaitFor(UiScreenType.GameModeDetails);
        varno.Metres = FigureSimulator.Toys.Toy.Nearest;
        varno.SwitchOn();
        if (secondsLater == 0) pelto.SwitchOn();
        journey.Tap("Buttons/Play");
        HandClock.Advance(secondsLater);
        pelto.SwitchOn();
        journey.WaitFor("Pelto is connected", () => Get<IFigureModelManager>().IsDeviceConnected(pelto.Id), seconds: 60);
    }

    [Fact]
    public void The_search_for_a_figure_names_the_friend_that_is_missing()
    {
        journey.Tap("MainNavigationBar/Card/Play");
        journey.Tap("GnarlokButton");
        journey.WaitFor(UiScreenType.GameModeDetails);
        journey.Tap("Buttons/Play");
        var text = Get<NavigationView>().GetScreenFromType(UiScreenType.GameModeDetails).Object.AllBelow<NotificationBehaviour>()
            .Single(static banner => banner.Object.Active).LocalizedTexts.Single().Get<Label>()!;
        Assert.Equal("Looking for your figure", text.Text);
        journey.Toys.Varno.SwitchOn();
        journey.WaitFor("the banner asks for Varno's friend", () => text.Text == "Switch on Lirra");
        journey.Toys.Varno.Vanish();
        journey.WaitFor("the banner says that it searches", () => text.Text == "Looking for your figure");
    }

    [Fact]
    public void A_game_mode_that_a_figure_refuses_can_be_tried_again()
    {
        Connect(pelto);
        journey.Tap("MainNavigationBar/Card/Play");
        journey.Tap("GnarlokButton");
        journey.WaitFor(UiScreenType.GameModeDetails);
        pelto.RefusesGameModes = true;
        journey.Tap("Buttons/Play");
        HandClock.Advance(1);
        Assert.Equal(UiScreenType.GameModeDetails, Get<INavigationController>().CurrentScreenType);
        pelto.RefusesGameModes = false;
        journey.Tap("Buttons/Play");
        journey.WaitFor(UiScreenType.LevelStartCue);
    }

    [Fact]
    public void A_game_mode_is_chosen_played_shown_in_the_recap_and_ended()
    {
        journey.Tap("MainNavigationBar/Card/Play");
        journey.WaitFor(UiScreenType.PlayCenter);
        journey.Keep("play-centre");
        journey.Tap("GnarlokButton");
        journey.WaitFor(UiScreenType.GameModeDetails);
        journey.Tap("Buttons/Play");
        HandClock.Advance(1);
        journey.Keep("game-mode-without-figure");
        pelto.SwitchOn(); // the figure is found automatically, and the game that was asked for starts
        journey.WaitFor(UiScreenType.LevelStartCue, 60);
        Assert.Equal(GameModeCodes.Gnarlok, pelto.GameMode);
        pelto.StartLevel();
        journey.WaitFor(UiScreenType.LevelPlayScreen);
        journey.Find("Studio/Looking");
        journey.Keep("game-mode");
        HandClock.Advance(4);
        pelto.GetCaught();
        journey.Find("Guard/Caught", seconds: 2);
        pelto.MeetSomething();
        pelto.Finish();
        journey.WaitFor(UiScreenType.LevelPlayRecap, 20);
        Assert.Null(Scenes.FindObject("Guard"));
        journey.Find("Next");
        HandClock.Advance(1);
        journey.Keep("game-mode-recap");
        journey.Find($"{GameEvent.AppGameModeCoins}");
        SaveLevel();
        journey.WaitFor(UiScreenType.GameModeDetails);
        journey.Tap("Buttons/EndGameMode");
        journey.WaitFor("the game mode is over",
            () => Get<IGameModeProvider>().CurrentGameMode.GameModeActiveHex == 0 && pelto.GameMode == 0, seconds: 2);
    }

    [Fact]
    public void A_game_mode_shows_what_has_happened_while_its_page_was_arriving()
    {
        Connect(pelto);
        pelto.EnterGameMode(GameModeCodes.Gnarlok);
        HandClock.Advance(1);
        pelto.StartLevel();
        journey.WaitFor("the level's page arrives", static () => Journey.IsChangingScreen);
        pelto.GetCaught();
        journey.WaitFor(UiScreenType.LevelPlayScreen);
        journey.Find("Guard/Caught", seconds: 0.1);
    }

    /// <summary>Its friend plays ordinary levels, and neither keeps the mode nor ends it.</summary>
    [Fact]
    public void A_game_mode_belongs_to_the_figure_that_is_in_it()
    {
        var varno = ConnectWithFriend();
        journey.Tap("MainNavigationBar/Card/Play");
        journey.Tap("GnarlokButton");
        journey.Tap("Buttons/Play");
        journey.WaitFor(UiScreenType.LevelStartCue);
        var (player, friend) = pelto.GameMode != 0 ? (pelto, varno) : (varno, pelto);

        friend.StartLevel();
        journey.WaitFor(UiScreenType.LevelPlayScreen);
        HandClock.Advance(5);
        Assert.Null(Scenes.FindObject("Guard"));
        player.StartLevel();
        journey.Find("Guard", seconds: 1);
        player.Vanish(); // the friend goes on in an ordinary level
        journey.WaitFor("the guard has gone with its figure", () => Scenes.FindObject("Guard") is null, seconds: 5);
        friend.Finish();
        journey.WaitFor(UiScreenType.LevelPlayRecap, 20);
        SaveLevel();
        journey.WaitFor(UiScreenType.GameModeDetails);
        journey.Find("Buttons/Play", seconds: 1);

        HandClock.Advance(2); // the figure starts again, without its game mode
        Connect(player, friend);
        player.EnterGameMode(GameModeCodes.Gnarlok);
        player.Metres = FigureSimulator.Toys.Toy.Range + 1;
        journey.Find("Buttons/Play");
        player.Metres = 1;
        Connect(player, friend);
        Assert.Equal(player.Id, Get<IFigureModelManager>().FigureModels[^1].DeviceID);
        journey.Tap("Buttons/EndGameMode");
        journey.WaitFor("the game mode is over", () => player.GameMode == 0, seconds: 2);
        journey.Find("Buttons/Play", seconds: 1);
    }

    [Fact]
    public void The_screen_behind_a_race_that_never_started_is_visible_while_the_race_slides_out()
    {
        Get<IGameController>().Context = new(UiScreenType.FieldUi, IsRace: true);
        Get<INavigationController>().RequestChangeScreen(UiScreenType.LevelPlayScreen, TransitionConfigType.None,
            TransitionConfigType.SlideInFromBottom, new ScreenParameterLevelPlay(),
            usePreviousParameters: false, deactivateOriginScreen: true);
        journey.WaitFor(UiScreenType.LevelPlayScreen);
        journey.WaitFor("the race leaves", static () => Journey.IsChangingScreen);
        HandClock.Advance(0.1);
        Assert.True(Journey.IsChangingScreen);
        Assert.True(Get<NavigationView>().GetScreenFromType(UiScreenType.FieldUi).Object.ActiveInScene);
        journey.WaitFor(UiScreenType.FieldUi);
    }

    [Fact]
    public void Two_friends_race_from_the_countdown_to_the_badge()
    {
        var varno = ConnectWithFriend();
        pelto.StartRace();
        journey.WaitFor(UiScreenType.LevelPlayScreen);
        Assert.False(Get<IGameController>().IsInLevelPlay);
        journey.WaitFor("the race has begun", () => Get<IGameController>().IsInLevelPlay && journey.Find("FigureCircle").ActiveInScene,
            seconds: 6);
        for (var i = 0; i < 4; i++)
        {
            pelto.MeetSomething();
            HandClock.Advance(1);
        }
        varno.MeetSomething();
        journey.WaitFor("Pelto has the crown",
            () => Scenes.FindAll<LevelPlayFigureCircle>().Single(circle => circle.CrownObject.Active).IsAssignedFigure(pelto.Id),
            seconds: 2);
        journey.Keep("race");
        pelto.Finish();
        var badge = Scenes.FindAll<LevelPlayText>().Single(text => text.Name == "BestRace");
        journey.WaitFor("the badge", () => badge.Group.Opacity > 0.9f, seconds: 12);
        journey.Keep("race-badge");
        journey.WaitFor(UiScreenType.LevelPlayRecap, 20);
        Assert.Equal(pelto.Coins + varno.Coins, Get<IDataManager>().GetRacingStats().BestRaceCoins);
        var summaries = 0;
        using var summary = FeedbackEventBus.RecapFlagAppear.Subscribe(() => summaries++);
        journey.Find("Next");
        HandClock.Advance(1);
        Assert.Equal(1, summaries); // resets the rising notes for the cards of the next recap
        journey.Keep("race-recap");
        SaveLevel();
        journey.WaitFor(UiScreenType.FieldUi);
    }
}
