/*
 * Decides by the first part alone, so the brick needs at least one.
 */
using InstructionsLibrary.Bricks;

namespace ModelToolkit.Model;

public static class BrickExtensions
{
    public static bool IsStickerBrick(this Brick brick) => brick.Parts[0].PartType == Part.Type.Sticker;
}
