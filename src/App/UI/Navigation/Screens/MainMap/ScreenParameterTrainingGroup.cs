namespace App.UI.Navigation.Screens.MainMap;

/// <summary>Opens a set's training page.</summary>
public sealed class ScreenParameterTrainingGroup : ScreenParameter
{
    /// <summary>Where removing a collectible leads.</summary>
    public UiScreenType ReturnScreenType { get; set; }
    public required ContentId ContentId { get; set; }

    /// <summary>Set when the page has unboxed the set: it goes on showing that.</summary>
    public bool KeepUnboxButtonActive { get; set; }
}
