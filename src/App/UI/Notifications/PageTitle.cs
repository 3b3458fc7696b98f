using Engine.Objects;

namespace App.UI.Notifications;

/// <summary>Marks a page's title at the top of the screen, or the buttons in its place. Banners stand below it, so that none is covered.</summary>
public sealed class PageTitle : PageMark
{
    private const float Gap = 8;

    /// <summary>The height that banners leave free for the title of the page in front; 0 if it has none.</summary>
    internal static float HeightInFront =>
        Scenes.FindAll<PageTitle>().Where(static title => title.IsInFront).Select(static title => title.Rect.Height + Gap)
            .DefaultIfEmpty().Max();
}
