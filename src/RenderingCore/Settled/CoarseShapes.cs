using System.Numerics;
using System.Runtime.CompilerServices;
using Engine.ThreeD;

namespace RenderingCore.Settled;

/// <summary>
/// Shapes with fewer triangles, for bricks that are small on the screen: round parts get half as many sides. They use the vertices of the
/// original shape.
/// </summary>
internal static class CoarseShapes
{
    /// <summary>The largest distance in centimetres by which a surface may be moved.</summary>
    public const float Change = 0.012f;

    /// <summary>The same for shadow casters: the shadow map does not show smaller differences.</summary>
    private const float ChangeOfShadow = 0.04f;

    private const float Alike = 0.9f;

    private static readonly ConditionalWeakTable<Mesh, int[]> seen = [], casting = [];

    public static int[] TrianglesOf(Mesh mesh) => seen.GetValue(mesh, static mesh => Make(mesh, Change, Alike));

    /// <summary>Returns the triangles for shadow maps. They have no bevels, because those are only visible in reflections.</summary>
    public static int[] CastersOf(Mesh mesh) => casting.GetValue(mesh, static mesh => Make(mesh, ChangeOfShadow, -1));

    private static int[] Make(Mesh mesh, float most, float alike)
    {
        var (positions, normals, corners) = (mesh.Positions, mesh.Normals, (int[])mesh.Triangles.Clone());
        var (stays, around) = (new bool[positions.Length], new List<int>[positions.Length]);
        // Vertices at the same position belong to surfaces that meet at an edge, and must stay together.
        var first = new Dictionary<Vector3, int>();
        for (var i = 0; i < positions.Length; i++)
        {
            around[i] = [];
            if (!first.TryAdd(positions[i], i)) stays[i] = stays[first[positions[i]]] = true;
        }
        for (var i = 0; i < corners.Length; i++) around[corners[i]].Add(i / 3);
        var sharedBy = new Dictionary<int, int>();
        for (var point = 0; point < positions.Length; point++)
        {
            if (stays[point] || Nearest(point) is not { } other) continue;
            stays[other] = true;
            foreach (var triangle in around[point])
                for (var i = triangle * 3; i < triangle * 3 + 3; i++)
                    if (corners[i] == point)
                    {
                        corners[i] = other;
                        around[other].Add(triangle);
                    }
        }
        return [.. Enumerable.Range(0, corners.Length / 3).Where(i => !IsFlat(i)).SelectMany(i => corners.AsSpan(i * 3, 3).ToArray())];

        bool IsFlat(int triangle) => corners[triangle * 3] == corners[triangle * 3 + 1]
            || corners[triangle * 3 + 1] == corners[triangle * 3 + 2] || corners[triangle * 3 + 2] == corners[triangle * 3];

        // Returns the neighbour into which the vertex can be merged with the smallest change. A vertex on an open edge stays on that edge.
        int? Nearest(int point)
        {
            sharedBy.Clear();
            foreach (var triangle in around[point])
                for (var i = triangle * 3; i < triangle * 3 + 3 && !IsFlat(triangle); i++)
                    if (corners[i] != point) sharedBy[corners[i]] = sharedBy.GetValueOrDefault(corners[i]) + 1;
            var rim = sharedBy.Where(static one => one.Value == 1).Select(static one => one.Key).ToArray();
            if (rim.Length is not (0 or 2)) return null;
            var (found, least) = ((int?)null, most);
            foreach (var (other, count) in sharedBy)
            {
                if (rim.Length > 0 && count > 1 || Vector3.Dot(normals[other], normals[point]) < alike) continue;
                var change = MathF.Max(ChangeBy(point, other),
                    rim.Length > 0 ? FromLine(positions[point], positions[rim[0]], positions[rim[1]]) : 0);
                if (change < least) (found, least) = (other, change);
            }
            return found;
        }

        float ChangeBy(int point, int other)
        {
            var change = 0f;
            foreach (var triangle in around[point])
            {
                if (IsFlat(triangle)) continue;
                var (a, b, c) = (corners[triangle * 3], corners[triangle * 3 + 1], corners[triangle * 3 + 2]);
                if (a == other || b == other || c == other) continue;
                var before = Vector3.Cross(positions[b] - positions[a], positions[c] - positions[a]);
                var (p, q, r) = (positions[a == point ? other : a], positions[b == point ? other : b], positions[c == point ? other : c]);
                var after = Vector3.Cross(q - p, r - p);
                var area = after.Length();
                if (area < 1e-9f || Vector3.Dot(before, after) < 0.8f * before.Length() * area) return float.PositiveInfinity;
                change = MathF.Max(change, MathF.Abs(Vector3.Dot(positions[point] - p, after)) / area);
            }
            return change;
        }
    }

    private static float FromLine(Vector3 point, Vector3 from, Vector3 to) =>
        Vector3.Cross(point - from, to - from).Length() / MathF.Max(Vector3.Distance(from, to), 1e-6f);
}
