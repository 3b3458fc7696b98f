using App.Play;
using App.UI.Navigation.Screens;

namespace App.Creations.Saving;

/// <summary>Opens the camera for a creation, or for a new one if the context has none.</summary>
public sealed class ScreenParameterTakePhoto : ScreenParameter
{
    public PlayLoopContext PlayLoopContext { get; set; }

    /// <summary>The screen to return to if no photo is taken for a new creation.</summary>
    public UiScreenType ReturnScreen { get; set; }
}
