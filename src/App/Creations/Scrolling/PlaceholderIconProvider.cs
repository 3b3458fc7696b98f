using Engine.Content;
using Engine.Objects;
using Engine.Pictures;

namespace App.Creations.Scrolling;

public enum PlaceholderIconType { None = 0, Favorites = 1, NoInternet = 2 }

public sealed record PlaceholderIcon(PlaceholderIconType IconType, Sprite IconSprite);

/// <summary>Provides the icons for the empty tiles of a list.</summary>
[Template]
public sealed class PlaceholderIconProvider(IReadOnlyList<PlaceholderIcon> placeholderIcons)
{
    public Sprite GetIcon(PlaceholderIconType iconType) => placeholderIcons.First(icon => icon.IconType == iconType).IconSprite;

    private static PlaceholderIconProvider Make() => new(
    [
        new(PlaceholderIconType.Favorites, Packaged.Load<Sprite>("atlases/ui/placeholder-favorites")!),
        new(PlaceholderIconType.NoInternet, Packaged.Load<Sprite>("atlases/ui/placeholder-no-internet")!),
    ]);
}
