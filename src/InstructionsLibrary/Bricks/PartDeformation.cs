/*
 * Ties a part to the transformations of its deformed bones, keyed by bone; the dictionary is kept
 * as given, not copied.
 */
using InstructionsLibrary.Geometry;

namespace InstructionsLibrary.Bricks;

/// <summary>Marks how an exploded part is bent.</summary>
public interface IPartDeformation;

public class SkeletalDeformation(Part part, IReadOnlyDictionary<Bone, Transformation> deformedBones) : IPartDeformation
{
    public virtual Part Part { get; } = part;

    public IReadOnlyDictionary<Bone, Transformation> DeformedBones { get; } = deformedBones;
}
