namespace App.Play.GameModes;

/// <summary>A mode in which the figures can play.</summary>
/// <param name="GameModeActiveHex">Its code; 0 stands for no game mode.</param>
public sealed record GameModeEventData(int GameModeActiveHex);

/// <summary>All modes; one of them is none.</summary>
public sealed record GameModeEventDataCollection(IReadOnlyList<GameModeEventData> AllGameModes)
{
    public GameModeEventData? NoGameMode => AllGameModes.SingleOrDefault(mode => mode.GameModeActiveHex == 0);
}
