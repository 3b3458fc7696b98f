using System.Numerics;
using System.Runtime.CompilerServices;
using Engine.ThreeD;

namespace RenderingCore.Settled;

/// <summary>
/// Many bricks in one mesh, with separate triangle lists for near views, distant views and shadows. Created off the main thread.
/// </summary>
internal sealed class JoinedBricks
{
    /// <summary>One brick to join: its mesh, its matrix, and its colour with the gloss in place of the opacity.</summary>
    /// <param name="IsFine">Whether it is a knob or tube, whose surface is finer than its mesh.</param>
    public readonly record struct Source(Mesh Mesh, Matrix4x4 ToWorld, Vector4 Color, bool CastsShadows, bool IsJoined, bool IsFine);

    private const float Glimpse = 0.04f, Seam = 0.004f;
    private const int BoxPoints = 12;

    // The triangles of a box, clockwise as seen from outside. The underside has vertices of its own, just below the top: bricks are hollow,
    // and light from below falls into them.
    private static ReadOnlySpan<int> BoxTriangles =>
        [0, 4, 6, 0, 6, 2, 1, 3, 7, 1, 7, 5, 8, 9, 11, 8, 11, 10, 2, 6, 7, 2, 7, 3, 0, 2, 3, 0, 3, 1, 4, 5, 7, 4, 7, 6];

    private readonly Source[] sources;
    private readonly Vector3[] positions, normals;
    private readonly Vector4[] colors;

    /// <summary>
    /// The places of knobs and tubes on the picture of their fine surface; zero for all other surfaces, which are smooth.
    /// </summary>
    private readonly Vector2[] places;
    private Mesh? mesh;

    [MethodImpl(MethodImplOptions.AggressiveOptimization)]
    public JoinedBricks(Source[] sources)
    {
        this.sources = sources;
        // The bevels of adjoining corners leave small gaps, through which surfaces just inside the bricks are visible.
        var bricks = sources.Select(static source => (source.Mesh, source.ToWorld));
        var (seen, lit) = (new SolidBoxes(bricks, -Glimpse), new SolidBoxes(bricks, Seam));
        var count = sources.Sum(static source =>
            source.IsJoined ? source.Mesh.Positions.Length + (source.CastsShadows ? BoxPoints : 0) : 0);
        positions = new Vector3[count];
        normals = new Vector3[count];
        colors = new Vector4[count];
        places = new Vector2[count];
        (Fine, Coarse, Casters) = (new(positions, seen), new(positions, seen), new(positions, lit));
        for (int i = 0, first = 0; i < sources.Length; i++)
        {
            if (!sources[i].IsJoined) continue;
            var (mesh, toWorld) = (sources[i].Mesh, sources[i].ToWorld);
            var x = new Vector3(toWorld.M11, toWorld.M12, toWorld.M13);
            var y = new Vector3(toWorld.M21, toWorld.M22, toWorld.M23);
            var z = new Vector3(toWorld.M31, toWorld.M32, toWorld.M33);
            var (yz, zx, xy) = (Vector3.Cross(y, z), Vector3.Cross(z, x), Vector3.Cross(x, y));
            for (var at = 0; at < mesh.Positions.Length; at++)
            {
                var normal = mesh.Normals[at];
                positions[first + at] = Vector3.Transform(mesh.Positions[at], toWorld);
                normals[first + at] = yz * normal.X + zx * normal.Y + xy * normal.Z;
                colors[first + at] = sources[i].Color;
            }
            if (sources[i].IsFine) mesh.Uv(0).CopyTo(places, first);
            Fine.Add(i, mesh.Triangles, first);
            Coarse.Add(i, CoarseShapes.TrianglesOf(mesh), first);
            first += mesh.Positions.Length;
            if (!sources[i].CastsShadows) continue;
            if (SolidBoxes.IsBox(mesh))
            {
                for (var corner = 0; corner < 8; corner++)
                    positions[first + corner] = Vector3.Transform(mesh.Bounds.Center
                        + mesh.Bounds.HalfSize * new Vector3((corner & 1) * 2 - 1, (corner & 2) - 1, (corner >> 2) * 2 - 1), toWorld);
                for (var corner = 0; corner < 4; corner++)
                    positions[first + 8 + corner] = Vector3.Transform(
                        mesh.Bounds.Center + mesh.Bounds.HalfSize * new Vector3((corner & 1) * 2 - 1, 1, (corner & 2) - 1)
                            - new Vector3(0, Glimpse, 0), toWorld);
                Casters.Add(i, BoxTriangles.ToArray(), first);
            }
            else Casters.Add(i, CoarseShapes.CastersOf(mesh), first - mesh.Positions.Length);
            first += BoxPoints;
        }
    }

    public Mesh Mesh
    {
        get
        {
            if (mesh is not null) return mesh;
            mesh = new("Joined bricks") { Positions = positions, Normals = normals, Tangents = colors };
            mesh.SetUv(0, places);
            return mesh;
        }
    }

    public PickableTriangles Fine { get; }
    public PickableTriangles Coarse { get; }
    public PickableTriangles Casters { get; }

    public bool Has(int source) => sources[source].IsJoined;
}
