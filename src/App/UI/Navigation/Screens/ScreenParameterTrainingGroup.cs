using App.Data;

namespace App.UI.Navigation.Screens;

/// <summary>Opens a set's training page.</summary>
public sealed class ScreenParameterTrainingGroup : ScreenParameter
{
    /// <summary>The screen to open after a collectible was removed.</summary>
    public UiScreenType ReturnScreenType { get; set; }
    public required ContentId ContentId { get; set; }

    /// <summary>The set from whose page the racing lessons were opened, and whose page opens after them.</summary>
    public ScreenParameterTrainingGroup? ReturnPage { get; set; }

    /// <summary>Set when the page has unboxed the set, so that it keeps showing the button.</summary>
    public bool KeepUnboxButtonActive { get; set; }
}
