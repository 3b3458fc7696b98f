using App.UI.Navigation.Screens;

namespace App.Play.Recap;

/// <summary>Opens the page on which a level is saved as a creation.</summary>
public sealed class ScreenParameterSaveCreation : ScreenParameter
{
    public PlayLoopContext PlayLoopContext { get; set; }
    public bool IsEditable { get; set; }
}
