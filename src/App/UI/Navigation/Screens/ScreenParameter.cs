namespace App.UI.Navigation.Screens;

/// <summary>Base class of the parameters with which screens are opened. Every screen that takes parameters has its own type.</summary>
public abstract class ScreenParameter
{
    /// <summary>Whether a link opens the screen. The user may then still have been busy on the screens before it.</summary>
    public bool IsFromLink { get; init; }
}
