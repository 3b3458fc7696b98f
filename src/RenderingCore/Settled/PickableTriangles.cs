using System.Numerics;
using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using Engine.Maths;
using Engine.ThreeD;

namespace RenderingCore.Settled;

/// <summary>
/// The triangles of many bricks. For each picture only those facing the camera are selected, nearest bricks first. Knobs under bricks and
/// the inner sides of hollow ones are left out while the camera is above them.
/// </summary>
internal sealed class PickableTriangles(Vector3[] positions, SolidBoxes solids)
{
    // A part of a brick; large bricks consist of several.
    private readonly record struct Piece(int Source, Vector3 Center, float Radius, Bounds Box, int FirstSide, int SideCount);

    /// <summary>Triangles that face in roughly the same direction.</summary>
    private readonly record struct Side(int First, int Count, Vector3 Way, float Spread, float SeenBelow);

    private const float PieceSize = 6.4f, PointsApart = 0.35f, Before = 0.05f, Distant = 1e4f;
    private const int Ways = 27, MostPoints = 24;

    private readonly List<Piece> pieces = [];
    private readonly List<Side> sides = [];
    private readonly List<int> corners = [];

    // Buffers for the triangles that are being added.
    private int[] keys = [], places = [];
    private float[] heights = [];
    private Vector3[] ways = [];

    private float[] distances = [];
    private int[] order = [], picked = [];

    /// <summary>The box around the triangles that were last selected.</summary>
    public Bounds? Around { get; private set; }

    /// <summary>Returns the vertex indices of all potentially visible triangles, three for each.</summary>
    /// <param name="isApart">For each source, whether it is drawn separately and is therefore left out.</param>
    [MethodImpl(MethodImplOptions.AggressiveOptimization)]
    public ReadOnlySpan<int> Pick(in Matrix4x4 view, in Matrix4x4 projection, bool[] isApart)
    {
        if (picked.Length < corners.Count)
        {
            distances = new float[pieces.Count];
            order = new int[pieces.Count];
            picked = new int[corners.Count];
        }
        var (eye, frustum, found) = (EyeOf(view, projection), new Frustum(view * projection), 0);
        Around = null;
        var all = CollectionsMarshal.AsSpan(pieces);
        for (var i = 0; i < all.Length; i++)
        {
            ref var piece = ref all[i];
            if (isApart[piece.Source] || !frustum.Sees(piece.Box)) continue;
            Around = Around?.With(piece.Box) ?? piece.Box;
            (distances[found], order[found++]) = (Vector3.Distance(eye, piece.Center), i);
        }
        Array.Sort(distances, order, 0, found);

        var allSides = CollectionsMarshal.AsSpan(sides);
        var allCorners = CollectionsMarshal.AsSpan(corners);
        var length = 0;
        for (var i = 0; i < found; i++)
        {
            ref var piece = ref all[order[i]];
            var (way, away) = (piece.Center - eye, distances[i]);
            foreach (ref var side in allSides.Slice(piece.FirstSide, piece.SideCount))
            {
                if (eye.Y >= side.SeenBelow || Vector3.Dot(way, side.Way) >= side.Spread * away + piece.Radius) continue;
                allCorners.Slice(side.First, side.Count).CopyTo(picked.AsSpan(length));
                length += side.Count;
            }
        }
        return picked.AsSpan(0, length);
    }

    /// <summary>Adds a source's triangles.</summary>
    /// <param name="first">The index of the source's first vertex in <c>positions</c>.</param>
    [MethodImpl(MethodImplOptions.AggressiveOptimization)]
    public void Add(int source, int[] triangles, int first)
    {
        var count = triangles.Length / 3;
        if (keys.Length < count)
        {
            keys = new int[count];
            places = new int[count];
            heights = new float[count];
            ways = new Vector3[count];
        }
        var start = new Vector3(float.PositiveInfinity);
        foreach (var corner in triangles) start = Vector3.Min(start, positions[first + corner]);
        for (var i = 0; i < count; i++)
        {
            var a = positions[first + triangles[i * 3]];
            var b = positions[first + triangles[i * 3 + 1]];
            var c = positions[first + triangles[i * 3 + 2]];
            var way = ways[i] = Near.Unit(Vector3.Cross(b - a, c - a));
            heights[i] = SeenBelow(a, b, c, way);
            var at = ((a + b + c) / 3 - start) / PieceSize;
            var piece = (int)at.X << 16 | (int)at.Y << 8 | (int)at.Z;
            keys[i] = piece << 5 | (heights[i] < float.PositiveInfinity ? Ways : Code(way.X) * 9 + Code(way.Y) * 3 + Code(way.Z));
            places[i] = i;
        }
        Array.Sort(keys, places, 0, count);
        for (var from = 0; from < count;)
        {
            var (firstSide, piece) = (sides.Count, keys[from] >> 5);
            var (low, high) = (new Vector3(float.PositiveInfinity), new Vector3(float.NegativeInfinity));
            while (from < count && keys[from] >> 5 == piece)
            {
                var to = from;
                while (to < count && keys[to] == keys[from]) to++;
                AddSide(places.AsSpan(from, to - from), triangles, first, ref low, ref high);
                from = to;
            }
            var around = Bounds.Between(low, high);
            pieces.Add(new(source, around.Center, around.HalfSize.Length(), around, firstSide, sides.Count - firstSide));
        }

        static int Code(float way) => way > 0.38f ? 2 : way < -0.38f ? 0 : 1;
    }

    [MethodImpl(MethodImplOptions.AggressiveOptimization)]
    private void AddSide(ReadOnlySpan<int> chosen, int[] triangles, int first, ref Vector3 low, ref Vector3 high)
    {
        var (start, way, height) = (corners.Count, Vector3.Zero, float.NegativeInfinity);
        foreach (var i in chosen)
        {
            for (var corner = 0; corner < 3; corner++)
            {
                var at = first + triangles[i * 3 + corner];
                corners.Add(at);
                (low, high) = (Vector3.Min(low, positions[at]), Vector3.Max(high, positions[at]));
            }
            way += ways[i];
            height = MathF.Max(height, heights[i]);
        }
        way = Near.Unit(way);
        var least = 1f;
        foreach (var i in chosen) least = MathF.Min(least, Vector3.Dot(way, ways[i]));
        // If the triangles face in all directions, some of them always face the camera.
        var spread = height < float.PositiveInfinity || least <= 0 ? 2 : MathF.Sqrt(MathF.Max(1 - least * least, 0)) + 1e-3f;
        sides.Add(new(start, corners.Count - start, way, spread, height));
    }

    /// <summary>
    /// Returns the camera height from which on the triangle is hidden, because the space in front of it lies within solid bricks.
    /// </summary>
    [MethodImpl(MethodImplOptions.AggressiveOptimization)]
    private float SeenBelow(Vector3 a, Vector3 b, Vector3 c, Vector3 way)
    {
        var longest = MathF.Max(Vector3.Distance(a, b), MathF.Max(Vector3.Distance(b, c), Vector3.Distance(c, a)));
        var (steps, height) = ((int)(longest / PointsApart) + 1, float.NegativeInfinity);
        if (steps > MostPoints) return float.PositiveInfinity;
        for (var i = 0; i <= steps; i++)
            for (var j = 0; j <= steps - i; j++)
            {
                height = MathF.Max(height, solids.BottomAround(a + (b - a) * i / steps + (c - a) * j / steps + way * Before));
                if (height == float.PositiveInfinity) return height;
            }
        return height;
    }

    /// <summary>
    /// Returns the point in which all lines of sight meet, also during the change from a perspective to an orthographic view; for an
    /// orthographic one, a point far behind the camera.
    /// </summary>
    private static Vector3 EyeOf(in Matrix4x4 view, in Matrix4x4 projection)
    {
        Matrix4x4.Invert(view, out var back);
        var z = MathF.Min(projection.M44 / MathF.Max(-projection.M34, 1e-9f), Distant);
        return Vector3.Transform(new(-(z * projection.M31 + projection.M41) / projection.M11,
            -(z * projection.M32 + projection.M42) / projection.M22, z), back);
    }
}
