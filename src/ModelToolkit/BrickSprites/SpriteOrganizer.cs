using System.Numerics;

namespace ModelToolkit.BrickSprites;

/// <summary>Packs the sprites of a sheet: each opens an area to its right and one below it.</summary>
public static class SpriteOrganizer
{
    /// <summary>False when a sprite finds no place. Otherwise the viewports are parts of the sheet.</summary>
    public static bool OrganizeSprites(IReadOnlyList<BrickSpriteData> list, float width, float height, float hPadding, float vPadding)
    {
        var root = new Node(hPadding, vPadding, width - 2 * hPadding, height - 2 * vPadding);
        var given = new List<Vector4>();
        foreach (var sprite in list)
            if (!root.AddItem(sprite, hPadding, vPadding, given)) return false;
        foreach (var sprite in list) sprite.viewport /= new Vector4(width, height, width, height);
        return true;
    }

    public sealed class Node(float x, float y, float width, float height)
    {
        private BrickSpriteData? spriteData;
        private Node? hSibling, vSibling;

        /// <param name="given">The places of the sprites before this one. The two free areas share a corner, which only one of
        /// them can give away.</param>
        internal bool AddItem(BrickSpriteData sprite, float hPadding, float vPadding, List<Vector4> given)
        {
            if (spriteData is not null)
                return (hSibling?.AddItem(sprite, hPadding, vPadding, given) ?? false)
                    || (vSibling?.AddItem(sprite, hPadding, vPadding, given) ?? false);

            var (wide, high) = (MathF.Ceiling(sprite.maxSize.X), MathF.Ceiling(sprite.maxSize.Y));
            var place = new Vector4(x, y, wide, high);
            if (width < wide || height < high || given.Exists(other => Overlap(place, other))) return false;
            spriteData = sprite;
            sprite.viewport = place;
            given.Add(place);
            if (width >= wide + hPadding) hSibling = new(x + wide + hPadding, y, width - wide - hPadding, height);
            if (height >= high + vPadding) vSibling = new(x, y + high + vPadding, width, height - high - vPadding);
            return true;
        }

        private static bool Overlap(Vector4 a, Vector4 b) => a.X < b.X + b.Z && b.X < a.X + a.Z && a.Y < b.Y + b.W && b.Y < a.Y + a.W;
    }
}
