using App.UI.Navigation.Screens;

namespace App.Play.Levels;

/// <summary>Passes the context of a level to the screen that shows it.</summary>
public sealed class ScreenParameterLevelPlay : ScreenParameter
{
    public PlayLoopContext PlayLoopContext { get; set; }
}
