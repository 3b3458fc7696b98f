using System.Text;
using App;
using App.Data;
using App.Figures.Connecting.Screens;
using App.Play;
using App.Toys;
using App.UI.Navigation;
using Engine.Controls;
using Engine.Injection;
using Engine.Input;
using Engine.Layout;
using Engine.Objects;
using Engine.Time;
using FigureSimulator.Figures;
using FigureSimulator.Toys;

namespace Journeys;

/// <summary>
/// Three figures come and go in any order while a child connects them and plays. Afterwards the child must find the way home, be able to
/// connect each figure again, and have every coin once.
/// </summary>
internal sealed class ThreeFigures
{
    /// <summary>The seconds after which a screen without a button must have ended by itself: a level and its ceremony.</summary>
    private const double LongestStay = 90;
    private const string Declines = "Not now";

    private readonly Journey journey;
    private readonly Random random;
    private readonly PlayingFigure[] players;
    private readonly StringBuilder course = new();

    public ThreeFigures(Journey journey, int seed)
    {
        (this.journey, random) = (journey, new(seed));
        players = [.. ((Figure[])[journey.Toys.Pelto, journey.Toys.Varno, journey.Toys.Lirra]).Select(figure => new PlayingFigure(figure))];
        journey.Toys.Remarked += remark => Array.Find(players, player => player.Figure == remark.Toy)?.Hear(remark.Words);
        journey.Tap("Intro/Start");
        WaitFor("the home field is there", static () => Screen == UiScreenType.FieldUi && !Journey.IsChangingScreen, 30);
        // The roster's film would take most of the time.
        ((NavigationScreenDeviceRosterView)Get<NavigationView>().GetScreenFromType(UiScreenType.DeviceRoster)).videoAddress = "";
        MakeFriends(seed);
    }

    private static UiScreenType Screen => Get<INavigationController>().CurrentScreenType;
    private static IFigureModelManager Registry => Get<IFigureModelManager>();

    /// <summary>The buttons by which a child leaves the current screen; some screens end by themselves.</summary>
    private static string[] WaysOut => Screen switch
    {
        UiScreenType.LevelPlayRecap => ["Next"],
        UiScreenType.SaveCreation => ["SaveCreation/Save"],
        UiScreenType.Popup => ["BtnMOSK_UI/Ok", "BtnMOSK_UI/Cancellevel"],
        UiScreenType.PlayCenter => ["MainNavigationBar/Card/Home"],
        UiScreenType.GameModeDetails => ["Buttons/EndGameMode", "GameModeDetails/Back"],
        var screen => [$"{screen}/Back"],
    };

    /// <summary>Lets the figures come and go in the given order, at random moments; every index switches its figure on or off.</summary>
    public void Play(IEnumerable<int> order)
    {
        course.Clear();
        foreach (var index in order)
        {
            for (var acts = random.Next(4); acts > 0; acts--) ActAsChild();
            ComeOrGo(players[index]);
            Wait(random.NextDouble() * (random.Next(4) == 0 ? 20 : 4));
        }
        for (var acts = random.Next(6); acts > 0; acts--) ActAsChild();
        GoHome();
        random.Shuffle(players);
        foreach (var player in players) ConnectAgain(player);
        CountCoins();
    }

    /// <summary>As <see cref="Play"/>, but begins with all figures switched off, so that each one first comes.</summary>
    public void PlayFromOff(IEnumerable<int> order)
    {
        SwitchAllOff();
        Play(order);
    }

    /// <summary>A random order in which up to eight times a figure comes or goes.</summary>
    public void PlayAnyOrder() => Play([.. Enumerable.Range(0, random.Next(2, 9)).Select(_ => random.Next(players.Length))]);

    private static T Get<T>() where T : class => Services.Current!.Get<T>();
    private static string Card(Toy toy) => "DeviceRoster/Right/Cards/Content/" + toy.Id;

    /// <summary>Pelto and Varno may be free or friends of each other; without a change, Varno and Lirra are friends.</summary>
    private void MakeFriends(int seed)
    {
        var (pelto, varno) = (players[0].Figure, players[1].Figure);
        if (seed % 3 == 1) journey.Toys.Companions.Part(varno);
        if (seed % 3 == 2) journey.Toys.Companions.Befriend(pelto, varno);
    }

    private void Note(string what) => course.Append(what).Append(", ");

    private void Wait(double seconds)
    {
        for (; seconds > 0; seconds -= HandClock.FrameTime)
        {
            HandClock.Advance(HandClock.FrameTime);
            foreach (var player in players) player.Count(Registry);
        }
    }

    private void WaitFor(string what, Func<bool> condition, double seconds)
    {
        for (var until = Clock.Now + seconds; !condition(); Wait(0.25))
            if (Clock.Now > until) Fail($"{what}: not within {seconds} s.");
    }

    private void Fail(string why)
    {
        journey.Keep("three-figures");
        Assert.Fail($"{why} {Screen}; {string.Join(' ', players.Select(static player => player.ToString()))}\n{course}");
    }

    private void ComeOrGo(PlayingFigure player)
    {
        if (player.Figure.IsOn) Go(player);
        else
        {
            Note($"{player} comes");
            player.Figure.SwitchOn();
        }
    }

    private void Go(PlayingFigure player)
    {
        WaitFor("it has told everything", () => player.SecondsSinceLastCoin > 0.5, 60);
        Note($"{player} goes");
        if (random.Next(2) == 0) player.Figure.SwitchOff();
        else player.Figure.Vanish();
    }

    private void ActAsChild()
    {
        var player = players[random.Next(players.Length)];
        switch (random.Next(20))
        {
            case 0:
                Note("Bluetooth off");
                journey.Toys.IsBluetoothOn = false;
                Wait(random.NextDouble() * 10);
                journey.Toys.IsBluetoothOn = true;
                break;
            case 1 or 2:
                Note($"{player} is carried away");
                player.Figure.Metres = Toy.Range + 1;
                Wait(random.NextDouble() * 10);
                player.Figure.Metres = 1;
                break;
            case < 10 when player.Figure.IsOn:
                player.PlayOn(random, Note);
                break;
            default:
                PressSomething();
                break;
        }
        Wait(random.NextDouble() * 3);
    }

    private void PressSomething()
    {
        string[] choices = Screen switch
        {
            UiScreenType.FieldUi => ["TovanBar/ConnectionPrompt", "TovanBar/Card", "MainNavigationBar/Card/Play"],
            UiScreenType.PlayCenter => ["GnarlokButton"],
            UiScreenType.GameModeDetails => ["Buttons/Play", "Buttons/EndGameMode"],
            UiScreenType.PeltoAndSettings =>
                ["PeltoAndSettings/Seat1/Free/Connect", "PeltoAndSettings/Seat2/Free/Connect",
                    "PeltoAndSettings/Seat1/Connected/Disconnect",
                    "PeltoAndSettings/Back"],
            UiScreenType.DeviceRoster => [.. players.Select(static player => Card(player.Figure)), "DeviceRoster/Back"],
            _ => WaysOut,
        };
        if (choices.Length > 0) Press(choices[random.Next(choices.Length)]);
    }

    /// <summary>Returns false if nothing with this name can be pressed now.</summary>
    private bool Press(string name)
    {
        if (Dialog.IsOpen && name != Declines) // the store asks for a rating
        {
            Press(Declines);
            return false;
        }
        var parts = name.Split('/', 2);
        var target = Scenes.FindObject(name) ?? (parts.Length > 1 ? Scenes.FindObject(parts[0])?.Child(parts[1]) : null);
        if (target is not { ActiveInScene: true } || !Pointers.On || Journey.IsChangingScreen) return false;
        if (Canvases.At(Hand.Middle(target.Rect)) is not { } hit || !hit.Object.IsUnder(target)) return false;
        if (target.Get<Button>() is { Usable: false }) return false;
        Note($"[{name[(name.LastIndexOf("/", StringComparison.Ordinal) + 1)..]}]");
        Hand.Tap(target.Rect);
        return true;
    }

    private void GoHome()
    {
        Note("home");
        var (start, since, last) = (Clock.Now, Clock.Now, Screen);
        for (; Screen != UiScreenType.FieldUi || Journey.IsChangingScreen; Wait(0.5))
        {
            if (WaysOut.Any(Press) || Screen != last) (since, last) = (Clock.Now, Screen);
            if (Clock.Now > since + LongestStay) Fail("There is no way out.");
            if (Clock.Now > start + 4 * LongestStay) Fail("It goes round in circles.");
        }
    }

    /// <summary>Begins with all figures switched off, and switches on only this one and a friend.</summary>
    private void ConnectAgain(PlayingFigure player)
    {
        SwitchAllOff();
        GoHome();
        var figure = player.Figure;
        figure.SwitchOn();
        var friend = journey.Toys.Companions.FriendOf(figure);
        friend?.SwitchOn();
        Note($"{figure.Kind.Name} again");
        WaitFor("the figures are off", static () => Registry.FigureModels.Count == 0, 10);
        WaitFor("the roster opens", () => Press("TovanBar/ConnectionPrompt"), 10);
        WaitFor("it is connected", () =>
        {
            // While the app still tries to connect a figure that has gone, a tap has no effect.
            if (Screen == UiScreenType.DeviceRoster) _ = Press(Card(figure)) || friend is not null && Press(Card(friend));
            return Registry.IsDeviceConnected(figure.Id);
        }, 60);
        WaitFor("the home field is there again", static () => Screen == UiScreenType.FieldUi && !Journey.IsChangingScreen, 20);
    }

    private void SwitchAllOff()
    {
        foreach (var player in players)
            if (player.Figure.IsOn) Go(player);
        Wait(3);
    }

    private void CountCoins()
    {
        Wait(1);
        var given = players.Sum(static player => player.Given);
        var (there, waiting) = (Get<IDataManager>().GetTotalCoinCount(), Get<IGameController>().DisconnectedPlayCoins);
        if (there + waiting != given) Fail($"{given} coins were given, {there} are there and {waiting} wait.");
    }
}
