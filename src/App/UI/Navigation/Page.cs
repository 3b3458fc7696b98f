using App.UI.Navigation.Screens;

namespace App.UI.Navigation;

/// <summary>
/// A page and what it is about. Whoever asks or opens something there after a while compares it with <see cref="InFront"/>: the user may
/// have gone on, or a figure may have begun a level.
/// </summary>
public readonly record struct Page(UiScreenType Screen, ScreenParameter? About)
{
    /// <summary>The page that the user sees, perhaps behind a popup.</summary>
    public static Page InFront(INavigationModel navigationModel) =>
        navigationModel.ScreenHistory.LastOrDefault(static entry => entry.UiScreenType != UiScreenType.Popup) is { } entry
            ? new(entry.UiScreenType, entry.Parameters)
            : default;
}
