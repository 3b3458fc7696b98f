using System.Numerics;
using Engine.Maths;
using Engine.Objects;

namespace Engine.ThreeD;

/// <summary>
/// A triangle mesh; seen from outside, the corners of each triangle run clockwise. Changes are visible in all views of the mesh. After
/// changing the content of one of its arrays, call <see cref="Changed"/>.
/// </summary>
public sealed class Mesh : IMortal, IDisposable
{
    public const int UvSets = 4;

    private readonly Vector2[][] uvs = [[], [], [], []];
    private Vector3[] positions = [];
    private Vector3[] normals = [];
    private Vector4[] tangents = [];
    private int[][] parts = [[]];
    private Bounds bounds;
    private bool boundsAreStale = true;

    public Mesh(string name = "") => Name = name;

    public string Name { get; set; }
    public bool IsGone { get; private set; }
    public int Version { get; private set; }

    public Vector3[] Positions { get => positions; set => Change(ref positions, value); }
    public Vector3[] Normals { get => normals; set => Change(ref normals, value); }

    /// <summary>The tangents. Their fourth component, 1 or −1, gives the direction of the bitangent.</summary>
    public Vector4[] Tangents { get => tangents; set => Change(ref tangents, value); }

    /// <summary>Three indices for each triangle, of all parts in succession. Setting them makes a mesh of one part.</summary>
    public int[] Triangles
    {
        get => parts.Length == 1 ? parts[0] : [.. parts.SelectMany(part => part)];
        set => Parts = [value];
    }

    /// <summary>The indices of each part; a view uses one material per part.</summary>
    public int[][] Parts { get => parts; set => Change(ref parts, value); }

    /// <summary>The bones that move each vertex.</summary>
    public BoneWeights[] Weights { get; set; } = [];

    /// <summary>For each bone, the matrix from the mesh to the bone at the time of binding.</summary>
    public Matrix4x4[] BindPoses { get; set; } = [];

    public Bounds Bounds
    {
        get
        {
            if (boundsAreStale) (bounds, boundsAreStale) = (Bounds.Around(positions) ?? default, false);
            return bounds;
        }
    }

    internal GpuMesh? OnGpu { get; set; }

    public Vector2[] Uv(int set) => uvs[set];
    public void SetUv(int set, Vector2[] values) => Change(ref uvs[set], values);

    /// <summary>Tells all views that the content of the arrays has changed.</summary>
    public void Changed()
    {
        Version++;
        boundsAreStale = true;
        Redraw.Ask();
    }

    /// <summary>Sets each vertex normal to the mean of the adjoining triangles' normals, weighted by their size.</summary>
    public void RecalculateNormals()
    {
        var sums = new Vector3[positions.Length];
        foreach (var part in parts)
            for (var i = 0; i + 2 < part.Length; i += 3)
            {
                var (a, b, c) = (part[i], part[i + 1], part[i + 2]);
                var face = Vector3.Cross(positions[b] - positions[a], positions[c] - positions[a]);
                sums[a] += face;
                sums[b] += face;
                sums[c] += face;
            }
        for (var i = 0; i < sums.Length; i++)
            sums[i] = sums[i].LengthSquared() > 0 ? Vector3.Normalize(sums[i]) : Vector3.Zero;
        Normals = sums;
    }

    public Mesh Copy()
    {
        var copy = new Mesh(Name)
        {
            positions = [.. positions],
            normals = [.. normals],
            tangents = [.. tangents],
            parts = [.. parts.Select(part => part.ToArray())],
            Weights = [.. Weights],
            BindPoses = [.. BindPoses],
        };
        for (var set = 0; set < UvSets; set++) copy.uvs[set] = [.. uvs[set]];
        return copy;
    }

    /// <summary>
    /// Joins many meshes, each transformed by its matrix, into one with a single part. Data that only some of them have are 0 for the
    /// others.
    /// </summary>
    public static Mesh Join(string name, IReadOnlyList<(Mesh Mesh, Matrix4x4 Matrix)> pieces)
    {
        var joined = new Mesh(name);
        var count = pieces.Sum(piece => piece.Mesh.positions.Length);
        joined.positions = new Vector3[count];
        if (pieces.Any(piece => piece.Mesh.normals.Length > 0)) joined.normals = new Vector3[count];
        if (pieces.Any(piece => piece.Mesh.tangents.Length > 0)) joined.tangents = new Vector4[count];
        for (var set = 0; set < UvSets; set++)
            if (pieces.Any(piece => piece.Mesh.uvs[set].Length > 0)) joined.uvs[set] = new Vector2[count];

        var triangles = new List<int>();
        var at = 0;
        foreach (var (mesh, matrix) in pieces)
        {
            // Where a matrix stretches, normals must be transformed by its inverse transpose.
            Matrix4x4.Invert(matrix, out var back);
            var forNormals = Matrix4x4.Transpose(back);
            for (var i = 0; i < mesh.positions.Length; i++) joined.positions[at + i] = Vector3.Transform(mesh.positions[i], matrix);
            for (var i = 0; i < mesh.normals.Length; i++)
                joined.normals[at + i] = Near.Unit(Vector3.TransformNormal(mesh.normals[i], forNormals));
            for (var i = 0; i < mesh.tangents.Length; i++)
            {
                var tangent = mesh.tangents[i];
                joined.tangents[at + i] = new(Near.Unit(Vector3.TransformNormal(new(tangent.X, tangent.Y, tangent.Z), matrix)), tangent.W);
            }
            for (var set = 0; set < UvSets; set++) mesh.uvs[set].CopyTo(joined.uvs[set], joined.uvs[set].Length == 0 ? 0 : at);

            var mirrored = matrix.GetDeterminant() < 0;
            foreach (var part in mesh.parts)
                for (var i = 0; i + 2 < part.Length; i += 3)
                    triangles.AddRange(mirrored
                        ? [part[i] + at, part[i + 2] + at, part[i + 1] + at]
                        : [part[i] + at, part[i + 1] + at, part[i + 2] + at]);
            at += mesh.positions.Length;
        }
        joined.parts = [[.. triangles]];
        return joined;
    }

    public void Dispose()
    {
        if (IsGone) return;
        IsGone = true;
        OnGpu?.Dispose();
        OnGpu = null;
        Redraw.Ask();
    }

    public override string ToString() => Name;

    private void Change<T>(ref T field, T value)
    {
        field = value;
        Changed();
    }
}

/// <summary>Up to four bones by their indices; their weights add up to 1.</summary>
public readonly record struct BoneWeights(int A, int B, int C, int D, Vector4 Weights);
