using System.Globalization;
using App.Figures;
using App.Play.Events;

namespace App.Play;

/// <summary>A whole level: what each figure met and earned.</summary>
public sealed class LevelPlayGameEventCollection(int gameModeActiveHex, List<FigureLevelPlayEventCollection> figureLevelPlayEvents)
{
    /// <summary>The game mode's code, 0 for none.</summary>
    public int GameModeActiveHex { get; } = gameModeActiveHex;
    public List<FigureLevelPlayEventCollection> FigureLevelPlayEvents { get; } = figureLevelPlayEvents;

    /// <summary>From left to right, as everywhere on the screen: the one that came first is first, while here the newest is.</summary>
    public IEnumerable<FigureLevelPlayEventCollection> InOrderOfSeats => FigureLevelPlayEvents.AsEnumerable().Reverse();

    /// <summary>The level is over for those who watch; what still arrives counts all the same.</summary>
    public bool IgnoreEvents { get; set; }

    public bool IsEmpty => FigureLevelPlayEvents.TrueForAll(static figure => figure.LevelPlayGameEvents.Count == 0);
    public int TotalCoins => FigureLevelPlayEvents.Sum(static figure => figure.CoinScore);
    public bool IsMultiplayer => FigureLevelPlayEvents.Count > 1;
    public float LevelPlayTime => FigureLevelPlayEvents.Select(static figure => figure.LevelPlayTime).DefaultIfEmpty().Max();

    /// <summary>None while nobody has finished, unless it plays alone.</summary>
    public IFigureModel? FirstFinishedTovan => FigureLevelPlayEvents is [var only] ? only.FigureModel
        : FigureLevelPlayEvents.Where(static figure => figure.LevelPlayTime > 0).MinBy(static figure => figure.LevelPlayTime)?.FigureModel;

    /// <summary>None for a figure that came after the level had begun.</summary>
    public FigureLevelPlayEventCollection? GetFigureEventCollection(string deviceId) => FigureLevelPlayEvents.Find(figure => figure.DeviceId == deviceId);

    public void AddPlayEvent(string deviceId, GameEvent gameEvent, int total, Action<int>? onNewCoins) =>
        GetFigureEventCollection(deviceId)?.TryAddGameEvent(gameEvent, total, onNewCoins);

    public IEnumerable<LevelPlayGameEvent> GetAllLevelPlayGameEvents() => FigureLevelPlayEvents.SelectMany(static figure => figure.LevelPlayGameEvents);
    public void ReconcileCoinScores() => FigureLevelPlayEvents.ForEach(static figure => figure.ReconcileCoinScore());

    public override string ToString() => string.Create(CultureInfo.InvariantCulture, $"Total coins: {TotalCoins}, Active Game mode: {GameModeActiveHex}, Event Collections:\n")
        + string.Join('\n', FigureLevelPlayEvents);
}
