/*
 * Tells for a brick in the scene whether a surface of its parts has the glowing colour, and gives
 * it a group key from its material, design and decoration.
 */
using ModelToolkit.Drafts;
using ModelToolkit.Queries;

namespace ModelToolkit.Model;

public static class SceneBrickExtensions
{
    private const int GlowingColor = 329;

    /// <summary>
    /// A missing brick or part list counts as not glowing.
    /// </summary>
    public static bool IsGlowInTheDark(this SceneBrick sceneBrick) =>
        sceneBrick.Brick?.Parts?.Exists(part => part.Surfaces.Exists(surface => surface.ColorId == GlowingColor)) ?? false;

    /// <summary>Equal for bricks that belong together in a list of parts. It holds for this run only.</summary>
    public static int GetGroupKey(this SceneBrick brick)
    {
        // The products outgrow an int, so they must wrap round even where overflow checks are on.
        unchecked
        {
            int material;
            if (brick.IsStickerBrick)
            {
                var sheet = brick.Brick.GetStickerSheet();
                material = 17 * 23 * 23 + sheet.Id * 23 + Hash(sheet.Revision);
                // Keeps stickers of one sheet apart by their number.
                if (brick.Draft is StickerDraft sticker) material = material * 23 + Hash(sticker.StickerNumber);
            }
            else material = 17 * 23 + Hash(brick.Brick.GetColorIdentifier());

            var key = material * 23 + brick.Brick.Design.Id;
            key = key * 23 + Hash(brick.Brick.Design.Revision);
            key = key * 23 + brick.Brick.DecorationBrief.Id;
            return key * 23 + Hash(brick.Brick.DecorationBrief.Revision);
        }
    }

    /// <summary>
    /// .NET seeds string hashes anew in each process, so a key must not be stored. Null and "" hash
    /// alike.
    /// </summary>
    private static int Hash(string? text) => (text ?? "").GetHashCode(StringComparison.Ordinal);
}
