using System.Globalization;

namespace App.Toys.Levels;

/// <summary>How a level has ended: by the finish or the time-out of one of its figures.</summary>
public sealed record LevelEnd(FigureLevelPlayEventCollection Figure, bool IsTimedOut);

/// <summary>All events of a level, by figure.</summary>
/// <param name="gameModeActiveHex">The game mode of a saved level. A running one has that of the figures which play in it.</param>
public sealed class LevelPlayGameEventCollection(int gameModeActiveHex, List<FigureLevelPlayEventCollection> figureLevelPlayEvents)
{
    /// <summary>The game mode's code; 0 for none, also as long as only the friend of a figure in a game mode plays.</summary>
    public int GameModeActiveHex => FigureLevelPlayEvents.Find(static figure => figure.GameMode != 0)?.GameMode ?? gameModeActiveHex;

    /// <summary>As they are shown from left to right: the figure that connected last comes first.</summary>
    public List<FigureLevelPlayEventCollection> FigureLevelPlayEvents { get; } = figureLevelPlayEvents;

    /// <summary>Whether the level is over for the screens; later events are still counted.</summary>
    public bool IgnoreEvents { get; set; }

    /// <summary>Null as long as its figures play.</summary>
    public LevelEnd? End { get; set; }

    /// <summary>The figure that was the last one to get the crown; null if nobody has led in this level.</summary>
    public string? LastCrowned { get; set; }

    public bool IsEmpty => FigureLevelPlayEvents.TrueForAll(static figure => figure.LevelPlayGameEvents.Count == 0);
    public int TotalCoins => FigureLevelPlayEvents.Sum(static figure => figure.CoinScore);
    public bool IsMultiplayer => FigureLevelPlayEvents.Count > 1;
    public float LevelPlayTime => FigureLevelPlayEvents.Select(static figure => figure.LevelPlayTime).DefaultIfEmpty().Max();

    /// <summary>The only figure, or the first one that has finished the level; null if none has finished.</summary>
    public IFigureModel? FirstFinishedTovan => FigureLevelPlayEvents is [var only] ? only.FigureModel
        : FigureLevelPlayEvents.Where(static figure => figure.LevelPlayTime > 0).MinBy(static figure => figure.LevelPlayTime)?.FigureModel;

    /// <summary>The figure with the most coins; null after a draw.</summary>
    public FigureLevelPlayEventCollection? Leader => FigureLevelPlayEvents.OrderByDescending(static figure => figure.CoinScore).ToArray()
        is [var first, .. var others] && !others.Any(other => other.CoinScore == first.CoinScore) ? first : null;

    /// <summary>Returns null for a figure that connected after the level had started.</summary>
    public FigureLevelPlayEventCollection? GetFigureEventCollection(string deviceId) =>
        FigureLevelPlayEvents.Find(figure => figure.DeviceId == deviceId);

    public void AddPlayEvent(string deviceId, GameEvent gameEvent, int total, Action<int>? onNewCoins) =>
        GetFigureEventCollection(deviceId)?.TryAddGameEvent(gameEvent, total, onNewCoins);

    public IEnumerable<LevelPlayGameEvent> GetAllLevelPlayGameEvents() =>
        FigureLevelPlayEvents.SelectMany(static figure => figure.LevelPlayGameEvents);
    public void ReconcileCoinScores() => FigureLevelPlayEvents.ForEach(static figure => figure.ReconcileCoinScore());

    public override string ToString() =>
        string.Create(CultureInfo.InvariantCulture,
            $"Total coins: {TotalCoins}, Active Game mode: {GameModeActiveHex}, Event Collections:\n")
            + string.Join('\n', FigureLevelPlayEvents);
}
