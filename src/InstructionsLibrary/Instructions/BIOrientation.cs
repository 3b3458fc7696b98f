using System.Numerics;
using InstructionsLibrary.Bricks;

namespace InstructionsLibrary.Instructions;

public sealed class BIOrientation
{
    public Vector3 Pivot { get; set; }

    /// <summary>Angles about x, y and z in radians.</summary>
    public Vector3 Rotation { get; set; }

    public Vector3 Translation { get; set; }
}

/// <summary>The bone that the model is turned with. Without one, a view may take over the reference before it.</summary>
public sealed class BIOrientationReference(bool inherit)
{
    public Bone? ReferenceBone { get; set; }
    public bool Inherit { get; set; } = inherit;
}
