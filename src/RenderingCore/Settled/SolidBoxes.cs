using System.Numerics;
using System.Runtime.CompilerServices;
using Engine.Maths;
using Engine.ThreeD;

namespace RenderingCore.Settled;

/// <summary>
/// Finds bricks that are closed boxes except for their underside. Objects inside such a brick are visible only from below.
/// </summary>
internal sealed class SolidBoxes
{
    private const float Touching = 0.004f, Bevel = 0.03f;
    private const int Columns = 64;

    private static readonly ConditionalWeakTable<Mesh, StrongBox<bool>> known = [];

    // A grid of vertical columns, each with the boxes that it intersects, ordered by their undersides from the lowest up.
    private readonly Bounds[][] columns = new Bounds[Columns * Columns][];
    private readonly Vector3 low, scale;

    /// <param name="margin">The distance by which the boxes are enlarged horizontally; negative to find only points well inside.</param>
    public SolidBoxes(IEnumerable<(Mesh Mesh, Matrix4x4 ToWorld)> bricks, float margin)
    {
        var boxes = new List<Bounds>();
        foreach (var (mesh, toWorld) in bricks)
        {
            // The mesh's box stays exact in the world only if the brick is upright and turned by multiples of 90 degrees.
            var up = Vector3.Normalize(new(toWorld.M21, toWorld.M22, toWorld.M23));
            var ahead = Vector3.Normalize(new(toWorld.M31, toWorld.M32, toWorld.M33));
            if (up.Y < 0.9999f || MathF.Max(MathF.Abs(ahead.X), MathF.Abs(ahead.Z)) < 0.9999f || !IsBox(mesh)) continue;
            var whole = mesh.Bounds.Through(toWorld);
            boxes.Add(whole with { HalfSize = whole.HalfSize + new Vector3(margin, Touching, margin) });
        }
        Array.Fill(columns, []);
        if (boxes.Count == 0) return;
        var all = boxes.Aggregate(static (all, box) => all.With(box));
        (low, scale) = (all.Min, new Vector3(Columns - 0.01f) / Vector3.Max(all.Size, new(0.01f)));
        foreach (var columnBoxes in boxes.OrderBy(static box => box.Min.Y).SelectMany(ColumnsOf).GroupBy(static one => one.Column,
            static one => one.Box))
            columns[columnBoxes.Key] = [.. columnBoxes];
    }

    /// <summary>Returns the lowest underside of all boxes that contain the point; infinity if there are none.</summary>
    [MethodImpl(MethodImplOptions.AggressiveOptimization)]
    public float BottomAround(Vector3 point)
    {
        var at = (point - low) * scale;
        if (!(at.X >= 0 && at.Z >= 0 && at.X < Columns && at.Z < Columns)) return float.PositiveInfinity;
        foreach (ref readonly var box in columns[(int)at.X * Columns + (int)at.Z].AsSpan())
        {
            var away = Vector3.Abs(point - box.Center) - box.HalfSize;
            if (away.X <= 0 && away.Y <= 0 && away.Z <= 0) return box.Center.Y - box.HalfSize.Y;
        }
        return float.PositiveInfinity;
    }

    private IEnumerable<(int Column, Bounds Box)> ColumnsOf(Bounds box)
    {
        var (from, to) = ((box.Min - low) * scale, (box.Max - low) * scale);
        for (var x = (int)from.X; x <= (int)to.X; x++)
            for (var z = (int)from.Z; z <= (int)to.Z; z++)
                yield return (x * Columns + z, box);
    }

    /// <summary>Whether the mesh's top and four sides are flat and fill those of its bounding box, except for bevelled edges.</summary>
    public static bool IsBox(Mesh mesh) => known.GetValue(mesh, static mesh =>
    {
        var (low, high, size) = (mesh.Bounds.Min, mesh.Bounds.Max, mesh.Bounds.Size);
        var (onLow, onHigh) = (Vector3.Zero, Vector3.Zero);
        foreach (var part in mesh.Parts)
            for (var i = 0; i + 2 < part.Length; i += 3)
            {
                var (a, b, c) = (mesh.Positions[part[i]], mesh.Positions[part[i + 1]], mesh.Positions[part[i + 2]]);
                var area = Vector3.Cross(b - a, c - a) / 2;
                var (least, most) = (Vector3.Min(a, Vector3.Min(b, c)), Vector3.Max(a, Vector3.Max(b, c)));
                for (var axis = 0; axis < 3; axis++)
                    if (area[axis] > 0 && least[axis] > high[axis] - Touching) onHigh[axis] += area[axis];
                    else if (area[axis] < 0 && most[axis] < low[axis] + Touching) onLow[axis] -= area[axis];
            }
        return new(Fills(onHigh.Y, size.X, size.Z) && Fills(MathF.Min(onLow.X, onHigh.X), size.Y, size.Z)
            && Fills(MathF.Min(onLow.Z, onHigh.Z), size.X, size.Y));

        static bool Fills(float area, float wide, float high) =>
            wide > 2 * Bevel && high > 2 * Bevel && area > 0.98f * (wide - 2 * Bevel) * (high - 2 * Bevel);
    }).Value;
}
