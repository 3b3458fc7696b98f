using System.Globalization;
using System.Numerics;

namespace InstructionsLibrary.Geometry;

/// <summary>A place in the file's space, which is the engine's mirrored in x.</summary>
public readonly record struct Position3D(Vector3 Value)
{
    public Vector3 PlovoValue => new(-Value.X, Value.Y, Value.Z);

    public override string ToString() => Value.ToString("G", CultureInfo.InvariantCulture);
}
