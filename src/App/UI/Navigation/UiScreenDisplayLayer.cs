namespace App.UI.Navigation;

/// <summary>The layer that a screen is shown on.</summary>
public enum UiScreenDisplayLayer
{
    /// <summary>Full-screen base screens; arriving on one starts the history anew.</summary>
    Main = 0,
    /// <summary>Over a base screen that stays visible, but deaf.</summary>
    Overlay = 1,
    /// <summary>Over everything else.</summary>
    Popup = 2,
    /// <summary>Where inactive screens and bars wait.</summary>
    Hidden = 3,
    /// <summary>The navigation bars.</summary>
    Navigation = 4,
}
