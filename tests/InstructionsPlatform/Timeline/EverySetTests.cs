using System.Numerics;
using Engine.Devices;
using Engine.Objects;
using Engine.ThreeD;
using InstructionsLibrary.Bricks;
using InstructionsLibrary.Geometry;
using InstructionsLibrary.Instructions;
using InstructionsPlatform.Bricks;
using InstructionsPlatform.Loading;
using InstructionsPlatform.Moments.Copies;
using InstructionsPlatform.Navigation;
using InstructionsPlatform.PartsPanel;
using InstructionsPlatform.Steps;
using InstructionsPlatform.Tests.Loading;
using InstructionsPlatform.Timeline;
using ModelToolkit.Model;
using ModelToolkit.Providers;
using ModelToolkit.Queries;
using ModelToolkit.Utilities;

namespace InstructionsPlatform.Tests.Timeline;

public sealed class EverySetTests : LoadingTest
{
    /// <summary>The distance at which a camera counts as being as near as it may be, in centimetres.</summary>
    private const float Nearest = 21;

    [Theory]
    [MemberData(nameof(Sets))]
    public void Each_step_shows_exactly_the_bricks_that_the_file_says(string id)
    {
        using var manager = Manager(LoadMethod.STREAMING_ASSETS);
        var set = Await(Load(manager, id));
        foreach (var subModel in set.SkuInfo.SubModels)
            foreach (var name in subModel.Paths.Select(path => path.Name).Append(SubBuildLoader.MODULAR_PATH_NAME))
            {
                var path = Await(set.GetSubBuildLoader(subModel).LoadSubBuild(name, null, default));
                var timeline = TimelineDataBuilderDirector.CreateTimelineContext(TimelineBuilderConfiguration.For(subModel, path))!;
                Assert.All(timeline.TimelineData.SceneBricksList, brick => Assert.True(brick.IsHidden));
                Assert.NotEmpty(timeline.TimelineData.Steps);
                foreach (var step in timeline.TimelineData.Steps)
                {
                    Assert.Equal(IdsOf(ExpectedAt(step.Step, path.VisibilityRanges)),
                        IdsOf(step.MainView.ActiveBricks.Select(brick => brick.Brick)));
                    Assert.Empty(step.MainView.ActiveBricks.Intersect(step.MainView.InactiveBricks));
                    AssertIsSeen(step);
                    Assert.Equal(step.HasClickIcon, step.ClickConnections.Count > 0);
                    // The enlarged view shows the bricks as large as before.
                    if (step.HasCustomization)
                        Assert.All(step.ExtraViews,
                            way => Assert.InRange(way.EnlargedCameraData!.FocusPointDistance
                                / step.MainView.EnlargedCameraData!.FocusPointDistance, 0.97f, 1.03f));
                }
                AssertExplosionsEnd(timeline);
                timeline.Cleanup();
            }
    }

    [Theory]
    [MemberData(nameof(Sets))]
    public void Each_step_fills_its_place_beside_the_panels(string id)
    {
        CheckPlace(id, "tablet");
        CheckPlace(id, "phone");
    }

    private void CheckPlace(string id, string device)
    {
        Device.Choose(DeviceModel.ByName(device)!);
        using var manager = Manager(LoadMethod.STREAMING_ASSETS);
        var (set, path) = Await(LoadSet(manager, id));
        var timeline = TimelineDataBuilderDirector.CreateTimelineContext(
            TimelineBuilderConfiguration.For(set.SkuInfo.SubModels[0], path) with
            {
                CameraProcessorPadding = new(ElementOverviewPresentation.GetCameraPadding(),
                    StepNavigationPresentation.GetCameraPadding(ProgressVisuals.ProgressSlider), 0,
                    MultiBuildPreviewPresentation.GetCameraPadding()),
            })!;
        var filledTogether = new Dictionary<Box, float>();
        foreach (var step in timeline.TimelineData.Steps)
        {
            AssertIsSeen(step);
            // Only the smallest models are as near as a camera may be, and still small.
            if (step.HasClickIcon || step.MainView.Explosions.Count > 0 || step.MainView.CameraData!.Orthographic) continue;
            var (low, high, nearest) = SizeOf(step.MainView);
            if (nearest < Nearest) continue;
            var panels = timeline.StepCameraProcessor.Padding;
            var bar = step.FindParentMultiBuild() is null ? 0 : panels.W; // shows the count of copies
            var part = (high - low) / (Vector2.One - FreeFrom(panels) - new Vector2(0, bar / Device.Pixels.Y));
            var filled = MathF.Max(part.X, part.Y);
            Assert.True(filled > 0.6f, $"{step.Name} fills only {filled} on a {device}.");
            var box = step.MainView.CameraFittings!.Preferred;
            filledTogether[box] = MathF.Max(filledTogether.GetValueOrDefault(box), filled);
        }
        // Steps share a camera while the model grows. No room is kept for what comes after them.
        Assert.All(filledTogether.Values, static filled => Assert.True(filled > 0.74f, $"Steps fill only {filled}."));
        foreach (var step in timeline.TimelineData.Steps.Where(static step =>
            step.MainView.CameraData!.Orthographic && !step.HasAlignmentValidation))
        {
            AssertIsBeside(timeline.StepCameraProcessor.Padding, step.MainView.CameraData!);
            var built = BoundsUtils.GetBounds(step.MainView.ActiveBricks, BoundsUtils.BoundType.MeshBounds);
            // The camera looks from above and turns around the model's middle.
            Assert.InRange(step.MainView.CameraData!.RotationPoint.Y, built.Center.Y - 0.1f, built.Center.Y + 0.1f);
        }
        AssertFillsItsPlace(timeline.TimelineData.Steps[..^1].Where(static step => !step.HasClickIcon)
            .MaxBy(static step => step.MainView.ActiveBricks.Count)!.MainView, timeline.StepCameraProcessor.Padding);
        var way = TimelineFactory.CreateInstructionTimeline(timeline.TimelineData.RootSubBuild, new(null, "Model", TimelineType.Deep),
            timeline.TimelineData, timeline.StepCameraProcessor).Timeline;
        // The last step shows the finished model as large as possible.
        if (way[^1] is CustomBiStep { MainView: var whole }) AssertFillsItsPlace(whole, timeline.StepCameraProcessor.Padding);
        timeline.Cleanup();
    }

    /// <summary>
    /// Checks that the middle of the step's new bricks is on the screen, in front of the camera, and large enough to be seen.
    /// </summary>
    private static void AssertIsSeen(QbxfStep step)
    {
        foreach (var data in new[] { step.MainView.CameraData!, step.MainView.EnlargedCameraData! })
        {
            var eye = new SceneObject("Eye").Add<Camera>(camera =>
            {
                camera.FieldOfView = data.Fov;
                camera.Aspect = Device.Pixels.X / Device.Pixels.Y;
                camera.IsOrthographic = data.Orthographic;
                camera.HalfHeight = data.OrthographicSize;
            });
            (eye.Place.Position, eye.Place.Rotation) = (data.Position, data.Rotation);
            foreach (var brick in step.Bricks.Concat(step.BricksInSubBuilds).Where(step.MainView.ActiveBricks.Contains))
            {
                var at = eye.WorldToViewport(brick.GetBrickBounds().Center);
                Assert.True(at is { X: > 0 and < 1, Y: > 0 and < 1, Z: > 0 }, $"{step.Name}: {brick.Name} is at {at}.");
            }
            var standing = Utils.GetBoundsCorners(BoundsUtils.GetBounds(step.MainView.ActiveBricks, BoundsUtils.BoundType.MeshBounds))
                .Select(corner => eye.WorldToViewport(corner)).ToArray();
            var largest = MathF.Max(standing.Max(static at => at.X) - standing.Min(static at => at.X),
                standing.Max(static at => at.Y) - standing.Min(static at => at.Y));
            Assert.True(largest > 0.19f, $"{step.Name} is too small: {largest}.");
            eye.Object.DestroyNow();
        }
    }

    private static void AssertIsBeside(Vector4 panels, StepCameraData data)
    {
        var eye = new SceneObject("Eye").Add<Camera>(camera =>
        {
            camera.Aspect = Device.Pixels.X / Device.Pixels.Y;
            camera.IsOrthographic = true;
            camera.HalfHeight = data.OrthographicSize;
        });
        (eye.Place.Position, eye.Place.Rotation) = (data.Position, data.Rotation);
        Assert.All(data.ActualFitting.Corners.Select(corner => eye.WorldToViewport(corner)),
            at => Assert.True(at.X * Device.Pixels.X > panels.X && at.Y * Device.Pixels.Y > panels.Y && at.X < 1 && at.Y < 1,
                $"A corner is at {at}."));
        eye.Object.DestroyNow();
    }

    /// <summary>Checks that the nearly finished model fills the space between the panels, except for a small margin.</summary>
    private static void AssertFillsItsPlace(ViewInfo view, Vector4 panels)
    {
        if (view.Explosions.Count > 0) return;
        var (low, high, _) = SizeOf(view);
        var free = FreeFrom(panels);
        Assert.True(low.X > free.X && low.Y > free.Y && high.X < 1 && high.Y < 1, $"{view.Name} reaches from {low} to {high}.");
        var filled = (high - low) / (Vector2.One - free);
        Assert.True(MathF.Max(filled.X, filled.Y) > 0.75f, $"{view.Name} fills only {filled}.");
    }

    private static Vector2 FreeFrom(Vector4 panels) => new Vector2(panels.X, panels.Y) / Device.Pixels;

    /// <summary>Returns the part of the screen that the view's bricks cover, and the distance of the nearest one.</summary>
    private static (Vector2 Low, Vector2 High, float Nearest) SizeOf(ViewInfo view)
    {
        var eye = new SceneObject("Eye").Add<Camera>(camera =>
        {
            camera.FieldOfView = view.CameraData!.Fov;
            camera.Aspect = Device.Pixels.X / Device.Pixels.Y;
        });
        (eye.Place.Position, eye.Place.Rotation) = (view.CameraData!.Position, view.CameraData.Rotation);
        Vector3[] seen = [.. view.ActiveBricks.SelectMany(brick => Utils.GetBoundsCorners(brick.GetBrickBounds()))
            .Select(corner => eye.WorldToViewport(corner))];
        eye.Object.DestroyNow();
        var (low, high) = (seen.Aggregate(Vector3.Min), seen.Aggregate(Vector3.Max));
        return (new(low.X, low.Y), new(high.X, high.Y), low.Z);
    }

    /// <summary>Checks that each part ends in its place, however often the steps are repeated.</summary>
    private static void AssertExplosionsEnd(TimelineContext timeline)
    {
        var parts = timeline.TimelineData.Parts.ToArray();
        var before = parts.Select(part => (part.Place.Position, part.Place.Rotation)).ToArray();
        foreach (var step in timeline.TimelineData.Steps.Where(step => step.MainView.Explosions.Count > 0))
        {
            timeline.ExplosionsManager.SetExplosions(step.MainView);
            timeline.ExplosionsManager.ApplyExplosions(ExplosionMask.All);
            Assert.Contains(parts.Index(), part => Vector3.Distance(part.Item.Place.Position, before[part.Index].Position) > 0.5f);
            timeline.ExplosionsManager.RevertExplosions(ExplosionMask.All);
            Assert.Equal(before, parts.Select(part => (part.Place.Position, part.Place.Rotation)));
        }
    }

    /// <summary>
    /// The visible bricks by the file alone: all that the sub-build has so far, without those hidden by a range, changed by the
    /// view.
    /// </summary>
    private static HashSet<Brick> ExpectedAt(Step step, IReadOnlyList<VisibilityRange> ranges)
    {
        var bricks = step.Parent.Steps.TakeWhile(one => one != step).Append(step).SelectMany(StepExtensions.GetBricks).ToHashSet();
        foreach (var range in ranges)
            if (range.StartStep?.ChronologicalIndex <= step.ChronologicalIndex
                && !(range.EndStep?.ChronologicalIndex <= step.ChronologicalIndex)) bricks.ExceptWith(range.Bricks);
        var view = step.RealSizeViews is [var first, ..] ? first.View : step.View;
        bricks.UnionWith(view.AddedBricks?.Select(added => added.Brick) ?? []);
        bricks.ExceptWith(view.RemovedBricks?.Select(removed => removed.Brick) ?? []);
        bricks.ExceptWith(view.GhostedBricks?.Select(ghosted => ghosted.Brick) ?? []);
        return bricks;
    }

    private static IEnumerable<string?> IdsOf(IEnumerable<Brick> bricks) => bricks.Select(brick => brick.PersistentId).Order();

    private static async Task<SkuAssetAccessor> Load(BiLoadManager manager, string id) =>
        await (await manager.GetSkuLoader(new(id), default)).Load(null, default);
}
