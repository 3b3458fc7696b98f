using System.Numerics;

namespace Sets.Bundles;

/// <summary>A mesh of triangles with normals; front faces are counter-clockwise.</summary>
internal sealed class Shape
{
    public List<Vector3> Positions { get; } = [];
    public List<Vector3> Normals { get; } = [];
    public List<int> Triangles { get; } = [];

    /// <summary>The texture coordinates of each corner; only surfaces with a picture have them.</summary>
    public List<Vector2> Places { get; } = [];

    /// <summary>
    /// The two bones that each corner follows when the part bends, and the second one's share; only flexible parts have them.
    /// </summary>
    public List<(int First, int Second, float Share)> Bones { get; } = [];

    public int Add(Vector3 position, Vector3 normal)
    {
        Positions.Add(position);
        Normals.Add(normal);
        return Positions.Count - 1;
    }

    public Shape Join(Shape other)
    {
        var first = Positions.Count;
        Positions.AddRange(other.Positions);
        Normals.AddRange(other.Normals);
        Triangles.AddRange(other.Triangles.Select(corner => first + corner));
        return this;
    }

    /// <summary>Adds a flat face with these corners in their order.</summary>
    public Shape Fan(ReadOnlySpan<int> corners)
    {
        for (var i = 2; i < corners.Length; i++) Triangles.AddRange([corners[0], corners[i - 1], corners[i]]);
        return this;
    }

    public Shape Moved(Matrix4x4 move)
    {
        for (var i = 0; i < Positions.Count; i++)
        {
            Positions[i] = Vector3.Transform(Positions[i], move);
            Normals[i] = Vector3.TransformNormal(Normals[i], move);
        }
        return this;
    }

    /// <summary>Sets the texture coordinates of all corners by their positions.</summary>
    public Shape PlaceBy(Func<Vector3, Vector2> place)
    {
        Places.Clear();
        Places.AddRange(Positions.Select(place));
        return this;
    }

    /// <summary>A rectangle that shows a picture; the vectors lead from its middle to its right and upper edge.</summary>
    public static Shape Picture(Vector3 middle, Vector3 right, Vector3 up)
    {
        var shape = new Shape();
        var normal = Vector3.Normalize(Vector3.Cross(right, up));
        foreach (var (x, y) in (ReadOnlySpan<(int, int)>)[(-1, -1), (1, -1), (1, 1), (-1, 1)])
        {
            shape.Add(middle + x * right + y * up, normal);
            shape.Places.Add(new((x + 1) / 2f, (1 - y) / 2f));
        }
        return shape.Fan([0, 1, 2, 3]);
    }

    /// <summary>
    /// A solid of revolution about a vertical axis: the outline runs from the bottom centre outwards and up to the top centre.
    /// Normals
    /// are smoothed where the outline turns by less than 90°.
    /// </summary>
    public Shape Turned(Vector3 foot, int sides, params ReadOnlySpan<(float Radius, float Height, Vector2 Normal)> outline)
    {
        var first = Positions.Count;
        foreach (var (radius, height, normal) in outline)
            for (var i = 0; i < sides; i++)
            {
                var (sine, cosine) = MathF.SinCos(MathF.Tau * (i + 0.5f) / sides);
                Add(foot + new Vector3(cosine * radius, height, sine * radius), new(cosine * normal.X, normal.Y, sine * normal.X));
            }
        for (var ring = 0; ring + 1 < outline.Length; ring++)
            for (var i = 0; i < sides; i++)
            {
                var (a, b) = (first + ring * sides + i, first + ring * sides + (i + 1) % sides);
                Triangles.AddRange([a, a + sides, b, b, a + sides, b + sides]);
            }
        return this;
    }

    /// <summary>Closes a ring of <see cref="Turned"/> with a flat face that looks up or down.</summary>
    public Shape Close(int firstOfRing, int sides, bool looksUp)
    {
        for (var i = 2; i < sides; i++)
            Triangles.AddRange(looksUp
                ? [firstOfRing, firstOfRing + i, firstOfRing + i - 1]
                : [firstOfRing, firstOfRing + i - 1, firstOfRing + i]);
        return this;
    }
}
