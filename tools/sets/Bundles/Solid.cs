using System.Numerics;

namespace Sets.Bundles;

/// <summary>
/// A body of flat faces with rounded edges: each face shrinks, and strips between the faces take over their corners and normals.
/// </summary>
internal sealed class Solid
{
    private readonly List<Vector3> corners = [];
    private readonly List<int[]> faces = [];
    private readonly Dictionary<(int From, int To), int> faceOfEdge = [];
    private readonly List<Vector3> normals = [];

    public int Corner(float x, float y, float z)
    {
        corners.Add(new(x, y, z));
        return corners.Count - 1;
    }

    /// <summary>Adds a face. Its corners run counter-clockwise, seen from outside.</summary>
    public Solid Face(params int[] loop)
    {
        for (var i = 0; i < loop.Length; i++) faceOfEdge[(loop[i], loop[(i + 1) % loop.Length])] = faces.Count;
        normals.Add(Vector3.Normalize(Vector3.Cross(corners[loop[1]] - corners[loop[0]], corners[loop[2]] - corners[loop[0]])));
        faces.Add(loop);
        return this;
    }

    /// <summary>Adds the faces between two rings of corners that run in the same direction.</summary>
    public Solid Band(int[] lower, int[] upper)
    {
        for (var i = 0; i < lower.Length; i++)
        {
            var next = (i + 1) % lower.Length;
            Face(lower[i], lower[next], upper[next], upper[i]);
        }
        return this;
    }

    public Shape AddTo(Shape shape, float bevel)
    {
        var places = new Dictionary<(int Face, int Corner), int>();
        for (var face = 0; face < faces.Count; face++) AddFace(face);
        CloseFlatEdges();
        foreach (var ((a, b), face) in faceOfEdge)
            if (faceOfEdge.TryGetValue((b, a), out var other) && face < other && IsSharp(face, a, b))
                shape.Triangles.AddRange([places[(face, b)], places[(face, a)], places[(other, a)], places[(face, b)], places[(other, a)],
                    places[(other, b)]]);
        for (var corner = 0; corner < corners.Count; corner++) AddCorner(corner);
        return shape;

        void AddFace(int face)
        {
            var loop = faces[face];
            var shrunk = new int[loop.Length];
            for (var i = 0; i < loop.Length; i++)
            {
                var (before, at, after) = (loop[(i + loop.Length - 1) % loop.Length], loop[i], loop[(i + 1) % loop.Length]);
                var (fromBefore, fromAfter) = (Inwards(face, before, at), Inwards(face, at, after));
                var (first, second) = (IsSharp(face, before, at) ? bevel : 0, IsSharp(face, at, after) ? bevel : 0);
                // The point that has the required distance from both edges.
                var turn = Vector3.Dot(fromBefore, fromAfter);
                var across = 1 - turn * turn;
                var move = across < 0.001f
                    ? fromAfter * second
                    : fromBefore * ((first - turn * second) / across) + fromAfter * ((second - turn * first) / across);
                places[(face, at)] = shrunk[i] = shape.Add(corners[at] + move, normals[face]);
            }
            shape.Fan(shrunk);
        }

        // Edges without a strip must have the same ends on both sides, or there are tiny holes along them.
        void CloseFlatEdges()
        {
            var same = places.Values.ToDictionary(place => place, place => new HashSet<int> { place });
            foreach (var ((a, b), face) in faceOfEdge)
                if (faceOfEdge.TryGetValue((b, a), out var other) && face < other && !IsSharp(face, a, b))
                    foreach (var corner in (int[])[a, b])
                    {
                        var all = same[places[(face, corner)]];
                        all.UnionWith(same[places[(other, corner)]]);
                        foreach (var place in all) same[place] = all;
                    }
            foreach (var all in same.Values.Distinct().Where(all => all.Select(place => shape.Positions[place]).Distinct().Count() > 1))
            {
                var middle = all.Aggregate(Vector3.Zero, (sum, place) => sum + shape.Positions[place]) / all.Count;
                foreach (var place in all) shape.Positions[place] = middle;
            }
        }

        // Fills the gap that is left where several faces meet.
        void AddCorner(int corner)
        {
            var ring = new List<int>();
            var start = faces.FindIndex(loop => loop.Contains(corner));
            var face = start;
            do
            {
                ring.Add(places[(face, corner)]);
                var loop = faces[face];
                if (!faceOfEdge.TryGetValue((loop[(Array.IndexOf(loop, corner) + 1) % loop.Length], corner), out face)) break;
            } while (face != start);
            for (var i = 2; i < ring.Count; i++)
            {
                var (a, b, c) = (ring[0], ring[i - 1], ring[i]);
                var front = Vector3.Cross(shape.Positions[b] - shape.Positions[a], shape.Positions[c] - shape.Positions[a]);
                if (front.LengthSquared() < 1e-12f) continue;
                shape.Triangles.AddRange(Vector3.Dot(front, shape.Normals[a] + shape.Normals[b] + shape.Normals[c]) > 0
                    ? [a, b, c]
                    : [a, c, b]);
            }
        }
    }

    private Vector3 Inwards(int face, int from, int to) => Vector3.Cross(normals[face], Vector3.Normalize(corners[to] - corners[from]));

    /// <summary>Whether an edge has to be rounded; only convex edges are.</summary>
    private bool IsSharp(int face, int from, int to) =>
        faceOfEdge.TryGetValue((to, from), out var other) && Vector3.Dot(normals[other], Inwards(face, from, to)) < -0.05f;
}
