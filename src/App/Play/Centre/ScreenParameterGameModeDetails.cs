using App.Toys.Levels;
using App.UI.Navigation.Screens;

namespace App.Play.Centre;

/// <summary>Opens the page of one game mode.</summary>
public sealed class ScreenParameterGameModeDetails(GameModeEventData gameModeEventData) : ScreenParameter
{
    public GameModeEventData GameModeEventData { get; } = gameModeEventData;
}
