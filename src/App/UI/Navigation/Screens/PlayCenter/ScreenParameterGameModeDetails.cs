using App.Play.GameModes;

namespace App.UI.Navigation.Screens.PlayCenter;

/// <summary>Opens the page of one game mode.</summary>
public sealed class ScreenParameterGameModeDetails(GameModeEventData gameModeEventData) : ScreenParameter
{
    public GameModeEventData GameModeEventData { get; } = gameModeEventData;
}
