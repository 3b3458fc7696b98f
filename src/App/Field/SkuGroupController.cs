/*
 * Shows one biome of the field: a row for its tiles in front of two tiled pictures that move at
 * different speeds. SkuGroupTemplate builds the objects and hands them to SkuGroupController.
 * SetBiomeType must then be called to give the group its pictures and the view, and
 * RefreshPaddings whenever the group's place among its neighbours changes.
 */
using System.Numerics;
using App.Sets;
using App.UI;
using Engine.Content;
using Engine.Controls;
using Engine.Layout;
using Engine.Maths;
using Engine.Motion;
using Engine.Objects;
using Engine.Pictures;

namespace App.Field;

/// <summary>A biome on the home field, with the sets that stand in it.</summary>
public sealed class SkuGroupController : Component
{
    [field: Designed] public Row ContentLayoutGroup { get; set; } = null!;
    [field: Designed] public ParallaxController Background { get; set; } = null!;
    [field: Designed] public ParallaxController Foreground { get; set; } = null!;
    /// <summary>
    /// The template puts two here, the shape that cuts the pictures and the line drawn along it;
    /// they must be straightened together or the line would leave the cut.
    /// </summary>
    [field: Designed] internal BiomeEdge[] Edges { get; set; } = [];

    public BiomeType BiomeType { get; private set; }

    public void SetBiomeType(BiomeType biomeType, UiRect view)
    {
        BiomeType = biomeType;
        Object.Name = biomeType.ToString();
        (Background.View, Foreground.View) = (view, view);
        // The key is built from the enum's name, such as Background-Grass, so each biome used
        // needs a packaged picture under both prefixes.
        Background.Image.Sprite = Packaged.Load<Sprite>("Background-" + biomeType);
        Foreground.Image.Sprite = Packaged.Load<Sprite>("Foreground-" + biomeType);
    }

    public void RefreshPaddings(bool isFirst, bool isLast)
    {
        // Outer sides get more room than sides next to another biome. With a Unit of 1.5, the
        // first of two groups gets 54 at the left and 42 at the right; the cast drops fractions.
        const int between = 28, side = 36;
        foreach (var edge in Edges) edge.IsStraight = isFirst;
        ContentLayoutGroup.Padding = new((int)((isFirst ? side : between) * SkuScaler.Unit), 0, (int)((isLast ? side : between) * SkuScaler.Unit), 0);
    }

    /// <summary>Hides the biome behind another one.</summary>
    public BiomeBackgroundCrackingController Cover(BiomeType biomeType, float height) => BiomeBackgroundCrackingController.Cover(Background.Area.Object, biomeType, height);

    /// <summary>
    /// Area is the rect of the Layers object, the parent of both pictures, so background and
    /// foreground shake together and the tiles do not. Only the height is punched.
    /// </summary>
    public Tween PlayShakeAnimation() => Tween.Punch(() => Background.Area.LocalScale, value => Background.Area.LocalScale = value, new(0, 0.012f, 0), 0.5, 8).On(this);
}

[Template]
internal static class SkuGroupTemplate
{
    internal static SkuGroupController Make()
    {
        var root = SceneObject.NewUi("SkuGroup");
        var row = root.Add<Row>(row => (row.Align, row.StretchesHeight) = (Align.Middle, true));
        var layers = new SceneObject("Layers", root);
        // The root is a Row, which would otherwise give the layers a place beside the tiles.
        layers.Add<SizeHints>(hints => hints.IgnoreLayout = true);
        layers.Rect.Fill(-BiomeEdge.Depth / 2, 0, -BiomeEdge.Depth); // also behind the next one's edge
        var shape = layers.Add<BiomeEdge>(edge => edge.CatchesTouches = false);
        layers.Add<Mask>(mask => mask.ShowsPicture = false);
        var background = PutLayer(layers, "Background", 0.5f, new(0, 0, 0, 1));
        // 140 / 800 is 0.175: the foreground fills the lowest 17.5 % of the group's height, the
        // background all of it.
        var foreground = PutLayer(layers, "Foreground", 1.2f, new(0, 0, 0, 140 / 800f));
        // Put under the root and not under Layers, so the mask does not cut it; it gets the same
        // Fill as the layers to lie on their edge.
        var line = root.Put<BiomeEdge>("Line", edge => edge.CatchesTouches = false);
        line.Object.Add<SizeHints>(hints => hints.IgnoreLayout = true);
        line.Rect.Fill(-BiomeEdge.Depth / 2, 0, -BiomeEdge.Depth);
        return root.Add<SkuGroupController>(group =>
            (group.ContentLayoutGroup, group.Background, group.Foreground, group.Edges) = (row, background, foreground, [shape, line]));
    }

    /// <summary>Its height is given by anchors: parts of the group's.</summary>
    private static ParallaxController PutLayer(SceneObject layers, string name, float speed, Vector4 anchors)
    {
        // Only Y and W of the anchors are used. Both horizontal anchors are 0, so the anchors give
        // the picture no width.
        var picture = layers.Put<Picture>(name, picture => (picture.Style, picture.CatchesTouches) = (PictureStyle.Tiled, false));
        (picture.Rect.AnchorLow, picture.Rect.AnchorHigh, picture.Rect.Pivot) = (new(0, anchors.Y), new(0, anchors.W), Vector2.Zero);
        (picture.Rect.ExtraSize, picture.Rect.Position2) = (Vector2.Zero, Vector2.Zero);
        return layers.Put<ParallaxController>(name + "Motion", parallax => (parallax.Image, parallax.Area, parallax.RelativeMoveSpeed) = (picture, layers.Rect, speed));
    }
}
