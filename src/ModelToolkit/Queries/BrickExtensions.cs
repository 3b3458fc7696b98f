using System.Globalization;
using System.Text;
using InstructionsLibrary.Bricks;

namespace ModelToolkit.Queries;

/// <summary>What kind a brick is, and the keys under which bricks are shared, grouped and compared.</summary>
public static class BrickExtensions
{
    public static bool IsStickerBrick(this Brick brick) => brick.Parts[0].IsSticker();
    public static bool IsFlexBrick(this Brick brick) => brick.Parts[0].IsFlex();
    public static bool IsVariantBrick(this Brick brick) => brick.Parts[0].IsVariant();

    /// <summary>Id 0 for a brick that is no sticker.</summary>
    public static Identifier GetStickerSheet(this Brick brick) => brick.IsStickerBrick() ? brick.Parts[0].Sticker.StickerSheet : default;

    public static DecorationDescription GetStickerDecorationDescription(this Brick brick) => brick.Parts[0].Sticker.Decoration;

    /// <summary>Equal for bricks that look alike but for their shape.</summary>
    public static string GetColorIdentifier(this Brick brick) =>
        brick.IsStickerBrick() ? "_" + brick.PersistentId : AppendLook(new(), brick).ToString();

    public static bool HasSimilarColorWith(this Brick a, Brick b) => a.GetColorIdentifier() == b.GetColorIdentifier();

    /// <summary>Equal for bricks that look the same: they are counted together.</summary>
    public static string UniqueEOPTag(this Brick brick)
    {
        var tag = new StringBuilder().Append(CultureInfo.InvariantCulture, $"{brick.Design.Id}");
        return (brick.IsStickerBrick()
            ? tag.Append(CultureInfo.InvariantCulture, $"_{brick.GetStickerSheet().Id}_{brick.GetStickerDecorationDescription().Name}")
            : AppendLook(tag, brick)).ToString();
    }

    /// <summary>
    /// The key under which a brick's draft is shared. Different bricks can have the same one; <see cref="IsMadeLike"/> tells
    /// them apart.
    /// </summary>
    public static string ResourceTag(this Brick brick)
    {
        if (brick.IsStickerBrick()) return brick.PersistentId ?? "";
        var tag = new StringBuilder().Append(CultureInfo.InvariantCulture, $"{brick.Design.Id}");
        foreach (var part in brick.Parts)
            if (part.Variant is { Id: not 0 and var variant }) tag.Append(CultureInfo.InvariantCulture, $"_{variant}");
        if (brick.DecorationBrief.Id != 0) tag.Append(CultureInfo.InvariantCulture, $"{brick.DecorationBrief.Id}");
        return tag.ToString();
    }

    /// <summary>Whether both bricks are made of the same bundles.</summary>
    public static bool IsMadeLike(this Brick brick, Brick other) =>
        brick.IsStickerBrick() == other.IsStickerBrick() && brick.Design.Id == other.Design.Id
            && brick.DecorationBrief.Id == other.DecorationBrief.Id
        && brick.Parts.Select(VariantOf).SequenceEqual(other.Parts.Select(VariantOf));

    /// <summary>Names the geometry that shows the part.</summary>
    public static string GetBrickPartInstanceID(this Brick brick, Part part)
    {
        if (brick.IsStickerBrick()) return brick.PersistentId ?? "";
        var shape = brick.IsVariantBrick() && part.Variant is { } variant ? variant : part.Design;
        return shape.Id.ToString(CultureInfo.InvariantCulture);
    }

    /// <summary>The first brick of each kind that looks different.</summary>
    public static List<Brick> GetUniques(this IEnumerable<Brick> bricks) => [.. bricks.DistinctBy(UniqueEOPTag)];

    private static int? VariantOf(Part part) => part.Variant?.Id;

    /// <summary>All surfaces of all parts, then all prints.</summary>
    private static StringBuilder AppendLook(StringBuilder key, Brick brick)
    {
        foreach (var part in brick.Parts)
            foreach (var surface in part.Surfaces) key.Append(CultureInfo.InvariantCulture, $"_{surface.ColorId}:{surface.ShaderId}");
        foreach (var part in brick.Parts)
            foreach (var decoration in part.Decorations)
                key.Append(CultureInfo.InvariantCulture, $"_{decoration.Name}:{decoration.SurfaceName}");
        return key;
    }
}
