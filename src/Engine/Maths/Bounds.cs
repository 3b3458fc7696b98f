using System.Numerics;

namespace Engine.Maths;

/// <summary>An axis-aligned box, given by its centre and half its size.</summary>
public readonly record struct Bounds(Vector3 Center, Vector3 HalfSize)
{
    public Vector3 Min => Center - HalfSize;
    public Vector3 Max => Center + HalfSize;
    public Vector3 Size => HalfSize * 2;

    /// <summary>Returns the box around a single point; its size is 0.</summary>
    public static Bounds At(Vector3 point) => new(point, Vector3.Zero);

    public static Bounds Between(Vector3 min, Vector3 max) => new((min + max) / 2, (max - min) / 2);

    /// <summary>Returns the box around all points; null if there are none.</summary>
    public static Bounds? Around(ReadOnlySpan<Vector3> points)
    {
        if (points.IsEmpty) return null;
        var (min, max) = (points[0], points[0]);
        foreach (var point in points[1..]) (min, max) = (Vector3.Min(min, point), Vector3.Max(max, point));
        return Between(min, max);
    }

    public Bounds With(Vector3 point) => Between(Vector3.Min(Min, point), Vector3.Max(Max, point));
    public Bounds With(Bounds other) => Between(Vector3.Min(Min, other.Min), Vector3.Max(Max, other.Max));

    /// <summary>Returns a box that is larger by <paramref name="size"/> along each axis, half of it on either side.</summary>
    public Bounds GrownBy(Vector3 size) => this with { HalfSize = HalfSize + size / 2 };

    public bool Contains(Vector3 point) => Vector3.Clamp(point, Min, Max) == point;

    public bool Touches(Bounds other)
    {
        var distance = Vector3.Abs(Center - other.Center);
        var reach = HalfSize + other.HalfSize;
        return distance.X <= reach.X && distance.Y <= reach.Y && distance.Z <= reach.Z;
    }

    public Vector3 Nearest(Vector3 point) => Vector3.Clamp(point, Min, Max);

    /// <summary>Returns the axis-aligned box around this one after a transformation.</summary>
    public Bounds Through(in Matrix4x4 matrix)
    {
        var half = Vector3.Abs(new Vector3(matrix.M11, matrix.M12, matrix.M13)) * HalfSize.X
            + Vector3.Abs(new Vector3(matrix.M21, matrix.M22, matrix.M23)) * HalfSize.Y
            + Vector3.Abs(new Vector3(matrix.M31, matrix.M32, matrix.M33)) * HalfSize.Z;
        return new(Vector3.Transform(Center, matrix), half);
    }

    /// <summary>Returns the distance along the ray to the box; null if the ray misses it, 0 if it starts inside.</summary>
    public float? Hit(Vector3 from, Vector3 direction)
    {
        var (near, far) = (0f, float.PositiveInfinity);
        for (var axis = 0; axis < 3; axis++)
        {
            if (direction[axis] == 0)
            {
                if (from[axis] < Min[axis] || from[axis] > Max[axis]) return null;
                continue;
            }
            var (one, other) = ((Min[axis] - from[axis]) / direction[axis], (Max[axis] - from[axis]) / direction[axis]);
            near = MathF.Max(near, MathF.Min(one, other));
            far = MathF.Min(far, MathF.Max(one, other));
        }
        return near <= far ? near : null;
    }
}
