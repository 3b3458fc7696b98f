using App.UI.Navigation.Screens;

namespace App.Creations.Overviews;

/// <summary>Opens a page with creations.</summary>
public sealed class ScreenParameterContentOverview(bool refreshContent) : ScreenParameter
{
    /// <summary>Whether the page drops its content and fetches it again.</summary>
    public bool RefreshContent { get; } = refreshContent;
}
