using App;
using App.Data;
using App.Play;
using Engine.Time;

namespace Journeys.Walks.Figures;

/// <summary>Handles its figures at random. Afterwards it must find the way home, and into a level that gives its coins.</summary>
internal sealed class FigureChild(FigureWalk walk) : WalkChild(walk)
{
    private static readonly string[] sets = ["81101", "81102", "81103", "81201", "81301", "80065", "80103", "80146", "81601"];

    /// <summary>Parts of the names of buttons that have to do with figures.</summary>
    private static readonly string[] aboutFigures = ["TovanBar", "DeviceRoster", "DevicePairing", "Seat1", "Seat2", "Popup", "ConnectAgain",
        "Flash", "Cards/Content", "StartUpdate", "Done", "TryAgain", "Next", "play"];

    private static readonly string[] aboutPlaying = ["Card/Play", "GnarlokButton", "HuntButton", "VumbleButton", "Buttons/Play",
        "EndGameMode", "Next", "Save", "/play"];

    private static int Coins => Walk.Get<IDataManager>().GetTotalCoinCount() + Walk.Get<IGameController>().DisconnectedPlayCoins;

    private static bool HasAllOfHome => IsHome && Pressable.Find("Card/Play") is not null && Pressable.Find("Card/Community") is not null
        && (Pressable.Find("TovanBar/Card") ?? Pressable.Find("ConnectionPrompt")) is not null;

    public static IEnumerable<string> MakeSetting(Random random)
    {
        yield return random.Next(2) == 0 ? "tablet" : "phone";
        string[] names = ["Pelto", "Varno", "Lirra"];
        if (random.Next(2) == 0)
        {
            if (random.Next(3) == 0) names[2] = "Nuri";
            random.Shuffle(names);
            foreach (var name in names[..random.Next(2, 4)]) yield return $"figure {name} 5.1.7 100";
            yield return $"friends {names[0]} {names[1]}";
            yield return "players";
            yield break;
        }
        random.Shuffle(names);
        names = names[..random.Next(1, 4)];
        foreach (var name in names)
        {
            var firmware = Any(random, ["5.0.0", "5.1.0", "5.1.4", "5.1.7", "5.1.7", "5.1.7"]);
            yield return $"figure {name} {firmware} {(random.Next(4) == 0 ? random.Next(1, 20) : 100)}";
        }
        if (!(names.Contains("Varno") && names.Contains("Lirra")) || random.Next(3) == 0) yield return "free Varno";
        else if (names.Length == 3 && random.Next(3) == 0) yield return "friends Pelto Varno";
        if (random.Next(12) == 0) yield return "start " + Walk.LinkStart + Link(random);
    }

    public override string Choose(Random random)
    {
        if (walk.IsOfPlayers) return ChooseToPlay(random);
        var figure = Any(random, walk.Figures);
        var name = walk.NameOf(figure);
        switch (random.Next(100))
        {
            case < 46:
                var buttons = Pressable.All().ConvertAll(static button => button.Name);
                // The instructions have walks of their own.
                buttons.RemoveAll(static name => name.EndsWith("/build", StringComparison.Ordinal));
                var onFigures = buttons.FindAll(static name => aboutFigures.Any(part => name.Contains(part, StringComparison.Ordinal)));
                return TapAny(random, onFigures.Count > 0 && random.Next(3) > 0 ? onFigures : buttons);
            case < 54: return "back";
            case < 59: return "link " + Link(random);
            case < 70: return WaitAWhile(random);
            case < 84:
                if (walk.Figures.Find(static figure => !figure.IsOn) is { } off && random.Next(2) == 0) return $"on {walk.NameOf(off)}";
                if (!figure.IsOn) return $"on {name}";
                return figure.Metres > 2 ? $"near {name}" : $"{Any(random, ["vanish", "far", "off", "off"])} {name}";
            case < 86: return $"bluetooth {(walk.Toys.IsBluetoothOn ? "off" : "on")}";
            case < 88: return "leave";
            case < 91: return "return";
            case < 92: return random.Next(2) == 0 ? $"battery {name} {random.Next(1, 101)}" : $"charge {random.Next(5, 101)}";
            case < 93: return $"trouble {name} {Any(random, ToySteps.Troubles)}";
            case < 94: return "grown-up";
            default:
                string[] plays = figure.IsInLevel ? ["finish", "collect", "collect"] : ["race", "begin", "begin", "begin"];
                return $"{Any(random, plays)} {name}";
        }
    }

    /// <summary>Switches everything on, goes home, connects a figure, and plays.</summary>
    public override void DoTheObvious()
    {
        walk.Take("return");
        walk.Toys.IsBluetoothOn = true;
        walk.Wait(2); // a figure that is just saying goodbye cannot be switched on
        foreach (var figure in walk.Figures)
        {
            (figure.Trouble, figure.Metres, figure.Battery) = (new(), 1, 100);
            figure.SwitchOn();
            if (figure.IsInLevel) figure.Finish();
            figure.EnterGameMode(0);
        }
        if (!GoHome() || !Reach("all of home", static () => HasAllOfHome, PressHomewardUnlessHome)) return;
        if (!Reach("a connected figure", static () => IsHome && FigureWalk.Registry.IsFigureConnected, Connect)) return;
        walk.Wait(3);
        PlayLevel();
    }

    /// <summary>Two figures play, each in its own time; now and then one goes, comes back or makes way for a third.</summary>
    private string ChooseToPlay(Random random)
    {
        var figure = Any(random, walk.Figures);
        var (name, isConnected) = (walk.NameOf(figure), FigureWalk.Registry.IsDeviceConnected(figure.Id));
        if (!isConnected && !FigureWalk.IsFull && random.Next(2) == 0)
        {
            // The app itself connects the friend of a connected figure.
            var isExpected = walk.Toys.Companions.FriendOf(figure) is { } friend && FigureWalk.Registry.IsDeviceConnected(friend.Id);
            if (!isExpected || random.Next(3) == 0) return $"connect {name}";
            return figure.IsOn ? WaitAWhile(random) : $"on {name}";
        }
        switch (random.Next(100))
        {
            case < 30:
                var buttons = Pressable.All().ConvertAll(static button => button.Name);
                buttons.RemoveAll(static name => name.EndsWith("/build", StringComparison.Ordinal));
                var forPlaying = buttons.FindAll(static name => aboutPlaying.Any(part => name.Contains(part, StringComparison.Ordinal)));
                return TapAny(random, forPlaying.Count > 0 && random.Next(5) > 0 ? forPlaying : buttons);
            case < 33: return "back";
            case < 38: return WaitAWhile(random);
            case < 42: return $"mode {name} {Any(random, [.. ToySteps.GameModes.Keys])}";
            case < 50:
                if (figure.Metres > 2) return $"near {name}";
                return figure.IsOn ? $"{Any(random, ["vanish", "far", "off"])} {name}" : $"on {name}";
            case < 52: return $"friends {name} {walk.NameOf(Any(random, walk.Figures.FindAll(other => other != figure)))}";
            case < 53: return $"bluetooth {(walk.Toys.IsBluetoothOn ? "off" : "on")}";
            default:
                string[] plays = figure.IsInLevel ? ["finish", "coin", "collect", "collect", "caught"] : ["race", "begin", "begin"];
                return $"{Any(random, plays)} {name}";
        }
    }

    private static string Link(Random random) =>
        random.Next(3) == 0 ? $"371/8110{random.Next(1, 4)}/update" : $"1/{Any(random, sets)}/build";

    private void PressHomewardUnlessHome()
    {
        if (!IsHome) PressHomeward();
    }

    private void Connect()
    {
        if (FigureWalk.Registry.IsFigureConnected) PressHomewardUnlessHome();
        else if (IsHome) walk.Tap("TovanBar/ConnectionPrompt");
        else if (Screen is UiScreenType.DeviceRoster or UiScreenType.ConnectAgain or UiScreenType.DeviceFlashBegin
            or UiScreenType.DeviceFlashFinish or UiScreenType.DeviceFlashError or UiScreenType.Popup)
        {
            // Cards come soon.
            if (Screen != UiScreenType.DeviceRoster || Pressable.All().Exists(static button => button.IsMain)
                || Clock.Now - walk.Truth.ScreenSince > 40)
                Press(MainButton, "/Back");
        }
        else PressHomeward();
    }

    private void PlayLevel()
    {
        if (walk.Figures.Find(static figure => FigureWalk.Registry.IsDeviceConnected(figure.Id)) is not { } figure) return;
        var (before, brought) = (Coins, 0);
        FigureWalk.Registry.OnDisconnectedCoinInLevelPlayCollectionEvent += (_, coins) => brought += coins; // by a friend that comes back
        walk.Note($"-- {walk.NameOf(figure)} plays; {before} coins");
        figure.StartLevel();
        if (!IsReached(UiScreenType.LevelPlayScreen, 20)) return;
        for (var coin = 0; coin < 3; coin++)
        {
            figure.CollectCoin();
            walk.Wait(1);
        }
        figure.Finish();
        if (!IsReached(UiScreenType.LevelPlayRecap, 60)) return;
        walk.Wait(5);
        if (Coins != before + 3 + brought)
            walk.Truth.Find("Coins: a level does not count", $"{before} before, {Coins} after {3 + brought} more");
        GoHome();
    }

    private bool IsReached(UiScreenType wanted, double seconds)
    {
        if (walk.Until(() => Screen == wanted && !Journey.IsChangingScreen, seconds)) return true;
        walk.Truth.Find($"Not reached: {wanted}, but {Screen}", "");
        return false;
    }
}
