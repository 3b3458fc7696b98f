namespace App.Play.GameModes;

public enum ReasonForGameModeChange { ReportedByFigure = 0, FigureDisconnected = 1, RequestedByApp = 2 }

/// <summary>The mode that the figures are in.</summary>
public interface IGameModeProvider
{
    GameModeEventData CurrentGameMode { get; }
    event Action<GameModeEventData, ReasonForGameModeChange>? GameModeChanged;
}
