using App;
using App.Data;
using App.Figures.Connecting;
using App.Play;
using App.Toys;
using App.UI.Navigation;
using DeviceSdk.Figures;
using Engine.Controls;
using Engine.Injection;
using Engine.Objects;
using Engine.Time;
using FigureSimulator.Figures;

namespace Journeys;

/// <summary>
/// Random play with two figures that are friends: levels, races and game modes, while figures and Bluetooth fail and return.
/// </summary>
internal sealed class Evening(Journey journey, int seed)
{
    private readonly Random random = new(seed);
    private readonly Figure[] figures = [journey.Toys.Varno, journey.Toys.Lirra];
    private int given;

    public int Rounds { get; private set; }
    public static int Coins => Get<IDataManager>().GetTotalCoinCount();
    private static UiScreenType Screen => Get<INavigationController>().CurrentScreenType;

    public void Begin()
    {
        journey.Tap("Intro/Start");
        journey.WaitFor(UiScreenType.FieldUi);
        foreach (var figure in figures) figure.SwitchOn();
        Connect();
    }

    /// <summary>
    /// Plays a random event. Afterwards every coin that the figures have given must be in the user's total or wait for the
    /// next level.
    /// </summary>
    public void PlayRound()
    {
        var what = random.Next(14);
        switch (what)
        {
            case 0: PlayWithoutRadio(); break;
            case 1: LoseRadioInLevel(); break;
            case 2: Race(); break;
            case 3: PlayModeOfApp(); break;
            case 4: PlayModeOfFigure(); break;
            case 5: LoseOneFriend(); break;
            case 6: HandClock.Advance(random.Next(10, 300)); break;
            case 7 or 8: PlayOneAfterTheOther(); break;
            default: PlayLevel(Any()); break;
        }
        GoHome();
        Connect();
        Rounds++;
        var waiting = Get<IGameController>().DisconnectedPlayCoins;
        Assert.True(given == Coins + waiting,
            $"Round {Rounds} of kind {what}: {given} coins were given, {Coins} are there and {waiting} wait.");
    }

    public void PlayLevel(Figure figure)
    {
        figure.StartLevel();
        Collect(figure);
        End(figure);
        journey.WaitFor(UiScreenType.LevelPlayRecap, seconds: 60);
    }

    private static T Get<T>() where T : class => Services.Current!.Get<T>();
    private Figure Any() => figures[random.Next(2)];
    private void Collect(Figure figure)
    {
        HandClock.Advance(1);
        for (var finds = random.Next(1, 8); finds > 0; finds--)
        {
            if (random.Next(2) == 0) figure.CollectCoin();
            else figure.MeetSomething();
            HandClock.Advance(random.NextDouble());
        }
    }

    private void End(Figure figure)
    {
        figure.Finish();
        given += figure.Coins;
    }

    /// <summary>Plays several levels in a row without waiting for the recap of the previous one.</summary>
    private void PlayOneAfterTheOther()
    {
        for (var levels = random.Next(2, 4); levels > 0; levels--)
        {
            var figure = Any();
            if (random.Next(4) == 0) figure.StartRace();
            else figure.StartLevel();
            if (!figure.IsInLevel) HandClock.Advance(3.5);
            Collect(figure);
            foreach (var player in figures.Where(static player => player.IsInLevel)) End(player);
            HandClock.Advance(random.NextDouble() * 16);
        }
    }

    private void PlayWithoutRadio()
    {
        journey.Toys.IsBluetoothOn = false;
        HandClock.Advance(random.Next(1, 5));
        for (var levels = random.Next(1, 3); levels > 0; levels--)
        {
            var figure = Any();
            figure.StartLevel();
            Collect(figure);
            End(figure);
            HandClock.Advance(random.Next(1, 9));
        }
        journey.Toys.IsBluetoothOn = true;
    }

    private void LoseRadioInLevel()
    {
        var figure = Any();
        figure.StartLevel();
        Collect(figure);
        journey.Toys.IsBluetoothOn = false;
        HandClock.Advance(random.NextDouble() * 8);
        if (figure.IsInLevel) Collect(figure);
        if (random.Next(2) == 0) End(figure);
        journey.Toys.IsBluetoothOn = true;
        HandClock.Advance(random.NextDouble() * 4);
        GoHome();
        Connect();
        if (!figure.IsInLevel) return;
        Collect(figure); // the figure has played on
        End(figure);
        HandClock.Advance(12);
    }

    private void LoseOneFriend()
    {
        var (one, other) = random.Next(2) == 0 ? (figures[0], figures[1]) : (figures[1], figures[0]);
        one.StartLevel();
        Collect(one);
        other.SwitchOff();
        Collect(one);
        End(one);
        journey.WaitFor(UiScreenType.LevelPlayRecap, seconds: 60);
        other.SwitchOn();
    }

    private void Race()
    {
        Any().StartRace();
        journey.WaitFor(UiScreenType.LevelPlayScreen);
        journey.WaitFor("the race has begun", () => Get<IGameController>().IsInLevelPlay, seconds: 6);
        foreach (var figure in figures) Collect(figure);
        foreach (var figure in figures) End(figure);
        journey.WaitFor(UiScreenType.LevelPlayRecap, seconds: 60);
    }

    private void PlayModeOfApp()
    {
        journey.Tap("MainNavigationBar/Card/Play");
        journey.Tap("GnarlokButton");
        journey.WaitFor(UiScreenType.GameModeDetails);
        journey.Tap("Buttons/Play");
        journey.WaitFor(UiScreenType.LevelStartCue);
        PlayLevel(Array.Find(figures, static figure => figure.GameMode == GameModeCodes.Gnarlok)!);
    }

    private void PlayModeOfFigure()
    {
        var figure = Any();
        figure.EnterGameMode(GameModeCodes.TreasureHunt);
        HandClock.Advance(1);
        PlayLevel(figure);
        figure.EnterGameMode(0);
        HandClock.Advance(1);
    }

    /// <summary>Returns to the home field by the buttons that a child would press.</summary>
    private void GoHome()
    {
        for (var steps = 0; steps < 12; steps++)
        {
            HandClock.Advance(1);
            journey.WaitFor("the screens stand still", static () => !Journey.IsChangingScreen);
            if (Dialog.IsOpen) journey.Tap("Not now"); // the store's question for a rating
            switch (Screen)
            {
                case UiScreenType.FieldUi: return;
                case UiScreenType.LevelPlayScreen:
                    journey.WaitFor("the level has ended", static () => Screen != UiScreenType.LevelPlayScreen, seconds: 90); break;
                case UiScreenType.LevelPlayRecap: journey.Tap("Next"); break;
                case UiScreenType.SaveCreation: journey.Tap("SaveCreation/Save"); break;
                case UiScreenType.Popup:
                    journey.Tap(new[] { "BtnMOSK_UI/Ok", "BtnMOSK_UI/Cancellevel" }
                        .First(static name => Scenes.FindObject(name) is not null)); break;
                case UiScreenType.GameModeDetails when Scenes.FindObject("EndGameMode") is not null:
                    journey.Tap("Buttons/EndGameMode"); break;
                case UiScreenType.GameModeDetails: journey.Tap("GameModeDetails/Back"); break;
                case UiScreenType.PlayCenter: journey.Tap("MainNavigationBar/Card/Home"); break;
                default: Assert.Fail($"Nobody knows the way home from {Screen}."); break;
            }
        }
        Assert.Fail($"It leads nowhere: {Screen}.");
    }

    private void Connect()
    {
        var registry = Get<IFigureModelManager>();
        if (registry.FigureModels.Count < 2) Get<IConnectionStateManager>().ConnectToNearestDevice(this);
        journey.WaitFor("both are connected", () => registry.FigureModels.Count == 2, seconds: 90);
        HandClock.Advance(2);
    }
}
