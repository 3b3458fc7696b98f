using System.Numerics;
using Engine.Maths;
using Engine.Objects;

namespace Engine.ThreeD;

/// <summary>A shape that can be hit by rays. There are no collisions between shapes.</summary>
public abstract class RayShape : Component
{
    internal static readonly List<RayShape> All = [];

    static RayShape() => StaticState.Cleared += All.Clear;

    protected override void Enabled() => All.Add(this);
    protected override void Disabled() => All.Remove(this);

    /// <summary>Returns the distance along the ray, in local coordinates like the ray itself; null for a miss.</summary>
    protected internal abstract float? Hit(Vector3 from, Vector3 direction);
}

public sealed class BoxShape : RayShape
{
    [Designed] public Vector3 Center;
    [Designed] public Vector3 Size = Vector3.One;

    protected internal override float? Hit(Vector3 from, Vector3 direction) => new Bounds(Center, Size / 2).Hit(from, direction);
}

public sealed class BallShape : RayShape
{
    [Designed] public Vector3 Center;
    [Designed] public float Radius = 0.5f;

    protected internal override float? Hit(Vector3 from, Vector3 direction)
    {
        var toCenter = Center - from;
        var (a, b, c) = (direction.LengthSquared(), Vector3.Dot(toCenter, direction), toCenter.LengthSquared() - Radius * Radius);
        if (c <= 0) return 0;
        var inside = b * b - a * c;
        return inside < 0 || b < 0 || a == 0 ? null : (b - MathF.Sqrt(inside)) / a;
    }
}

public readonly record struct RayHit(SceneObject Object, float Distance, Vector3 Point);

public static class Rays
{
    /// <summary>Returns the nearest shape on these layers that the ray hits.</summary>
    public static RayHit? Cast(Ray ray, float atMost = float.PositiveInfinity, int mask = Layers.All)
    {
        RayHit? nearest = null;
        foreach (var shape in RayShape.All)
        {
            if ((mask & 1 << shape.Object.Layer) == 0) continue;
            // The direction is not normalised after the conversion to local coordinates, so that distances stay comparable.
            if (shape.Hit(shape.Place.PointToLocal(ray.From), shape.Place.VectorToLocal(ray.Direction)) is not { } distance
                || distance > atMost) continue;
            if (nearest is { } other && other.Distance <= distance) continue;
            nearest = new(shape.Object, distance, ray.At(distance));
        }
        return nearest;
    }
}
