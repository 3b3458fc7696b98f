using System.Numerics;
using App.Field.Home;
using App.Sets;
using Engine.Content;
using Engine.Controls;
using Engine.Layout;
using Engine.Motion;
using Engine.Objects;
using Engine.Pictures;

namespace App.Field.Biomes;

/// <summary>A biome on the home field with its sets.</summary>
public sealed class SkuGroupController : Component
{
    /// <summary>The distance by which the row can be pulled beyond its ends.</summary>
    private static float Beyond => 640 * SkuScaler.Unit;

    private float openness = 1;

    [field: Designed] public Row ContentLayoutGroup { get; set; } = null!;

    /// <summary>The biome's share of the space that the sets leave free.</summary>
    [field: Designed] public SizeHints Room { get; set; } = null!;
    [field: Designed] public ParallaxController Background { get; set; } = null!;
    [field: Designed] public ParallaxController Foreground { get; set; } = null!;
    [field: Designed] internal BiomeEdge[] Edges { get; set; } = [];

    public BiomeType BiomeType { get; private set; }

    /// <summary>The width of the biome without its sets, from 0 to 1.</summary>
    public float Openness
    {
        get => openness;
        set
        {
            openness = value;
            Room.FlexibleWidth = value;
            ContentLayoutGroup.Padding = Padding.Sides((int)(32 * SkuScaler.Unit * value));
        }
    }

    public void SetBiomeType(BiomeType biomeType, UiRect view)
    {
        BiomeType = biomeType;
        Object.Name = biomeType.ToString();
        (Background.View, Foreground.View) = (view, view);
        Background.Image.Sprite = Packaged.Load<Sprite>("Background-" + biomeType);
        Foreground.Image.Sprite = Packaged.Load<Sprite>("Foreground-" + biomeType);
    }

    public void RefreshEdges(bool isFirst, bool isLast)
    {
        foreach (var edge in Edges)
        {
            edge.IsStraight = isFirst;
            // The biome also extends below the curved edge of the next one.
            edge.Rect.Fill(isFirst ? -Beyond : -BiomeEdge.Depth / 2, 0, isLast ? -Beyond : -BiomeEdge.Depth);
            edge.Rect.Pivot = new(0.5f, 0);
        }
    }

    /// <summary>Covers the biome with the pictures of another one, which continue those of <paramref name="neighbour"/>.</summary>
    public BiomeBackgroundCrackingController Cover(BiomeType biomeType, SkuGroupController? neighbour)
    {
        ShowBiome(false);
        return BiomeBackgroundCrackingController.Cover(Background, biomeType, (neighbour ?? this).Rect);
    }

    /// <summary>Shows the biome while its cover breaks off.</summary>
    public Tween Uncover(BiomeBackgroundCrackingController cover)
    {
        ShowBiome(true);
        return cover.Play();
    }

    /// <summary>Shakes the biome. It only grows, so that no gap becomes visible at its ends.</summary>
    public Tween PlayShakeAnimation() => Tween.Over(0.5, part =>
        Background.Area.LocalScale = new(1, 1 + 0.014f * (1 - part) * MathF.Abs(MathF.Sin(part * 4 * MathF.PI)), 1))
        .With(Ease.Linear).On(this);

    private void ShowBiome(bool shown)
    {
        foreach (var element in new Element[] { Background.Image, Foreground.Image, Edges[^1] }) element.Object.Active = shown;
    }
}

[Template]
internal static class SkuGroupTemplate
{
    internal static SkuGroupController Make()
    {
        var root = SceneObject.NewUi("SkuGroup");
        var row = root.Add<Row>(row => (row.Align, row.StretchesHeight) = (Align.Middle, true));
        var room = root.Add<SizeHints>();
        var layers = new SceneObject("Layers", root);
        layers.Add<SizeHints>(hints => hints.IgnoreLayout = true);
        var shape = layers.Add<BiomeEdge>(edge => edge.CatchesTouches = false);
        layers.Add<Mask>(mask => mask.ShowsPicture = false);
        var (background, foreground) = PutLayers(layers, root.Rect);
        var line = root.Put<BiomeEdge>("Line", edge => edge.CatchesTouches = false);
        line.Object.Add<SizeHints>(hints => hints.IgnoreLayout = true);
        return root.Add<SkuGroupController>(group =>
        {
            group.ContentLayoutGroup = row;
            group.Room = room;
            group.Background = background;
            group.Foreground = foreground;
            group.Edges = [shape, line];
            group.Openness = 1;
        });
    }

    internal static (ParallaxController Background, ParallaxController Foreground) PutLayers(SceneObject area, UiRect target) =>
        (PutLayer(area, target, "Background", 0.5f, 1), PutLayer(area, target, "Foreground", 1.2f, 140 / 800f));

    /// <param name="height">The height as a part of the area's height.</param>
    private static ParallaxController PutLayer(SceneObject area, UiRect target, string name, float speed, float height)
    {
        var picture = area.Put<Picture>(name, picture => (picture.Style, picture.CatchesTouches) = (PictureStyle.Tiled, false));
        (picture.Rect.AnchorLow, picture.Rect.AnchorHigh, picture.Rect.Pivot) = (Vector2.Zero, new(0, height), Vector2.Zero);
        (picture.Rect.ExtraSize, picture.Rect.Position2) = (Vector2.Zero, Vector2.Zero);
        return area.Put<ParallaxController>(name + "Motion", parallax =>
        {
            parallax.Image = picture;
            parallax.Area = area.Rect;
            parallax.Target = target;
            parallax.RelativeMoveSpeed = speed;
        });
    }
}
