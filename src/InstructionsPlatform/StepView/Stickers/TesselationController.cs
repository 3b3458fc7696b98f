using System.Numerics;
using Engine.Maths;
using Engine.ThreeD;

namespace InstructionsPlatform.StepView.Stickers;

/// <summary>
/// Divides triangles until no edge is longer than a limit, so that a flat mesh can bend. Each edge is cut at the same points for
/// all triangles that share it.
/// </summary>
internal sealed class TesselationController
{
    private const int MostVertices = 20000; // protects the memory from invalid meshes

    private readonly float maxLength;
    private readonly List<Vertex> vertices;
    private readonly List<int> triangles = [];
    private readonly Dictionary<(int, int), int> cuts = [];

    private TesselationController(Mesh mesh, float maxLength)
    {
        this.maxLength = maxLength;
        var (uv, normals, tangents) = (mesh.Uv(0), mesh.Normals, mesh.Tangents);
        vertices = [
            .. mesh.Positions.Select((position, i) => new Vertex(position, At(normals, i), At(tangents, i, new(1, 0, 0, 1)), At(uv, i)))];

        static T At<T>(T[] values, int i, T otherwise = default) where T : struct => i < values.Length ? values[i] : otherwise;
    }

    /// <summary>Divides the mesh. The original vertices come first in the result.</summary>
    public static Mesh Tesselate(Mesh mesh, float maxLength)
    {
        var all = new TesselationController(mesh, maxLength);
        var corners = mesh.Triangles;
        for (var i = 0; i + 2 < corners.Length; i += 3) all.Divide(corners[i], corners[i + 1], corners[i + 2]);
        var made = new Mesh(mesh.Name)
        {
            Positions = [.. all.vertices.Select(static one => one.Position)], Normals = [.. all.vertices.Select(static one => one.Normal)],
            Tangents = [.. all.vertices.Select(static one => one.Tangent)], Triangles = [.. all.triangles],
        };
        made.SetUv(0, [.. all.vertices.Select(static one => one.Uv)]);
        return made;
    }

    /// <summary>Cuts the longest edge, and then divides both halves.</summary>
    private void Divide(int a, int b, int c)
    {
        var (ab, bc, ca) = (Length(a, b), Length(b, c), Length(c, a));
        if (bc > ab && bc >= ca) (a, b, c, ab) = (b, c, a, bc);
        else if (ca > ab) (a, b, c, ab) = (c, a, b, ca);
        if (Pieces(ab) < 2 || vertices.Count >= MostVertices)
        {
            triangles.AddRange(a, b, c);
            return;
        }
        var middle = Cut(a, b);
        Divide(a, middle, c);
        Divide(middle, b, c);
    }

    private int Cut(int a, int b)
    {
        if (a > b) (a, b) = (b, a);
        if (cuts.TryGetValue((a, b), out var known)) return known;
        var pieces = Pieces(Length(a, b));
        vertices.Add(Vertex.Between(vertices[a], vertices[b], pieces / 2 / (float)pieces));
        return cuts[(a, b)] = vertices.Count - 1;
    }

    private float Length(int a, int b) => Vector3.Distance(vertices[a].Position, vertices[b].Position);

    /// <summary>Returns the number of pieces for an edge. The tolerance avoids an additional piece caused by rounding errors.</summary>
    private int Pieces(float length) => (int)MathF.Ceiling(length / maxLength - 1e-4f);

    private readonly record struct Vertex(Vector3 Position, Vector3 Normal, Vector4 Tangent, Vector2 Uv)
    {
        public static Vertex Between(in Vertex a, in Vertex b, float part) => new(
            Vector3.Lerp(a.Position, b.Position, part), Near.Unit(Vector3.Lerp(a.Normal, b.Normal, part)),
            new(Near.Unit(Vector3.Lerp(a.Tangent.AsVector3(), b.Tangent.AsVector3(), part)), a.Tangent.W), Vector2.Lerp(a.Uv, b.Uv, part));
    }
}
