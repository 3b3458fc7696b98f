using System.Numerics;
using Engine.Maths;
using InstructionsLibrary.Geometry;
using ModelToolkit.Utilities;

namespace InstructionsPlatform.Steps;

/// <summary>A box that must be visible in a camera's view.</summary>
public sealed class Fitting(Bounds bounds)
{
    private const float SmallestDiagonal = 0.1f;

    public Fitting(Box box) : this(Bounds.Around([box.Min.PlovoValue, box.Max.PlovoValue])!.Value) =>
        (Min, Max) = (box.Min.PlovoValue, box.Max.PlovoValue);

    /// <summary>The first corner as given. It is not that of <see cref="Bounds"/> if the file's axes or its model are turned.</summary>
    public Vector3 Min { get; private init; } = bounds.Min;
    public Vector3 Max { get; private init; } = bounds.Max;
    public Bounds Bounds => bounds;
    public Vector3 Size => bounds.Size;
    public Vector3 Center => bounds.Center;
    public bool IsValid => bounds.Size.Length() > SmallestDiagonal;
    public IEnumerable<Vector3> Corners => Utils.GetBoundsCorners(bounds);

    public Fitting Through(in Matrix4x4 matrix) => new(bounds.Through(matrix))
    {
        Min = Vector3.Transform(Min, matrix),
        Max = Vector3.Transform(Max, matrix),
    };

    /// <summary>Returns the larger of two boxes.</summary>
    public static Fitting Larger(Fitting one, Fitting other) => one.Size.LengthSquared() >= other.Size.LengthSquared() ? one : other;
}

/// <summary>The kinds of boxes.</summary>
[Flags]
public enum FittingType { InBricks = 2, SubBuilds = 4, Range = 8, Visible = 16, Custom = 32, Actual = 64 }
