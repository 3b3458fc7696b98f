/*
 * Holds a part's look, tags and bones, where the bones are kept per shape and Shape selects the
 * current set. Reading, replacing and cloning bones all go through one BoneTable, which accepts a
 * shape only once until it is removed.
 */
using System.Diagnostics.CodeAnalysis;
using InstructionsLibrary.Cloning;

namespace InstructionsLibrary.Bricks;

[NeverClone]
public sealed class Part
{
    public enum Type { Rigid, Flex, Sticker }

    /// <summary>
    /// A mutable struct: were this field readonly, Add and Remove would change a temporary copy.
    /// </summary>
    private BoneTable bones;

    public Brick? Parent { get; set; }
    public string PersistentId { get; set; } = "";
    public Type PartType { get; set; }
    public List<SurfaceDescription> Surfaces { get; set; } = [];
    public StickerDescription Sticker { get; set; }
    public List<DecorationDescription> Decorations { get => field ??= []; set; }
    [AllowNull] public List<Behavior> Behaviors { get => field ??= []; set; }
    public Identifier? Variant { get; set; }
    public Identifier Design { get; set; }

    /// <summary>
    /// The variant takes precedence; without one the design is the shape.
    /// </summary>
    public Identifier Shape => Variant ?? Design;

    public List<Bone> Bones => GetShapeSpecificBones(Shape);

    /// <summary>Bones added to the returned list stay with the part.</summary>
    public List<Bone> GetShapeSpecificBones(Identifier shape)
    {
        // An unknown shape gets an empty list that is stored at once, so even a mere read makes a
        // later AddVariantBones for that shape throw.
        if (bones.Find(shape) is { } known) return known;
        var list = new List<Bone>();
        bones.Add(shape, list);
        return list;
    }

    public void AddVariantBones(Identifier shape, List<Bone> variantBones) => bones.Add(shape, variantBones);

    public void ReplaceBones(List<Bone> newBones, Identifier variant)
    {
        // Must run before Variant changes, as Shape depends on it. The second removal is needed
        // because Add throws if the variant already has bones.
        bones.Remove(Shape);
        bones.Remove(variant);
        bones.Add(variant, newBones);
        Variant = variant;
    }

    /// <summary>Whether the bone belongs to the shape that the part shows now.</summary>
    internal bool Shows(Bone bone) => bone.Parent == this && bone.Shape == Shape;

    public Part Clone()
    {
        var copy = new Part
        {
            PersistentId = PersistentId,
            PartType = PartType,
            Design = Design,
            Surfaces = [.. Surfaces],
            Sticker = Sticker,
            Decorations = [.. Decorations],
            Behaviors = Behaviors.DeepClone(),
            Variant = Variant,
        };
        // Only the current shape's bones are copied; those of other shapes stay behind.
        if (bones.Find(Shape) is { Count: > 0 }) copy.AddVariantBones(Shape, CopyBones(Shape, copy));
        return copy;
    }

    /// <summary>Copies of this part's bones of a shape, for a copy of the part.</summary>
    internal List<Bone> CopyBones(Identifier shape, Part owner)
    {
        var copies = new List<Bone>();
        foreach (var bone in GetShapeSpecificBones(shape))
        {
            var copy = bone.Clone();
            (copy.Parent, copy.Shape) = (owner, shape);
            copies.Add(copy);
        }
        return copies;
    }
}
