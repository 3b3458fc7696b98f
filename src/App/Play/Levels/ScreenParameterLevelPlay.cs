using App.UI.Navigation.Screens;

namespace App.Play.Levels;

/// <summary>Passes the context of a level to the screen that shows it.</summary>
public sealed class ScreenParameterLevelPlay : ScreenParameter
{
    /// <summary>As it was when the screen was asked for; <see cref="IGameController.Context"/> is up to date.</summary>
    public PlayLoopContext PlayLoopContext { get; set; }
}
