using System.Numerics;
using Engine.Maths;
using Engine.Objects;
using Engine.ThreeD;
using ModelToolkit.Materials;
using ModelToolkit.Utilities;

namespace ModelToolkit.Model;

/// <summary>Lets cameras see a model whole.</summary>
public static class CameraUtils
{
    private const float FieldOfView = 17.06101f, OrthographicDistance = 20, Near = 0.0001f;

    /// <summary>Around the visible bricks below the object.</summary>
    public static Bounds GetBounds(SceneObject sceneObject) =>
        BoundsUtils.GetBounds(VisibleBricks(sceneObject), BoundsUtils.BoundType.Vertex);

    /// <summary>
    /// Width and height of the bricks as the camera sees them, then where the root's origin lies between their left and
    /// right, and between their lower and upper edge.
    /// </summary>
    public static Vector4 ComputeBrickSize(Place cameraTransform, IEnumerable<SceneBrick> bricks, Place root)
    {
        var (min, max) = (new Vector2(float.PositiveInfinity), new Vector2(float.NegativeInfinity));
        foreach (var view in bricks.SelectMany(brick => brick.Renderers))
        {
            if (!view.Object.ActiveInScene || view.ShownMesh is not { } mesh) continue;
            var toCamera = view.Place.ToWorld * cameraTransform.ToLocal;
            foreach (var vertex in mesh.Positions)
            {
                var seen = Vector3.Transform(vertex, toCamera).AsVector2();
                (min, max) = (Vector2.Min(min, seen), Vector2.Max(max, seen));
            }
        }
        if (min.X > max.X) (min, max) = (Vector2.Zero, Vector2.Zero);
        var size = max - min;
        return new(size, 0, 0) { Z = OffsetOf(0), W = OffsetOf(1) };

        float OffsetOf(int axis) => (cameraTransform.PointToLocal(root.Position)[axis] - min[axis]) / size[axis];
    }

    public static Vector4 ComputeBrickSize(Place cameraTransform, SceneObject root) =>
        ComputeBrickSize(cameraTransform, VisibleBricks(root), root.Place);

    public static void SetCameraMode(Camera camera, bool orthographic)
    {
        camera.IsOrthographic = orthographic;
        if (!orthographic) camera.FieldOfView = FieldOfView;
    }

    /// <summary>Looks at the object's visible bricks from where the camera is now, just far enough to see them all.</summary>
    /// <param name="margin">The part of the picture that stays free; only for an orthographic camera.</param>
    public static void ZoomFit(Camera camera, SceneObject sceneObject, float margin)
    {
        var bounds = GetBounds(sceneObject);
        if (camera.IsOrthographic)
        {
            ZoomFitOrtho(camera, sceneObject, bounds, margin);
            return;
        }
        camera.Place.LookAt(bounds.Center);
        camera.Place.Position = bounds.Center
            - camera.Place.Forward * bounds.HalfSize.Length() / MathF.Sin(camera.FieldOfView / 2 * Turn.ToRadians);
    }

    public static void ZoomFitOrtho(Camera camera, SceneObject root, Bounds bounds, float margin)
    {
        var size = ComputeBrickSize(camera.Place, root);
        camera.Place.Position = bounds.Center - camera.Place.Forward * OrthographicDistance;
        camera.Place.LookAt(bounds.Center);
        var (free, screen, wanted) = (1 - margin, DeviceUtils.GetAspectRatio(), size.X / size.Y);
        camera.HalfHeight = size.Y / 2 * MathF.Max(1, wanted / screen) / free;
        camera.Near = Near;
    }

    private static List<SceneBrick> VisibleBricks(SceneObject root) => root.AllBelow<SceneBrick>().FindAll(brick => brick.IsVisible);
}

public static class SceneUtils
{
    /// <summary>The model that is being built, if there is one on the screen.</summary>
    public static SceneObject? GetBricksOnScreen() => Scenes.FindObject("BI_Path");
}

public static class SnapshotUtils
{
    private const float Opaque = 0.99f;

    /// <summary>The colour of the first see-through thing, without opacity; clear black when there is none.</summary>
    public static Color GetTransparentColor(SceneObject brickObject) => brickObject.AllBelow<SceneBrick>().FindAll(brick => brick.IsVisible)
        .SelectMany(brick => brick.Renderers).Select(view => view.Material?.GetMainColor()).FirstOrDefault(color => color?.A < Opaque)
        ?.WithOpacity(0) ?? Color.Clear;
}

/// <summary>Carries one projection.</summary>
public sealed class CameraTricks : Component
{
    /// <summary>The part of the viewport around the box.</summary>
    public static (Vector2 Low, Vector2 Size) BoundsToViewPortBounds(Bounds bounds, Camera camera) =>
        BoundsUtils.Around(bounds, camera.WorldToViewport);
}
