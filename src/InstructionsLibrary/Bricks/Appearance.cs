/*
 * Describes surfaces, decorations and stickers as record structs, which compare by content and are
 * copied on assignment.
 */
using System.Numerics;

namespace InstructionsLibrary.Bricks;

public readonly record struct SurfaceDescription(int ColorId, SurfaceDescription.Shader ShaderId)
{
    public enum Shader
    {
        /// <summary>
        /// ShinyPlastic has the value 0 and is therefore the shader of a default
        /// SurfaceDescription.
        /// </summary>
        ShinyPlastic, MattePlastic, ShinySteel, BrushedSteel, MatteSteel, Glitter, Opalescence, InkMetal, WarmMetal, Rubber, Metallic,
    }
}

public readonly record struct DecorationDescription(string ImageId, string SurfaceName, string Name, string Revision);

/// <summary>What a sticker part carries, and the part on which it sits.</summary>
public readonly record struct StickerDescription(Identifier StickerSheet, DecorationDescription Decoration, Vector2 Anchor,
    Part? PartStuckTo);
