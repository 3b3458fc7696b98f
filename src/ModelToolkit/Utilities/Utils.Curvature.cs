/*
 * Estimates surface bending per vertex and stores it in a mesh's last UV set. AddCurvatureRadius
 * passes each view to ProcessMesh, which skips skinned views and meshes whose set is already
 * filled; the overload taking a mesh measures without that check. Each triangle edge yields a
 * radius from GetRadius, and a vertex keeps its smallest. The grouping methods work separately, on
 * a caller's array with one slot per vertex, where vertices of a group share one ElementData.
 */
using System.Numerics;
using Engine.Objects;
using Engine.ThreeD;

namespace ModelToolkit.Utilities;

public static partial class Utils
{
    private const int CurvatureSet = Mesh.UvSets - 1;
    private const float Parallel = 1e-9f;

    /// <summary>Vertices that belong together.</summary>
    public sealed class ElementData
    {
        public List<int> verts { get; } = [];
        public float minRadius { get; set; }
    }

    /// <summary>Measures all meshes below the object that do not have it yet.</summary>
    public static void AddCurvatureRadius(SceneObject sceneObject, float maxRadius)
    {
        foreach (var view in sceneObject.AllBelow<MeshView>()) ProcessMesh(view, maxRadius);
    }

    public static void ProcessMesh(MeshView renderer, float maxRadius)
    {
        if (renderer is not SkinnedView && renderer.Mesh is { } mesh && mesh.Uv(CurvatureSet).Length == 0) ProcessMesh(mesh, maxRadius);
    }

    /// <summary>Writes into the last set of places how strongly the surface bends at each vertex.</summary>
    public static void ProcessMesh(Mesh mesh, float maxRadius)
    {
        var (points, normals) = (mesh.Positions, mesh.Normals);
        var radii = new float[points.Length];
        // Starting at the maximum caps every radius and gives vertices without triangles a value.
        Array.Fill(radii, maxRadius);
        foreach (var part in mesh.Parts)
            for (var i = 0; i + 2 < part.Length; i += 3)
            {
                Measure(part[i], part[i + 1]);
                Measure(part[i + 1], part[i + 2]);
                Measure(part[i], part[i + 2]);
            }
        mesh.SetUv(CurvatureSet, [.. radii.Select(radius => new Vector2(radius < float.Epsilon ? maxRadius : 1 / radius, 0))]);

        void Measure(int a, int b)
        {
            // The smallest radius wins, so the sharpest bend at a vertex decides.
            var radius = GetRadius(points[a], normals[a], points[b], normals[b], maxRadius);
            (radii[a], radii[b]) = (MathF.Min(radii[a], radius), MathF.Min(radii[b], radius));
        }
    }

    /// <summary>Of the circle through two points of a surface.</summary>
    public static float GetRadius(Vector3 first, Vector3 firstNormal, Vector3 second, Vector3 secondNormal, float maxRadius)
    {
        var turn = 1 - Vector3.Dot(firstNormal, secondNormal);
        // For unit normals the root equals twice the sine of half the angle between them, which
        // turns a chord into its radius: normals 90 degrees apart and points 1.414 apart give 1.
        // Nearly parallel normals would divide by almost zero; twice the maximum loses against the
        // starting value instead.
        return turn < Parallel ? 2 * maxRadius : Vector3.Distance(first, second) / MathF.Sqrt(2 * turn);
    }

    /// <summary>Puts two vertices into one group.</summary>
    public static void MergeElements(ElementData?[] elements, int firstVertex, int secondVertex)
    {
        // The first vertex must already have a group; only the second may lack one.
        var (into, from) = (elements[firstVertex]!, elements[secondVertex]);
        if (into == from) return;
        if (from is null)
        {
            elements[secondVertex] = into;
            into.verts.Add(secondVertex);
            return;
        }
        foreach (var vertex in from.verts)
        {
            into.verts.Add(vertex);
            // Every member's slot must be redirected, or some vertices would still point to the
            // absorbed group.
            elements[vertex] = into;
        }
        into.minRadius = MathF.Min(into.minRadius, from.minRadius);
    }

    /// <summary>Each group once. The array is empty afterwards.</summary>
    public static List<ElementData> MakeUniqueElements(ElementData?[] elements)
    {
        var groups = new List<ElementData>();
        for (var i = 0; i < elements.Length; i++)
        {
            if (elements[i] is not { } group) continue;
            // Emptying all the group's slots keeps later indices from adding it again, which
            // relies on verts listing each of them.
            foreach (var vertex in group.verts) elements[vertex] = null;
            groups.Add(group);
        }
        return groups;
    }
}
