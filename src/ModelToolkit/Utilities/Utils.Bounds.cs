using System.Numerics;
using Engine.Maths;
using Engine.Objects;
using Engine.ThreeD;

namespace ModelToolkit.Utilities;

public static partial class Utils
{
    /// <summary>The box in the world around all that the object and what is below it show, switched off or not.</summary>
    public static Bounds GetAABounds<T>(SceneObject go) where T : MeshView =>
        go.AllBelow<T>(Inactive.Include).Select(view => view.WorldBounds).Aggregate((all, one) => all.With(one));

    /// <summary>One box around several objects; gaps in the list are passed by.</summary>
    public static Bounds GetCombinedBounds(IEnumerable<SceneObject?> objs) =>
        objs.OfType<SceneObject>().Select(GetAABounds<MeshView>).Aggregate((all, one) => all.With(one));

    /// <summary>The box around the object as it stands, and how far its place lies from the middle of the unturned box.</summary>
    public static Bounds GetObjectBoundsWithOffset(SceneObject go, out Vector3 offset)
    {
        var rotation = go.Place.Rotation;
        go.Place.Rotation = Quaternion.Identity;
        offset = go.Place.Position - GetAABounds<MeshView>(go).Center;
        go.Place.Rotation = rotation;
        return GetAABounds<MeshView>(go);
    }

    /// <summary>The corners from low to high, z running fastest.</summary>
    public static Vector3[] GetBoundsCorners(Bounds bounds) =>
        [.. from x in signs from y in signs from z in signs select bounds.Center + bounds.HalfSize * new Vector3(x, y, z)];

    /// <summary>How far a perspective camera has to stand off to see the whole box from that direction, in degrees.</summary>
    public static float GetBoundsDistance(Bounds bounds, Camera camera, float targetXY, float targetXZ)
    {
        const float TryOut = 20;
        var place = camera.Object.Place;
        var (position, rotation) = (place.Position, place.Rotation);
        place.Position = CalculatePosition(targetXY, targetXZ, TryOut, bounds.Center);
        place.LookAt(bounds.Center);

        var center = camera.WorldToScreen(bounds.Center);
        var (low, high, depth) = (center, center, float.PositiveInfinity);
        foreach (var corner in GetBoundsCorners(bounds))
        {
            var seen = camera.WorldToScreen(corner);
            (low, high, depth) = (Vector3.Min(low, seen), Vector3.Max(high, seen), MathF.Min(depth, seen.Z));
        }
        var width = Vector3.Distance(camera.ScreenToWorld(new(low.X, high.Y, depth)), camera.ScreenToWorld(new(high.X, low.Y, depth)));
        (place.Position, place.Rotation) = (position, rotation);

        var halfAcross = MathF.Atan(MathF.Tan(camera.FieldOfView * Turn.ToRadians / 2) * camera.Aspect);
        return width / 2 / MathF.Tan(halfAcross / 2);
    }

    public static float ComputeOrthoCameraBoundsDistance(Bounds groupBounds, Camera cam) =>
        MathF.Max(groupBounds.Size.X, groupBounds.Size.Y) * 1.5f / MathF.Sin(cam.FieldOfView * Turn.ToRadians / 1.5f);

    /// <summary>Whether the camera sees the whole box, scaled about its middle; touching the edge is not enough.</summary>
    public static bool AreBoundsWithinFrustrum(Bounds b, Camera cam, float scale) =>
        GetBoundsCorners(b with { HalfSize = b.HalfSize * scale }).All(corner =>
            cam.WorldToViewport(corner) is { X: > 0 and < 1, Y: > 0 and < 1, Z: var z } && z > cam.Near && z < cam.Far);

    /// <summary>
    /// Shrinks what the object shows by that length along each axis; a flat object stays flat. All objects with the same
    /// meshes shrink, too.
    /// </summary>
    public static void ScaleDownTransform(SceneObject go, float byPercent)
    {
        var all = GetAABounds<MeshView>(go);
        float Scale(float size) => size > 0 ? 1 - byPercent / size : 1;
        var scale = new Vector3(Scale(all.Size.X), Scale(all.Size.Y), Scale(all.Size.Z));
        // Loaded geometry is kept switched off.
        foreach (var mesh in go.AllBelow<MeshView>(Inactive.Include).Select(view => view.Mesh).OfType<Mesh>().Distinct())
            mesh.Positions = [.. mesh.Positions.Select(vertex =>
                go.Place.PointToLocal(all.Center + scale * (go.Place.PointToWorld(vertex) - all.Center)))];
    }

    private static readonly float[] signs = [-1, 1];
}
