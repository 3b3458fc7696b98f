using System.Numerics;

namespace Sets.Pictures;

/// <summary>An element of a picture: its outline, the path that draws it, and its colour.</summary>
internal sealed record Mark(Vector2[] Outline, string Path, string Colour)
{
    /// <summary>A complete drawing in place of <see cref="Path"/>.</summary>
    public string? Inset { get; init; }
}

/// <summary>A convex body. Of two such bodies, one always lies completely in front of the other.</summary>
internal sealed class Solid
{
    private const float Touch = 0.025f;

    private readonly Vector3[] corners, axes;
    private readonly Vector3 low, high;
    private readonly Vector3 paperLow = new(float.MaxValue), paperHigh = new(float.MinValue);

    public Solid(IEnumerable<Vector3> corners, IEnumerable<Vector3> axes)
    {
        (this.corners, this.axes) = ([.. corners], [.. axes]);
        (low, high) = (this.corners.Aggregate(Vector3.Min), this.corners.Aggregate(Vector3.Max));
        foreach (var at in this.corners.Select(Paper.Of).Select(Across))
        {
            paperLow = Vector3.Min(paperLow, at);
            paperHigh = Vector3.Max(paperHigh, at);
        }
    }

    public List<Mark> Marks { get; } = [];

    /// <summary>The centre of the knob that this body represents, which may be inside another brick.</summary>
    public Vector3? Knob { get; init; }

    /// <summary>How near the body is to the viewer.</summary>
    public float Depth => Vector3.Dot((low + high) / 2, Paper.ToEye);

    public bool Holds(Vector3 at)
    {
        if (Vector3.Min(at - low, high - at) is not { X: > 0, Y: > 0, Z: > 0 }) return false;
        foreach (var axis in axes)
        {
            var (from, to) = Reach(axis);
            var along = Vector3.Dot(at, axis);
            if (along < from || along > to) return false;
        }
        return true;
    }

    /// <summary>Whether the other body hides a part of this one.</summary>
    public bool IsBehind(Solid other)
    {
        if (Vector3.Min(paperHigh, other.paperHigh) - Vector3.Max(paperLow, other.paperLow) is not { X: > 0.2f, Y: > 0.2f, Z: > 0.2f })
            return false;
        var found = 0f;
        foreach (var axis in axes.Concat(other.axes))
        {
            var (from, to) = Reach(axis);
            var (otherFrom, otherTo) = other.Reach(axis);
            var facing = Vector3.Dot(axis, Paper.ToEye);
            if (to <= otherFrom + Touch && MathF.Abs(facing) > MathF.Abs(found)) found = facing;
            else if (otherTo <= from + Touch && MathF.Abs(facing) > MathF.Abs(found)) found = -facing;
        }
        return found == 0 ? Depth < other.Depth : found > 0;
    }

    /// <summary>Coordinates across the three directions in which the edges of straight bricks run on paper.</summary>
    private static Vector3 Across(Vector2 at) => new(at.X, at.X + 2 * at.Y, at.X - 2 * at.Y);

    private (float From, float To) Reach(Vector3 axis)
    {
        var (from, to) = (float.MaxValue, float.MinValue);
        foreach (var corner in corners)
        {
            var along = Vector3.Dot(corner, axis);
            (from, to) = (MathF.Min(from, along), MathF.Max(to, along));
        }
        return (from, to);
    }
}
