using System.Numerics;

namespace InstructionsLibrary.Geometry;

/// <summary>A rotation in the file's space, which is the engine's mirrored in x.</summary>
public readonly record struct Rotation3D(Quaternion Value)
{
    public Quaternion PlovoValue => new(Value.X, -Value.Y, -Value.Z, Value.W);

    public override string ToString() => FormattableString.Invariant($"{{X:{Value.X} Y:{Value.Y} Z:{Value.Z} W:{Value.W}}}");
}
