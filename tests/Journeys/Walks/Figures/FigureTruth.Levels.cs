using App;
using App.Data;
using App.Play;
using App.Play.Levels;
using App.Toys.Levels;
using Engine.Injection;
using Engine.Objects;
using Engine.Time;
using FigureSimulator.Figures;

namespace Journeys.Walks.Figures;

/// <summary>Compares coins, leader, recap and races with what the figures have done.</summary>
internal sealed partial class FigureTruth
{
    /// <summary>The seconds after which the app must know what a figure has done.</summary>
    private const double Soon = 3;

    private readonly Dictionary<Figure, Player> players = [];

    /// <summary>The app's level, since when it is that one, and what the app had when the coins were last reset.</summary>
    private LevelPlayGameEventCollection? level;
    private double levelSince;
    private (int There, int Ever, int Heard) before;
    private int lastTotal;
    private OwnRace? race;

    /// <summary>The best result of the races before; null if the app may know a better one.</summary>
    private int? best = 0;

    private void ForgetLevels()
    {
        players.Clear();
        (level, race, best, lastTotal) = (null, null, null, int.MaxValue);
    }

    private void CheckLevels()
    {
        if (Services.Current?.Find<IGameController>() is not { } game) return;
        foreach (var figure in walk.AllFigures)
        {
            if (!players.TryGetValue(figure, out var player)) players[figure] = player = new(LevelOf(figure));
            player.Follow(FigureWalk.Registry.IsDeviceConnected(figure.Id));
        }
        if (game.LevelPlayGameEventCollection != level)
        {
            var wasRunning = level is { IgnoreEvents: false };
            (level, levelSince) = (game.LevelPlayGameEventCollection, Clock.Now);
            foreach (var player in players.Values)
                player.BeginLevel(wasRunning, levelSince, level?.GetFigureEventCollection(player.Own.Figure.Id) is { HasBegun: true });
        }
        if (game.IsInLevelPlay && level is { IgnoreEvents: false })
            foreach (var player in players.Values) player.Join();
        CheckCoins(game);
        CheckRace();
        if (level is null || Journey.IsChangingScreen) return;
        if (Screen == UiScreenType.LevelPlayScreen && game.IsInLevelPlay) CheckLevel();
        if (Screen == UiScreenType.LevelPlayRecap) CheckRecap(level);
    }

    private void CheckCoins(IGameController game)
    {
        var total = Walk.Get<IDataManager>().GetTotalCoinCount();
        var there = total + game.DisconnectedPlayCoins + (game.IsInLevelPlay ? level!.TotalCoins : 0);
        var (ever, heard) = (players.Values.Sum(static player => player.Own.CoinsEver), players.Values.Sum(static player => player.Heard));
        if (total < lastTotal) before = (there, ever, heard); // somebody has reset them
        lastTotal = total;
        var counted = there - before.There;
        Claim(counted > ever - before.Ever, "Coins: more than the figures have collected", Soon, $"{counted} {ever - before.Ever}");
        Claim(counted < heard - before.Heard, "Coins: fewer than the figures have collected", Soon, $"{counted} {heard - before.Heard}");
    }

    private void CheckLevel()
    {
        var isEnd = IsShown("EndText");
        var finished = players.Values.Where(player => player.HasBegun && player.Own.Ended >= levelSince).ToArray();
        Claim(isEnd && finished.Length == 0, "Level: is finished although nobody has finished it", 1);
        Claim(!isEnd && finished.Any(static player => player is { IsHeard: true, Own.IsRunning: false }),
            "Level: a figure has finished, and nothing is shown", Soon);
        foreach (var circle in Scenes.FindAll<LevelPlayFigureCircle>())
        {
            if (players.Values.FirstOrDefault(each => each.Own.Figure.Id == circle.FigureModel?.DeviceID) is not { } player) continue;
            var (name, hasCrown) = (walk.NameOf(player.Own.Figure), player.Own.Figure.HasCrown);
            Claim(circle.FirstObject.Active && player.Led < levelSince, "Level: the first has never led", 1, name);
            Claim(circle.CrownObject.Active && !hasCrown, "Level: a crown that the figure does not have", Soon, name);
            Claim(!circle.CrownObject.Active && hasCrown && player is { HasBegun: true, IsHeard: true } && FigureWalk.IsFull && !isEnd,
                "Level: a crown is missing", Soon, name);
        }
    }

    private void CheckRecap(LevelPlayGameEventCollection shown)
    {
        foreach (var (figure, player) in players)
        {
            if (shown.GetFigureEventCollection(figure.Id) is not { } column) continue;
            var details = $"{walk.NameOf(figure)} {column.CoinScore} {player.InLevel}";
            Claim(column.CoinScore > player.InLevel, "Recap: more coins than the figure has collected", 1, details);
            Claim(column.CoinScore < player.InLevel - player.BeforeLevel
                && player is { HasBegun: true, IsHeard: true, Own.IsRunning: false }
                && player.Own.Began > levelSince - 1 && player.Own.Ended < ScreenSince - 1,
                "Recap: fewer coins than the figure has collected", 1, details);
        }
    }

    private void CheckRace()
    {
        var starters = players.Values.Select(static player => player.Own)
            .Where(static own => own is { IsRunning: true, IsRace: true } && own.Began == Clock.Now).ToList();
        if (starters.Count > 0)
        {
            // One that still runs may yet become the best.
            if (race is { HasResult: true, IsHeard: true } && best is { } known) best = Math.Max(known, race.Coins);
            else if (race is not null) best = null;
            race = new(starters);
        }
        race?.Follow(runner => runner.Figure.IsHeard && players[runner.Figure].IsHeard); // the app notices later that one is too far
        if (race is not { HasResult: true, IsHeard: true }) return;
        var stats = Walk.Get<IDataManager>().GetRacingStats();
        var details = $"{stats.LastRaceCoins} {race.Coins}, best {stats.BestRaceCoins} {best}";
        Claim(stats.LastRaceCoins != race.Coins, "Race: the last result is not what the figures have collected", Soon, details);
        Claim(best is { } least && stats.BestRaceCoins != Math.Max(least, race.Coins), "Race: the best result is another race's", Soon,
            details);
        Claim(IsShown("BestRace") && best >= race.Coins, "Race: calls itself the best", 1, details);
    }

    private static bool IsShown(string text) =>
        Scenes.FindAll<LevelPlayText>().Exists(shown => shown.Name == text && shown.Group.Opacity > 0.9f);

    /// <summary>A figure, and how much of its play the app can know.</summary>
    private sealed class Player(OwnLevel own)
    {
        /// <summary>A coin is sure to have arrived if the figure is still connected after this time.</summary>
        private const double Underway = 1;

        private readonly Queue<(double At, int Coins)> underway = [];
        private double connectedSince, joined = double.NaN, lastShown = double.NaN, interrupted = double.NaN;
        private int everSeen = own.CoinsEver, everBeforeLevel;

        public OwnLevel Own => own;
        public bool IsConnected { get; private set; }

        /// <summary>Whether the app has heard all of the figure's last level.</summary>
        public bool IsHeard => IsConnected && connectedSince < own.Began;

        /// <summary>The coins of all levels of which the app must have heard.</summary>
        public int Heard { get; private set; }

        /// <summary>When the figure last had the crown.</summary>
        public double Led { get; private set; } = -1;

        /// <summary>Whether the figure's last level belongs to the app's.</summary>
        public bool HasBegun => own.Began == joined;

        /// <summary>The game mode in which the figure has begun the app's level, also if it plays another one by now.</summary>
        public int GameMode { get; private set; }

        /// <summary>The coins since the app's level began.</summary>
        public int InLevel => own.CoinsEver - everBeforeLevel;

        /// <summary>Those of them that the figure had before it took part in the app's level. The recap may leave them out.</summary>
        public int BeforeLevel { get; private set; }

        public void Follow(bool isConnected)
        {
            if (!isConnected) underway.Clear();
            else if (!IsConnected) connectedSince = Clock.Now;
            else if (own.CoinsEver > everSeen) underway.Enqueue((Clock.Now, own.CoinsEver - everSeen));
            (IsConnected, everSeen) = (isConnected, own.CoinsEver);
            while (underway.TryPeek(out var first) && first.At < Clock.Now - Underway) Heard += underway.Dequeue().Coins;
            if (own.Figure.HasCrown) Led = Clock.Now;
        }

        /// <summary>Called as long as nobody has finished the app's level.</summary>
        public void Join()
        {
            if (own.Began == Clock.Now)
            {
                if (double.IsNaN(joined)) BeforeLevel = InLevel; // until now it has played a level of its own
                joined = own.Began;
            }
            if (!HasBegun) return;
            lastShown = joined;
            if (own.FirstGameMode != 0) GameMode = own.FirstGameMode;
        }

        /// <param name="wasRunning">Whether nobody had finished the app's level before.</param>
        /// <param name="isPlayer">
        /// What the app says. It decides if friends begin different things at the same time, or one is switched off as it begins, and whether
        /// a level that a friend's has interrupted is shown again.
        /// </param>
        public void BeginLevel(bool wasRunning, double now, bool isPlayer)
        {
            if (wasRunning && HasBegun) interrupted = joined;
            // The app shows a running level later if it could not at its beginning, and again after a lost connection.
            var joins = own.Began > now - 1 || own.Began == interrupted ? isPlayer
                : own.IsRunning && (own.Began != lastShown || connectedSince > own.Began);
            (joined, GameMode) = joins ? (own.Began, own.FirstGameMode) : (double.NaN, 0);
            BeforeLevel = joins || own.IsRunning ? own.Coins : 0;
            everBeforeLevel = own.CoinsEver - BeforeLevel;
        }
    }
}
