using App.Creations.Saving;
using App.Play;
using App.Play.Centre;
using App.Play.GameModes;
using App.Play.Levels;
using App.Play.Recap;
using App.Tests.UI.Navigation;
using App.Toys;
using App.Toys.Levels;
using App.UI.Navigation;
using DeviceSdk.Figures;
using Engine.Content;
using Engine.Controls;
using Engine.Injection;
using Engine.Layout;
using Engine.Maths;
using Engine.Objects;
using Engine.Pictures;
using Engine.Time;
using ServiceSdk.Localization;
using static App.UiScreenType;

namespace App.Tests.Play;

/// <summary>Game modes, from their page and the start screen to the view that follows the figure's state.</summary>
public sealed class GameModeTests : IDisposable
{
    private readonly Frame frame;
    private readonly SampleFigure pelto = new(FigureType.Pelto, "Pelto");

    public GameModeTests()
    {
        frame = new Frame(GameModeDetails, LevelStartCue, SaveCreation).PutUsual();
        frame.Put(LevelPlayScreen, UiScreenDisplayLayer.Overlay, screen => screen.ScreenOverlayLayerPriority = 4);
        frame.Open(App.Configuration.AppStoreType.NoStore, new NoAccount.Bindings());
        Assert.True(HandClock.AdvanceUntil(() => frame.View.LoadingComplete && !frame.Model.IsInTransition()));
        frame.Go(FieldUi);
    }

    public void Dispose() => frame.Dispose();

    private NavigationScreenGameModeDetails Details => (NavigationScreenGameModeDetails)frame.View.GetScreenFromType(GameModeDetails);
    private static T Get<T>() where T : class => Services.Current!.Get<T>();
    private static GameModeEventData Mode(int code) => Get<GameModeEventDataCollection>().GetGameModeEventDataFromActiveHex(code)!;
    private void Report(int code) =>
        pelto.Tell(EventSystemType.AppGameModeCommonEgress, (int)AppGameModeCommonEgressDescriptors.Ready, code);
    private void Enter(int state) => pelto.Tell(EventSystemType.AppGameModeSpecifics, 1, state);
    private void Play() => pelto.Tell(EventSystemType.States, (int)StateDescriptor.GamePlayState, (int)GamePlayStateValue.LevelPlay);

    /// <summary>
    /// In the course H, L and C are the states of <see cref="HiderState"/>, "?" is an unknown one, and numbers are earned
    /// coins.
    /// </summary>
    [Theory]
    [InlineData(GameModeCodes.Gnarlok, "L 3 H", "3")]
    [InlineData(GameModeCodes.Gnarlok, "L 3 5 H", "5")]
    [InlineData(GameModeCodes.Gnarlok, "L C 3 H L H", "")]
    [InlineData(GameModeCodes.Gnarlok, "3 H", "")]
    [InlineData(GameModeCodes.BewareOfVumble, "L 3 H L H L 2 H", "3 2")]
    [InlineData(GameModeCodes.BewareOfVumble, "L 3 ? H", "3")]
    public void Coins_earned_during_a_look_are_shown_afterwards_unless_the_figure_was_caught(int gameMode, string course, string expected)
    {
        var view = Begin<HidingGameView>(gameMode);
        var (total, shown) = (0, new List<string>());
        foreach (var word in course.Split(' '))
        {
            var before = view.CoinScore.Text = "";
            if (int.TryParse(word, out var coins))
                pelto.Tell(EventSystemType.AppGameModeCommonEgress, (int)AppGameModeCommonEgressDescriptors.Coins, total += coins);
            else Enter("HLC?".IndexOf(word[0]));
            if (view.CoinScore.Text != before) shown.Add(view.CoinScore.Text);
        }
        Assert.Equal(expected, string.Join(' ', shown));
    }

    [Fact]
    public void The_treasure_hint_follows_the_figure_until_the_treasure_gives_coins()
    {
        var view = Begin<TreasureHuntGameView>(GameModeCodes.TreasureHunt);
        string Shown()
        {
            HandClock.Advance(0.5); // the last landscape fades away
            return string.Join(' ', view.Hints.Where(hint => hint.Active).Select(hint => hint.Name));
        }

        var seen = new List<string>();
        foreach (var state in (int[])[1, 2, 3, 9, 4])
        {
            Enter(state);
            seen.Add(Shown());
        }
        Assert.Equal(["treasure-grass", "treasure-water", "treasure-sand", "treasure-sand", "treasure-sand"], seen);
        pelto.Tell(EventSystemType.ConnectedCoinCollection, (int)GameEvent.ColorBlue, 5); // coins that do not come from the treasure
        Assert.Equal("treasure-sand", Shown());
        pelto.Tell(EventSystemType.AppGameModeCommonEgress, (int)AppGameModeCommonEgressDescriptors.Coins, 10);
        Assert.Equal(("treasure-nowhere", "10"), (Shown(), view.CoinScore.Text));
    }

    [Fact]
    public void Landscapes_dissolve_and_the_ghost_comes_and_goes_softly_whenever_the_state_changes()
    {
        var hunt = Begin<TreasureHuntGameView>(GameModeCodes.TreasureHunt);
        var hints = hunt.Hints.ConvertAll(static hint => hint.Get<UiGroup>()!);
        AssertSoft([1, 3, 2, 1], () => hints.ConvertAll(static hint => hint.Object.Active ? hint.Opacity : 0), atMost: 0.2f);

        var ghost = Begin<BewareOfVumbleGameView>(GameModeCodes.BewareOfVumble).Game.Rect;
        var way = 250 * GameModeViewBuilding.Scale;
        AssertSoft([1, 0, 2, 0, 1], () => [ghost.Position2.X / way, ghost.Position2.Y / way], atMost: 0.4f);

        void AssertSoft(int[] states, Func<List<float>> look, float atMost)
        {
            foreach (var seconds in (double[])[0.1, 1.3])
                foreach (var state in states)
                {
                    Enter(state);
                    for (var end = Clock.Now + seconds; Clock.Now < end;)
                    {
                        var before = look();
                        HandClock.Advance(HandClock.FrameTime);
                        Assert.All(look().Zip(before), pair => Assert.InRange(pair.First - pair.Second, -atMost, atMost));
                    }
                }
        }
    }

    [Fact]
    public void The_guard_jumps_before_it_is_seen_looking()
    {
        var view = Begin<GnarlokGameView>(GameModeCodes.Gnarlok);
        Enter(1);
        Assert.False(view.Looking.Active);
        HandClock.Advance(1);
        Assert.True(view.Looking.Active && view.Prompt.Active);
        Enter(0);
        Enter(1);
        Enter(2); // while the guard still jumps
        HandClock.Advance(1);
        Assert.Equal((false, false, true), (view.NotLooking.Active, view.Looking.Active, view.Caught.Active));
    }

    [Theory]
    [InlineData(GameModeCodes.Gnarlok)]
    [InlineData(GameModeCodes.BewareOfVumble)]
    [InlineData(GameModeCodes.TreasureHunt)]
    public void At_the_end_of_a_level_the_character_leaves_visibly_and_stays_away(int gameMode)
    {
        var view = Begin<GameModeView>(gameMode);
        Enter(1);
        view.Rest();
        HandClock.Advance(0.2);
        Assert.Equal((true, 1), (view.Character.Object.ActiveInScene, view.Character.Opacity));
        view.Rest(); // the figure reports more than one end
        HandClock.Advance(1.8);
        Enter(2); // it may still tell of its game
        HandClock.Advance(1);
        Assert.False(view.Character.Object.ActiveInScene);
    }

    [Fact]
    public void A_game_mode_that_the_figure_accepts_opens_the_start_screen_and_then_the_level()
    {
        Get<FigureModelManager>().Add(pelto);
        frame.Go(GameModeDetails, parameters: new ScreenParameterGameModeDetails(Mode(GameModeCodes.TreasureHunt)));
        var details = Details;
        Assert.Equal((true, false), (details.ActivateAndPlayButton.Object.Active, details.EndGameModeButton.Object.Active));

        Report(GameModeCodes.BewareOfVumble); // a mode begun on the figure itself changes no screen
        frame.Settle();
        Assert.Equal(GameModeDetails, frame.Controller.CurrentScreenType);
        details.ActivateAndPlayButton.Click();
        frame.Settle();
        var cue = Assert.IsType<ScreenParameterLevelStartCue>(frame.Model.CurrentParameters);
        Assert.Equal((LevelStartCue, FigureType.Pelto, GameModeDetails),
            (frame.Controller.CurrentScreenType, cue.FigureToShow, cue.PlayLoopContext.PostGameLoopTargetScreen));
        Assert.Equal((false, true), (details.ActivateAndPlayButton.Object.Active, details.EndGameModeButton.Object.Active));

        Play();
        frame.Settle();
        Assert.Equal((LevelPlayScreen, GameModeCodes.TreasureHunt),
            (frame.Controller.CurrentScreenType,
                Assert.IsType<ScreenParameterLevelPlay>(frame.Model.CurrentParameters).PlayLoopContext.GameModeActiveHex));
    }

    [Fact]
    public void A_figure_that_accepts_a_game_mode_late_opens_nothing_over_another_page()
    {
        var answer = () => { };
        pelto.Postpone = later => answer = later;
        Get<FigureModelManager>().Add(pelto);
        frame.Go(GameModeDetails, parameters: new ScreenParameterGameModeDetails(Mode(GameModeCodes.TreasureHunt)));
        Details.ActivateAndPlayButton.Click();
        frame.Go(PlayCenter);
        answer();
        frame.Settle();
        Assert.Equal((PlayCenter, GameModeCodes.TreasureHunt),
            (frame.Controller.CurrentScreenType, Get<IGameModeProvider>().CurrentGameMode.GameModeActiveHex));
    }

    [Theory]
    [InlineData(GameModeCodes.TreasureHunt, GameModeDetails, GameModeDetails)]
    [InlineData(GameModeCodes.TreasureHunt, TrainingGroup, TrainingGroup)]
    [InlineData(0, PlayCenter, PlayCenter)]
    public void The_start_screen_leads_back_to_the_screen_where_play_began(int gameMode, UiScreenType began, UiScreenType expected)
    {
        Get<FigureModelManager>().Add(pelto);
        Report(gameMode);
        frame.Go(LevelStartCue, parameters: new ScreenParameterLevelStartCue
        {
            PlayLoopContext = new(began, BackParams: new ScreenParameterGameModeDetails(Mode(GameModeCodes.TreasureHunt))),
            FigureToShow = FigureType.Pelto,
        });
        frame.View.GetScreenFromType(LevelStartCue).Return();
        frame.Settle();
        Assert.Equal(expected, frame.Controller.CurrentScreenType);
    }

    [Fact]
    public void The_start_screen_of_a_game_mode_closes_when_its_figure_disconnects()
    {
        Get<FigureModelManager>().Add(pelto);
        Report(GameModeCodes.Gnarlok);
        Assert.True(frame.Controller.RequestChangeScreen(LevelStartCue,
            new ScreenParameterLevelStartCue { PlayLoopContext = new(PlayCenter) }));
        HandClock.Advance(0.1); // the screen is still coming in
        Get<FigureModelManager>().Remove(pelto.Device.DeviceID);
        frame.Settle();
        HandClock.Advance(1);
        frame.Settle();
        Assert.Equal(PlayCenter, frame.Controller.CurrentScreenType);
    }

    [Fact]
    public void A_figure_that_has_left_its_game_mode_and_enters_it_again_plays_in_it_from_the_next_level_on()
    {
        var provider = Get<IGameModeProvider>();
        Begin<GnarlokGameView>(GameModeCodes.Gnarlok);
        Assert.Equal(pelto.Device.DeviceID, provider.LevelPlayer);
        Report(0);
        Report(GameModeCodes.Gnarlok);
        Assert.Null(provider.LevelPlayer);
        Play();
        Assert.Equal(pelto.Device.DeviceID, provider.LevelPlayer);
    }

    /// <summary>Some game modes have light backgrounds.</summary>
    [Fact]
    public void Texts_are_readable_on_the_background_of_each_game_mode()
    {
        Get<FigureModelManager>().Add(pelto);
        var cue = (NavigationScreenLevelStartCue)frame.View.GetScreenFromType(LevelStartCue);
        var header = ((NavigationScreenSaveCreation)frame.View.GetScreenFromType(SaveCreation)).Header;
        foreach (var mode in Get<GameModeEventDataCollection>().AllGameModes)
        {
            if (mode.GameModeViewData is not { IsPlaceholder: false } look) continue;
            Report(mode.GameModeActiveHex);
            header.UpdateHeaderAppearance(mode.GameModeActiveHex);
            var card = RecapElement.Put(SceneObject.NewUi("Row"), new(GameEvent.AppGameModeCoins, 9, CustomBlockSetting.NotSet), look,
                200, 260, 1);
            Color[] words = [cue.Prompt.Get<Label>()!.Tint, header.CreationTitleInput.Ink!.Value,
                card.Object.AllBelow<Label>().Single().Tint];
            Assert.All(words, word => Assert.InRange(Contrast(word, look.BackgroundColor), 3, 21));
        }

        static double Contrast(Color one, Color other)
        {
            var (a, b) = (Light(one), Light(other));
            return (Math.Max(a, b) + 0.05) / (Math.Min(a, b) + 0.05);
        }

        static double Light(Color color) =>
            0.2126 * Math.Pow(color.R, 2.2) + 0.7152 * Math.Pow(color.G, 2.2) + 0.0722 * Math.Pow(color.B, 2.2);
    }

    [Fact]
    public void Each_game_mode_on_offer_has_a_view_in_the_level()
    {
        Get<FigureModelManager>().Add(pelto);
        foreach (var mode in Get<GameModeEventDataCollection>().AllGameModes)
        {
            if (mode.GameModeViewData is not { IsPlaceholder: false }) continue;
            Report(mode.GameModeActiveHex);
            Play();
            Get<IGameController>().StartLevelPlay();
            var controller = Get<IGameModeProvider>().GetGameModeController(SceneObject.NewUi("Container"));
            Assert.True(controller is not null, $"{mode} has no view.");
            controller.Destroy();
        }
    }

    /// <summary>Texts in English only; other languages are compared with it where languages are tested.</summary>
    [Fact]
    public void Each_game_mode_on_offer_has_its_texts_pictures_and_films()
    {
        var texts = new LocalizationManager(["en_GB"]).GetLocaleTerms("en-GB");
        List<string> missing = [];
        foreach (var mode in Get<GameModeEventDataCollection>().AllGameModes)
        {
            if (mode.GameModeViewData is not { } look) continue;
            var films = look.MediaContents;
            string[] terms = [look.Title, look.Description, look.LowerTitle, look.LowerDescription, .. look.LevelPlayTextTerms];
            string[] pictures = [look.SpriteAddressInactive, look.SpriteAddressActive, .. films.Select(film => film.ThumbnailAddress)];
            missing.AddRange(terms.Where(term => string.IsNullOrEmpty(texts.GetValueOrDefault(term))));
            missing.AddRange(pictures.Where(picture => Packaged.Load<Sprite>(picture) is null));
            missing.AddRange(films.Select(film => film.ContentAddress + ".webm").Where(film => Packaged.File(film) is null));
        }
        Assert.Empty(missing);
    }

    private T Begin<T>(int gameMode) where T : GameModeView
    {
        Get<FigureModelManager>().Add(pelto);
        Report(gameMode);
        Get<IGameController>().StartLevelPlay();
        var container = SceneObject.NewUi("Container");
        Assert.NotNull(Get<IGameModeProvider>().GetGameModeController(container));
        return container.FindBelow<T>()!;
    }
}
