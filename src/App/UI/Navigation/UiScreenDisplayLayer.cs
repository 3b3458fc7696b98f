namespace App.UI.Navigation;

/// <summary>The layer that a screen is shown on.</summary>
public enum UiScreenDisplayLayer
{
    /// <summary>Full-screen base screens; opening one clears the history.</summary>
    Main = 0,
    /// <summary>Over a base screen that stays visible, but does not react to touches.</summary>
    Overlay = 1,
    /// <summary>Over everything else.</summary>
    Popup = 2,
    /// <summary>Holds inactive screens and bars.</summary>
    Hidden = 3,
    /// <summary>The navigation bars.</summary>
    Navigation = 4,
}
