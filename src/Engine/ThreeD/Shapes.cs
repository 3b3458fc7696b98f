using System.Numerics;

namespace Engine.ThreeD;

/// <summary>Simple meshes centred on the origin.</summary>
public static class Shapes
{
    /// <summary>Makes a box with separate vertices for each side, so that its edges are sharp.</summary>
    public static Mesh Box(Vector3 size)
    {
        var positions = new List<Vector3>();
        var normals = new List<Vector3>();
        var uvs = new List<Vector2>();
        var triangles = new List<int>();
        ReadOnlySpan<Vector3> sides = [Vector3.UnitX, -Vector3.UnitX, Vector3.UnitY, -Vector3.UnitY, Vector3.UnitZ, -Vector3.UnitZ];
        foreach (var normal in sides)
        {
            var up = MathF.Abs(normal.Y) > 0 ? Vector3.UnitZ : Vector3.UnitY;
            var right = Vector3.Cross(normal, up);
            var first = positions.Count;
            foreach (var (u, v) in ((int, int)[])[(0, 0), (0, 1), (1, 1), (1, 0)])
            {
                positions.Add((normal + right * (u * 2 - 1) + up * (v * 2 - 1)) / 2 * size);
                normals.Add(normal);
                uvs.Add(new(u, v));
            }
            triangles.AddRange([first, first + 1, first + 2, first, first + 2, first + 3]);
        }
        return Make("Box", positions, normals, uvs, triangles);
    }

    public static Mesh Ball(float radius, int rings = 16)
    {
        var positions = new List<Vector3>();
        var normals = new List<Vector3>();
        var uvs = new List<Vector2>();
        var triangles = new List<int>();
        var around = rings * 2;
        for (var ring = 0; ring <= rings; ring++)
            for (var step = 0; step <= around; step++)
            {
                var (sinDown, cosDown) = MathF.SinCos(MathF.PI * ring / rings);
                var (sin, cos) = MathF.SinCos(MathF.Tau * step / around);
                var normal = new Vector3(sinDown * cos, cosDown, sinDown * sin);
                positions.Add(normal * radius);
                normals.Add(normal);
                uvs.Add(new((float)step / around, 1 - (float)ring / rings));
                if (ring == rings || step == around) continue;
                var (here, below) = (positions.Count - 1, positions.Count + around);
                triangles.AddRange([here, here + 1, below, here + 1, below + 1, below]);
            }
        return Make("Ball", positions, normals, uvs, triangles);
    }

    /// <summary>Makes a closed cylinder along the y axis.</summary>
    public static Mesh Pillar(float radius, float height, int sides = 24)
    {
        var positions = new List<Vector3>();
        var normals = new List<Vector3>();
        var uvs = new List<Vector2>();
        var triangles = new List<int>();
        for (var step = 0; step <= sides; step++)
        {
            var (sin, cos) = MathF.SinCos(MathF.Tau * step / sides);
            var out_ = new Vector3(cos, 0, sin);
            foreach (var up in (int[])[0, 1])
            {
                positions.Add(out_ * radius + Vector3.UnitY * height * (up - 0.5f));
                normals.Add(out_);
                uvs.Add(new((float)step / sides, up));
            }
            if (step == sides) continue;
            var low = step * 2;
            triangles.AddRange([low, low + 1, low + 3, low, low + 3, low + 2]);
        }
        foreach (var up in (int[])[1, -1])
        {
            var middle = positions.Count;
            positions.Add(Vector3.UnitY * height * up / 2);
            normals.Add(Vector3.UnitY * up);
            uvs.Add(new(0.5f));
            for (var step = 0; step <= sides; step++)
            {
                var (sin, cos) = MathF.SinCos(MathF.Tau * step / sides);
                positions.Add(new(cos * radius, height * up / 2, sin * radius));
                normals.Add(Vector3.UnitY * up);
                uvs.Add(new(0.5f + cos / 2, 0.5f + sin / 2));
                if (step == sides) continue;
                var here = middle + 1 + step;
                triangles.AddRange(up > 0 ? [middle, here + 1, here] : [middle, here, here + 1]);
            }
        }
        return Make("Pillar", positions, normals, uvs, triangles);
    }

    private static Mesh Make(string name, List<Vector3> positions, List<Vector3> normals, List<Vector2> uvs, List<int> triangles)
    {
        var mesh = new Mesh(name) { Positions = [.. positions], Normals = [.. normals], Triangles = [.. triangles] };
        mesh.SetUv(0, [.. uvs]);
        return mesh;
    }
}
