using App.Utility;
using Engine.Controls;
using Engine.Devices;
using Engine.Layout;
using Engine.Motion;
using Engine.Objects;

namespace App.UI.Popups.Content;

/// <summary>An animation in which the set drops into its place in the collection. It plays before the user confirms.</summary>
public sealed class PopupSkuToCollectionView : Component
{
    private const float GapBelow = 12;

    /// <summary>On phones there must be room for the text below.</summary>
    private static float Height => Device.IsTablet ? 168 : 84;
    private static float Width => Height * 1.3f;

    [Designed] private Picture image = null!;

    public static PopupSkuToCollectionView Put(SceneObject parent) => Lifecycle.Build(() =>
    {
        var made = parent.Put<SizeHints>("SkuToCollection", hints => (hints.MinWidth, hints.Height) = (Width, Height + GapBelow)).Object;
        var tile = made.Put<Shape>("Tile", shape => (shape.Corners, shape.Tint) = (16, ColorLibrary.AlmostWhite));
        tile.Rect.Pin(new(0.5f, 1), default, new(Width, Height));
        var image = tile.Object.Put<Picture>("Image", image => image.KeepsAspect = true);
        image.Rect.Fill(12, 12, 12, 12);
        return made.Add<PopupSkuToCollectionView>(view => view.image = image);
    });

    public void Setup(PopupSkuToCollectionData data)
    {
        image.Sprite = data.Sprite;
        var place = image.Rect;
        var end = place.Position2;
        place.Position2 = end with { Y = end.Y + Height }; // out of sight, as the popup cuts off what is above its content
        Tween.To(() => place.Position2, value => place.Position2 = value, end, 0.45).With(Ease.OutBounce).After(0.2).On(this);
    }
}
