using System.Numerics;
using Engine.Maths;
using Engine.Objects;
using Engine.ThreeD;
using Engine.Time;
using Foundation.Logging;
using ModelToolkit.Utilities;

namespace ModelToolkit.Model;

/// <summary>Boxes around what is shown, in the world and on the screen.</summary>
public static class BoundsUtils
{
    public enum BoundType
    {
        MeshBounds,

        /// <summary>Exact, and slower.</summary>
        Vertex,
    }

    /// <summary>Null when nothing of it is switched on.</summary>
    /// <param name="includeSkin">Counts parts that bend, too.</param>
    public static Bounds? CalculateBounds(IEnumerable<MeshView> renderers, bool includeSkin)
    {
        Bounds? all = null;
        foreach (var view in renderers)
            if (view.Object.ActiveInScene && (includeSkin || view is not SkinnedView))
                all = all?.With(view.WorldBounds) ?? view.WorldBounds;
        return all;
    }

    /// <summary>Around the vertices themselves. Only each view's own switch counts.</summary>
    public static Bounds CalculateVerticesBounds(IEnumerable<MeshView> renderers)
    {
        var (min, max) = (new Vector3(float.PositiveInfinity), new Vector3(float.NegativeInfinity));
        foreach (var view in renderers)
        {
            if (!view.Object.Active || view.ShownMesh is not { } mesh) continue;
            var toWorld = view.Place.ToWorld;
            foreach (var vertex in mesh.Positions)
            {
                var point = Vector3.Transform(vertex, toWorld);
                (min, max) = (Vector3.Min(min, point), Vector3.Max(max, point));
            }
        }
        return min.X > max.X ? default : Bounds.Between(min, max);
    }

    /// <summary>Measures each brick anew.</summary>
    public static Bounds GetBounds(IReadOnlyCollection<SceneBrick>? brickList, BoundType boundType)
    {
        if (brickList is not { Count: > 0 }) return default;
        return brickList.Select(brick =>
        {
            if (boundType == BoundType.Vertex) brick.CalculateVerticesBounds();
            else brick.CalculateBounds(includeSkin: true);
            return brick.GetBrickBounds();
        }).Aggregate((all, one) => all.With(one));
    }

    /// <summary>The pixels around the box.</summary>
    /// <param name="camDistance">Not used.</param>
    public static (Vector2 Low, Vector2 Size) GetScreenBounds(Camera camera, Bounds bounds, float camDistance = 0) =>
        Around(bounds, camera.WorldToScreen);

    public static (Vector2 Low, Vector2 Size) RectTransformToScreenSpace(UiRect transform, bool includeHierarchyScale)
    {
        var scale = includeHierarchyScale ? GetHierarchyScale(transform) : transform.WorldScale;
        var size = transform.Size * scale.AsVector2();
        return (transform.Position.AsVector2() - size * transform.Pivot, size);
    }

    /// <summary>All scales from here to the root, multiplied part by part.</summary>
    public static Vector3 GetHierarchyScale(Place transform) => Utils.GlobalScale(transform);

    /// <summary>Scales the place so that one unit of it covers that many pixels.</summary>
    public static void MatchPixelSize(Place transform, Camera camera, float pixelSize)
    {
        var at = camera.WorldToScreen(transform.Position);
        transform.LocalScale = new(Vector3.Distance(camera.ScreenToWorld(at), camera.ScreenToWorld(at with { Y = at.Y + pixelSize })));
    }

    /// <summary>Moves the place so that the box lies in the middle of the pixels.</summary>
    public static void MatchScreenRectPosition(Place transform, Camera camera, (Vector2 Low, Vector2 Size) targetScreenRect,
        Bounds bounds) =>
        transform.Position += WayTo(transform, camera, targetScreenRect, GetScreenBounds(camera, bounds));

    /// <summary>Also scales it to their size.</summary>
    public static (Vector3 Move, float Scale) MatchScreenRect(
        Place transform, Camera camera, (Vector2 Low, Vector2 Size) targetScreenRect, Bounds bounds, bool matchBothAxis)
    {
        var current = GetScreenBounds(camera, bounds);
        ZEKOLogger.LogWarning(ModelSDKLogCategories.Utils, $"TARGET = {targetScreenRect} ||| CURRENT = {current} ||| {Clock.Now}");
        var ratio = targetScreenRect.Size / current.Size;
        var scale = MathF.Min(ratio.X, ratio.Y);
        var move = WayTo(transform, camera, targetScreenRect, current);
        transform.Position += move;
        transform.LocalScale *= matchBothAxis ? new Vector3(ratio, ratio.X) : new(scale);
        return (move, scale);
    }

    /// <summary>The rectangle around a box's corners after a projection.</summary>
    internal static (Vector2 Low, Vector2 Size) Around(Bounds bounds, Func<Vector3, Vector3> project)
    {
        var around = Bounds.Around([.. Utils.GetBoundsCorners(bounds).Select(project)])!.Value;
        return (around.Min.AsVector2(), around.Size.AsVector2());
    }

    private static Vector3 WayTo(Place transform, Camera camera, (Vector2 Low, Vector2 Size) target, (Vector2 Low, Vector2 Size) current)
    {
        var depth = camera.IsOrthographic ? 0 : Vector3.Distance(camera.Place.Position, transform.Position);
        Vector3 MiddleOf((Vector2 Low, Vector2 Size) rect) => camera.ScreenToWorld(new(rect.Low + rect.Size / 2, depth));
        return MiddleOf(target) - MiddleOf(current);
    }
}

public static class BoundsExtensions
{
    /// <summary>The box's width and height, seen along the axis that the camera looks along most.</summary>
    public static Vector2 ToCameraSpaceSize(this Bounds bounds, Camera camera)
    {
        var (forward, up, s) = (Vector3.Abs(camera.Place.Forward), Vector3.Abs(camera.Place.Up), bounds.Size);
        var highest = MathF.Max(up.X, MathF.Max(up.Y, up.Z));
        if (forward.X >= forward.Y && forward.X >= forward.Z) return up.Z == highest ? new(s.Y, s.Z) : new(s.Z, s.Y);
        if (forward.Y >= forward.Z) return up.X == highest ? new(s.Z, s.X) : new(s.X, s.Z);
        return up.Y == highest ? new(s.X, s.Y) : new(s.Y, s.X);
    }
}

/// <summary>A box that grows in place.</summary>
public struct CustomBounds(Vector3 point)
{
    public Vector3 Min { get; private set; } = point;
    public Vector3 Max { get; private set; } = point;
    public readonly Vector3 Size => Max - Min;

    public void Encapsulate(Vector3 point) => (Min, Max) = (Vector3.Min(Min, point), Vector3.Max(Max, point));
}
