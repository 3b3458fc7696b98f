using Engine.Controls;
using Engine.Layout;
using Engine.Objects;

namespace App.Field;

/// <summary>Lets a picture that repeats itself move slower or faster than the biome whose ground it is, which gives the field its depth.</summary>
public sealed class ParallaxController : Component
{
    [field: Designed] public Picture Image { get; set; } = null!;

    /// <summary>What the picture fills.</summary>
    [field: Designed] public UiRect Area { get; set; } = null!;

    /// <summary>The part of the field's speed at which it moves.</summary>
    [field: Designed] public float RelativeMoveSpeed { get; set; } = 0.5f;

    /// <summary>Whose left edge it follows. Pictures of two areas that follow the same one go on from each other.</summary>
    [field: Designed] public UiRect Target { get; set; } = null!;

    /// <summary>The view through which the field is seen.</summary>
    public UiRect? View { get; set; }

    protected override void Late() => UpdateOffset();

    /// <summary>Happens in each frame by itself; what has just been made calls it, so that it is never seen without.</summary>
    public void UpdateOffset()
    {
        if (View is null || Image.Sprite is not { } sprite) return;
        var (height, width) = (Image.Rect.Height, Area.Width);
        Image.PixelsPerUnitFactor = sprite.Size.Y / height;
        var tileWidth = height * sprite.Size.X / sprite.Size.Y;
        var left = LeftOf(Area, View);
        if (left > View.Width || left + width < 0) return;
        // One tile more than the area needs, so that it may begin anywhere in the first.
        Image.Rect.SetWidth(width + tileWidth);
        var shift = (left - LeftOf(Target, View) * RelativeMoveSpeed) % tileWidth;
        Image.Rect.Position2 = Image.Rect.Position2 with { X = -(shift < 0 ? shift + tileWidth : shift) };
    }

    private static float LeftOf(UiRect area, UiRect view) => view.PointToLocal(area.PointToWorld(new(area.Min, 0))).X - view.Min.X;
}
