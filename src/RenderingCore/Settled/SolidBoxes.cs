using System.Numerics;
using System.Runtime.CompilerServices;
using Engine.Maths;
using Engine.ThreeD;

namespace RenderingCore.Settled;

/// <summary>Bricks that are closed boxes but for their underside. What lies within one can be seen from below at most.</summary>
internal sealed class SolidBoxes
{
    private const float Column = 0.8f, Touching = 0.004f, Bevel = 0.03f, Glimpse = 0.04f;

    private static readonly ConditionalWeakTable<Mesh, StrongBox<bool>> known = [];

    private readonly Dictionary<(int X, int Z), List<Bounds>> columns = [];

    public void Add(Mesh mesh, in Matrix4x4 toWorld)
    {
        // The box around it in the world is its own only if it stands upright and is turned by quarters.
        var (up, ahead) = (Vector3.Normalize(new(toWorld.M21, toWorld.M22, toWorld.M23)), Vector3.Normalize(new(toWorld.M31, toWorld.M32, toWorld.M33)));
        if (up.Y < 0.9999f || MathF.Max(MathF.Abs(ahead.X), MathF.Abs(ahead.Z)) < 0.9999f || !IsBox(mesh)) return;
        // Where corners meet, their bevels leave holes through which a glimpse of what lies just within can be seen.
        var whole = mesh.Bounds.Through(toWorld);
        var box = whole with { HalfSize = whole.HalfSize + new Vector3(-Glimpse, Touching, -Glimpse) };
        var (from, to) = (At(box.Min), At(box.Max));
        for (var x = from.X; x <= to.X; x++)
            for (var z = from.Z; z <= to.Z; z++)
            {
                if (!columns.TryGetValue((x, z), out var column)) columns[(x, z)] = column = [];
                column.Add(box);
            }
    }

    /// <summary>The lowest underside of all boxes in which the point lies; none if it lies in the open.</summary>
    public float? BottomAround(Vector3 point)
    {
        if (!columns.TryGetValue(At(point), out var column)) return null;
        float? lowest = null;
        foreach (var box in column)
            if (box.Contains(point) && !(lowest <= box.Min.Y)) lowest = box.Min.Y;
        return lowest;
    }

    private static (int X, int Z) At(Vector3 point) => ((int)MathF.Floor(point.X / Column), (int)MathF.Floor(point.Z / Column));

    /// <summary>Whether its top and four sides are flat and fill those of its box, but for bevelled edges.</summary>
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
        return new(Fills(onHigh.Y, size.X, size.Z) && Fills(MathF.Min(onLow.X, onHigh.X), size.Y, size.Z) && Fills(MathF.Min(onLow.Z, onHigh.Z), size.X, size.Y));

        static bool Fills(float area, float wide, float high) => wide > 2 * Bevel && high > 2 * Bevel && area > 0.98f * (wide - 2 * Bevel) * (high - 2 * Bevel);
    }).Value;
}
