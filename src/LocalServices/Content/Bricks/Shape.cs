using System.Numerics;

namespace LocalServices.Content.Bricks;

/// <summary>Triangles with flat or given normals; their fronts are seen counter-clockwise.</summary>
internal sealed class Shape
{
    public List<Vector3> Positions { get; } = [];
    public List<Vector3> Normals { get; } = [];
    public List<int> Indices { get; } = [];

    /// <summary>A flat face with its corners in order.</summary>
    public Shape Face(params ReadOnlySpan<Vector3> corners)
    {
        var normal = Vector3.Normalize(Vector3.Cross(corners[1] - corners[0], corners[2] - corners[0]));
        var first = Positions.Count;
        foreach (var corner in corners)
        {
            Positions.Add(corner);
            Normals.Add(normal);
        }
        for (var i = 2; i < corners.Length; i++) Indices.AddRange([first, first + i - 1, first + i]);
        return this;
    }

    public Shape Box(Vector3 low, Vector3 high) => Columns([(low.X, low.Y, high.Y), (high.X, low.Y, high.Y)], low.Z, high.Z);

    /// <summary>
    /// A body between a lower and an upper line, which run over the given points along x; it is as deep as from back to
    /// front. A box has two points, an arch has many.
    /// </summary>
    public Shape Columns(ReadOnlySpan<(float X, float Low, float High)> line, float back, float front)
    {
        for (var i = 1; i < line.Length; i++)
        {
            var (a, b) = (line[i - 1], line[i]);
            Face(new(a.X, a.Low, front), new(b.X, b.Low, front), new(b.X, b.High, front), new(a.X, a.High, front));
            Face(new(b.X, b.Low, back), new(a.X, a.Low, back), new(a.X, a.High, back), new(b.X, b.High, back));
            Face(new(a.X, a.High, front), new(b.X, b.High, front), new(b.X, b.High, back), new(a.X, a.High, back));
            Face(new(a.X, a.Low, back), new(b.X, b.Low, back), new(b.X, b.Low, front), new(a.X, a.Low, front));
        }
        var (left, right) = (line[0], line[^1]);
        Face(new(left.X, left.Low, back), new(left.X, left.Low, front), new(left.X, left.High, front), new(left.X, left.High, back));
        return Face(new(right.X, right.Low, front), new(right.X, right.Low, back), new(right.X, right.High, back), new(right.X, right.High, front));
    }

    /// <summary>An upright cylinder with a smooth side.</summary>
    public Shape Cylinder(Vector3 foot, float radius, float height, int sides = 32)
    {
        var first = Positions.Count;
        Span<Vector3> top = new Vector3[sides], bottom = new Vector3[sides];
        for (var i = 0; i < sides; i++)
        {
            var (z, x) = MathF.SinCos(i * MathF.Tau / sides);
            var outwards = new Vector3(x, 0, z);
            Positions.AddRange([foot + outwards * radius, foot + outwards * radius + new Vector3(0, height, 0)]);
            Normals.AddRange([outwards, outwards]);
            var (a, b) = (first + 2 * i, first + 2 * ((i + 1) % sides));
            Indices.AddRange([a, a + 1, b, b, a + 1, b + 1]);
            (bottom[i], top[sides - 1 - i]) = (Positions[^2], Positions[^1]);
        }
        return Face(bottom).Face(top);
    }

    /// <summary>The same turned a quarter about y, so that what lay along x lies along z.</summary>
    public Shape Turned()
    {
        static Vector3 Turn(Vector3 at) => new(-at.Z, at.Y, at.X);
        for (var i = 0; i < Positions.Count; i++) (Positions[i], Normals[i]) = (Turn(Positions[i]), Turn(Normals[i]));
        return this;
    }
}
