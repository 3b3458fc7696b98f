/*
 * Steadies the picture between steps by overwriting the cameras of neighbouring steps with their
 * mean. Each pass takes one camera per step, grows a range from its first step while the views
 * look alike and a trial camera at the mean still sees the new bricks, then writes the mean into
 * that range. The cameras must have been computed before, and a pass changes nothing if any of
 * them has a valid range fitting.
 */
using System.Numerics;
using Engine.Objects;
using Engine.ThreeD;
using Foundation.Logging;
using InstructionsPlatform.Bricks;
using InstructionsPlatform.Steps;
using ModelToolkit.Model;
using ModelToolkit.Utilities;

namespace InstructionsPlatform.StepCameras;

/// <summary>
/// Gives consecutive steps with the same view direction one common camera position, as long as all their new bricks are visible
/// from there. This is done only for files that do not define such ranges.
/// </summary>
internal static class SharedCameras
{
    public static void Share(TimelineData timeline, IExplosionsManager explosions, float aspect)
    {
        // The main views come last because the extra passes read their cameras for steps that lack
        // the extra view, and would otherwise average values that are already shared.
        var extraViews = timeline.Steps.Max(static step => step.ExtraViews.Count);
        for (var view = 0; view < extraViews; view++) Share(timeline.Steps, view, explosions, aspect);
        Share(timeline.Steps, null, explosions, aspect);
    }

    /// <param name="extraView">
    /// The number of the extra view, or null for the main view. Steps without this extra view take part with their main view,
    /// whose camera is not changed.
    /// </param>
    private static void Share(List<QbxfStep> steps, int? extraView, IExplosionsManager explosions, float aspect)
    {
        StepCameraData[] cameras = [
            .. steps.Select(step => (extraView < step.ExtraViews.Count ? step.ExtraViews[extraView.Value] : step.MainView).CameraData!)];
        if (cameras.Any(static camera => camera.RangeFitting.IsValid))
        {
            ZEKOLogger.LogDebug(ZORVPlatformLogCategories.Rendering, "Valid range fitting found");
            return;
        }
        ZEKOLogger.LogDebug(ZORVPlatformLogCategories.Rendering, "Simulating range fitting");
        var eye = new SceneObject("Shared camera") { Active = false }.Add<Camera>(camera => camera.Aspect = aspect);
        for (int first = 0, end; first < steps.Count; first = end)
        {
            // Adding a step shifts the mean, so the whole range is tested again each time. If
            // steps 0 and 1 pass but 2 fails, 0 and 1 share a camera and the next range starts at
            // 2.
            for (end = first + 1; end < steps.Count && LookAlike(end - 1, end) && SeesAll(first, end + 1); end++) { }
            if (end == first + 1) continue;
            var mean = MeanOf(cameras.AsSpan(first..end));
            foreach (var camera in cameras[first..end])
                if (extraView is null || camera.IsExtraView) mean.ApplyTo(camera);
        }
        eye.Object.Destroy();

        // The limit allows about 0.16 degrees between neighbours. A step without new bricks cannot
        // join a range, only start one.
        bool LookAlike(int one, int other) => steps[one].Parent == steps[other].Parent && cameras[other].InBricks.Count > 0
            && steps[one].MainView.CameraData is { Orthographic: false } && steps[other].MainView.CameraData is { Orthographic: false }
            && Quaternion.Dot(cameras[one].Rotation, cameras[other].Rotation) > 0.999999f;

        bool SeesAll(int from, int to)
        {
            var mean = MeanOf(cameras.AsSpan(from..to));
            (eye.Place.Position, eye.Place.Rotation, eye.FieldOfView) = (mean.Position, mean.Rotation, mean.Fov);
            for (var i = from; i < to; i++)
            {
                // Visibility is tested with the bricks in their exploded places, and the
                // explosions are reverted before either return.
                explosions.SetTemporaryExplosions(steps[i].MainView, ExplosionMask.All);
                var isSeen = cameras[i].InBricks.All(IsSeen);
                explosions.RevertTemporaryExplosions();
                if (!isSeen) return false;
            }
            return true;
        }

        bool IsSeen(SceneBrick brick)
        {
            brick.CalculateBounds(includeSkin: true);
            return Utils.GetBoundsCorners(brick.GetBrickBounds())
                .All(corner => eye.WorldToViewport(corner) is { X: >= 0 and <= 1, Y: >= 0 and <= 1 });
        }
    }

    private static Mean MeanOf(ReadOnlySpan<StepCameraData> cameras)
    {
        // The sum starts from an all-zero quaternion, as the identity would pull the mean towards
        // itself.
        var sum = new Mean(default, default, default, 0, 0);
        foreach (var one in cameras)
            sum = new(sum.Target + one.Target, sum.RotationPoint + one.RotationPoint, sum.Rotation + one.Rotation, sum.Fov + one.Fov,
                sum.Distance + one.FocusPointDistance);
        var count = cameras.Length;
        return new(sum.Target / count, sum.RotationPoint / count, Quaternion.Normalize(sum.Rotation), sum.Fov / count,
            sum.Distance / count);
    }

    private readonly record struct Mean(Vector3 Target, Vector3 RotationPoint, Quaternion Rotation, float Fov, float Distance)
    {
        /// <summary>
        /// Derived rather than averaged, so that the camera looks exactly at the mean target:
        /// target (0, 0, 10), no rotation and distance 4 give (0, 0, 6).
        /// </summary>
        public Vector3 Position => Target - Vector3.Transform(Vector3.UnitZ, Rotation) * Distance;

        public void ApplyTo(StepCameraData camera)
        {
            camera.Target = Target;
            camera.RotationPoint = RotationPoint;
            camera.Rotation = Rotation;
            camera.Fov = Fov;
            camera.FocusPointDistance = Distance;
            camera.Position = Position;
        }
    }
}
