/*
 * Keeps two corners as given, unsorted, and counts as zero when both lie less than 0.0001 from the
 * origin.
 */
using System.Numerics;

namespace InstructionsLibrary.Geometry;

public readonly record struct Box(Position3D Min, Position3D Max)
{
    private const float Nothing = 0.0001f;

    public Box(Vector3 min, Vector3 max) : this(new Position3D(min), new Position3D(max)) { }

    public bool IsZero => Min.Value.Length() < Nothing && Max.Value.Length() < Nothing;

    public override string ToString() => $"{Min} : {Max}";
}
