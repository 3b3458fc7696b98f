using Engine.Controls;
using Engine.Layout;
using Engine.Objects;

namespace App.Field;

/// <summary>Lets a picture that repeats itself move slower or faster than the biome whose ground it is, which gives the field its depth.</summary>
public sealed class ParallaxController : Component
{
    private float tileWidth;

    [field: Designed] public Picture Image { get; set; } = null!;

    /// <summary>What the picture fills.</summary>
    [field: Designed] public UiRect Area { get; set; } = null!;

    /// <summary>The part of the field's speed at which it moves.</summary>
    [field: Designed] public float RelativeMoveSpeed { get; set; } = 0.5f;

    /// <summary>The view through which the field is seen.</summary>
    public UiRect? View { get; set; }

    protected override void Late()
    {
        if (View is null || Image.Sprite is not { } sprite) return;
        var (height, width) = (Image.Rect.Height, Area.Width);
        Image.PixelsPerUnitFactor = sprite.Size.Y / height;
        tileWidth = height * sprite.Size.X / sprite.Size.Y;
        var left = View.PointToLocal(Area.PointToWorld(new(Area.Min, 0))).X - View.Min.X;
        if (left > View.Width || left + width < 0) return;
        // One tile more than the area needs, so that it may begin anywhere in the first.
        Image.Rect.SetWidth(width + tileWidth);
        var shift = left * (1 - RelativeMoveSpeed) % tileWidth;
        Image.Rect.Position2 = Image.Rect.Position2 with { X = -(shift < 0 ? shift + tileWidth : shift) };
    }
}
