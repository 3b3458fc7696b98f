/*
 * Holds one unchanging box for the camera code and derives its size, centre and corners on demand;
 * moving it through a matrix yields a new instance.
 */
using System.Numerics;
using Engine.Maths;
using InstructionsLibrary.Geometry;
using ModelToolkit.Utilities;

namespace InstructionsPlatform.StepCameras;

/// <summary>A box that must be visible in a camera's view.</summary>
public sealed class Fitting(Bounds bounds)
{
    private const float SmallestDiagonal = 0.1f;

    public Fitting(Box box) : this(Bounds.Around([box.Min.PlovoValue, box.Max.PlovoValue])!.Value) { }

    public Bounds Bounds => bounds;
    public Vector3 Size => bounds.Size;
    public Vector3 Center => bounds.Center;
    /// <summary>
    /// A box that is nearly a point does not count: with sides of 0.05 the diagonal is about 0.087,
    /// which is below the limit.
    /// </summary>
    public bool IsValid => bounds.Size.Length() > SmallestDiagonal;
    public IEnumerable<Vector3> Corners => Utils.GetBoundsCorners(bounds);

    public Fitting Through(in Matrix4x4 matrix) => new(bounds.Through(matrix));

    /// <summary>Returns the larger of two boxes.</summary>
    public static Fitting Larger(Fitting one, Fitting other) => one.Size.LengthSquared() >= other.Size.LengthSquared() ? one : other;
}

/// <summary>The kinds of boxes.</summary>
[Flags]
public enum FittingType { InBricks = 2, SubBuilds = 4, Range = 8, Visible = 16, Custom = 32, Actual = 64 }
