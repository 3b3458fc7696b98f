using App.Atlases;
using App.Play;
using App.Toys.Levels;
using Engine.Objects;

namespace App.Creations.ScoreBar;

/// <summary>A summary of a played level: the events that gave the most coins, and the total.</summary>
public sealed class CreationScorebarManager : Component
{
    private const int Highlights = 3;
    private static readonly CreationScorebarHighlightData missing = new("missing");

    private GamePlayEventDataCollection gamePlayEventDataCollection = null!;
    private GameModeEventDataCollection gameModeEventDataCollection = null!;

    [field: Designed] public CreationScorebarView View { get; set; } = null!;

    /// <summary>Returns false if there is nothing to show.</summary>
    /// <param name="playLoopContext">Contains the portal at which the level began.</param>
    public bool Setup(LevelPlayGameEventCollection? gameEventCollection, PlayLoopContext playLoopContext,
        GameModeEventDataCollection gameModeEventDataCollection, GamePlayEventDataCollection gamePlayEventDataCollection,
        AtlasManagementSystem? atlasManagementSystem = null)
    {
        (this.gameModeEventDataCollection, this.gamePlayEventDataCollection) = (gameModeEventDataCollection, gamePlayEventDataCollection);
        if (gameEventCollection is null) return false;
        var (position, color) = playLoopContext.PlayPortalType switch
        {
            PlayPortalType.YellowPortal => (PortalPosition.Straight, PortalColor.Yellow),
            PlayPortalType.Cannon => (PortalPosition.Angular, PortalColor.Black),
            _ => (PortalPosition.None, PortalColor.Green),
        };
        var coins = gameEventCollection.TotalCoins;
        var top = GetTopGameEvents(Highlights, gameEventCollection);
        View.UpdateScorebarView(new(top[0], top[1], top[2], position, color), coins, atlasManagementSystem);
        return coins != 0;
    }

    /// <summary>
    /// Returns the game mode, if there was one, followed by the events that gave the most coins. If two gave the same amount,
    /// the earlier one comes first.
    /// </summary>
    public CreationScorebarHighlightData[] GetTopGameEvents(int numberOfEvents, LevelPlayGameEventCollection gameEventCollection)
    {
        var best = gameEventCollection.GetAllLevelPlayGameEvents()
            .Where(static each => each.Coins >= 0 && each.GameEvent != GameEvent.AppGameModeCoins)
            .GroupBy(static each => each.GameEvent)
            .OrderByDescending(static kind => kind.Sum(static each => each.Coins))
            .Select(CreateHighlightData);
        if (gameEventCollection.GameModeActiveHex is not GameModeConstants.NoGameMode and var code)
            best = best.Prepend(CreateGameModeHighlightData(gameModeEventDataCollection.GetGameModeEventDataFromActiveHex(code)));
        var top = new CreationScorebarHighlightData[numberOfEvents];
        foreach (var (i, data) in best.Take(numberOfEvents).Index()) top[i] = data;
        return top;
    }

    private CreationScorebarHighlightData CreateHighlightData(IGrouping<GameEvent, LevelPlayGameEvent> group) =>
        gamePlayEventDataCollection.GetGameEventData(group.Key) is { Sprite.Length: > 0 } data ? new(data.Sprite) : missing;

    private static CreationScorebarHighlightData CreateGameModeHighlightData(GameModeEventData? gameMode) =>
        gameMode?.GameModeViewData is { } look ? new(look.SpriteAddressActive, look.BackgroundColor, look.SwirlArmsColor) : missing;
}
