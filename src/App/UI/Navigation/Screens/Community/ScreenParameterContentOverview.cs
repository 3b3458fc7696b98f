namespace App.UI.Navigation.Screens.Community;

/// <summary>Opens a page with creations.</summary>
public sealed class ScreenParameterContentOverview(bool refreshContent) : ScreenParameter
{
    /// <summary>Whether the page drops what it shows and asks again.</summary>
    public bool RefreshContent { get; } = refreshContent;
}
