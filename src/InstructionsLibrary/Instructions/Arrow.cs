/*
 * Holds the place, ends and look of an arrow. In a design null means not set, and ApplyDefaults
 * fills only such gaps, so the nearest level must be applied first.
 */
using InstructionsLibrary.Bricks;
using InstructionsLibrary.Geometry;

namespace InstructionsLibrary.Instructions;

/// <summary>Shows how an exploded part moves.</summary>
public sealed class Arrow
{
    public enum TipStyle { Flat, Pointed }

    public readonly record struct Point(Position3D Tangent, float Offset, TipStyle Tip);

    public Bone? Bone { get; set; }
    public Position3D Position { get; set; }
    public Point Head { get; set; }
    public Point Tail { get; set; }
    public VisualDesign LocalDesign { get; set; } = new();
    /// <summary>
    /// Falls back on 1 as long as no design has supplied a colour.
    /// </summary>
    public int ColorId => LocalDesign.ColorId ?? 1;

    public sealed class VisualDesign
    {
        public int? ColorId { get; set; }
        public int? Style { get; set; }

        /// <summary>
        /// With colour 3 and no style, defaults of 1 and 2 give colour 3 and style 2.
        /// </summary>
        public void ApplyDefaults(VisualDesign defaults)
        {
            ColorId ??= defaults.ColorId;
            Style ??= defaults.Style;
        }

        public override string ToString() => FormattableString.Invariant($"VisualDesign, ColorId:{ColorId}, Style:{Style}");
    }
}
