using Engine.Controls;
using Engine.Objects;
using Engine.Time;

namespace App.Field.Biomes;

/// <summary>Moves a repeating picture slower or faster than its biome, which gives the field depth.</summary>
public sealed class ParallaxController : Component
{
    [field: Designed] public Picture Image { get; set; } = null!;

    /// <summary>The area that the picture fills.</summary>
    [field: Designed] public UiRect Area { get; set; } = null!;

    /// <summary>The picture's speed as a part of the field's speed.</summary>
    [field: Designed] public float RelativeMoveSpeed { get; set; } = 0.5f;

    /// <summary>The element whose left edge the picture follows. Pictures of two areas with the same target continue each other.</summary>
    [field: Designed] public UiRect Target { get; set; } = null!;

    /// <summary>The viewport of the field.</summary>
    public UiRect? View { get; set; }

    // After the frame's layout, which moves a biome that opens.
    protected override void Created() => Own(Loop.Every(Phase.BeforeDraw, () =>
    {
        if (IsActiveAndOn) UpdateOffset();
    }));

    /// <summary>
    /// Moves the picture to its place. This happens in every frame; for a new picture it is also called directly, so that its copies have
    /// the right place too.
    /// </summary>
    public void UpdateOffset()
    {
        if (View is null || Image.Sprite is not { } sprite) return;
        var (height, width) = (Image.Rect.Height, Area.Width);
        Image.PixelsPerUnitFactor = sprite.Size.Y / height;
        var tileWidth = height * sprite.Size.X / sprite.Size.Y;
        var left = LeftOf(Area, View);
        if (left > View.Width || left + width < 0) return;
        // The picture is one tile wider than the area, so that it can begin anywhere within the first tile.
        Image.Rect.SetWidth(width + tileWidth);
        var shift = (left - LeftOf(Target, View) * RelativeMoveSpeed) % tileWidth;
        Image.Rect.Position2 = Image.Rect.Position2 with { X = -(shift < 0 ? shift + tileWidth : shift) };
    }

    private static float LeftOf(UiRect area, UiRect view) => view.PointToLocal(area.PointToWorld(new(area.Min, 0))).X - view.Min.X;
}
