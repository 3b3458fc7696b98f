using System.Numerics;
using DesignSystem.Tokens;
using Engine.Devices;
using Engine.Objects;
using Engine.Pictures;
using Engine.Storage;
using Engine.ThreeD;
using InstructionsPlatform.Bricks;
using InstructionsPlatform.Snapshots;
using InstructionsPlatform.Steps;
using InstructionsPlatform.Tests.Loading;
using InstructionsPlatform.Timeline;
using ModelToolkit.BrickSprites;
using ModelToolkit.Model;
using ModelToolkit.Providers;
using ModelToolkit.Queries;
using RenderingCore.Cameras;

namespace InstructionsPlatform.Tests.Snapshots;

public sealed class PictureTests : LoadingTest
{
    private readonly ZRPCamera camera;
    private readonly TimelineContext timeline;
    private readonly QbxfStep step;
    private readonly ImageService images;

    public PictureTests()
    {
        camera = OpenEye();
        using var manager = Manager(LoadMethod.STREAMING_ASSETS);
        var (set, path) = Await(LoadSet(manager, "81201"));
        timeline = TimelineDataBuilderDirector.CreateTimelineContext(TimelineBuilderConfiguration.For(set.SkuInfo.SubModels[0], path))!;
        images = new(camera, timeline.ExplosionsManager);

        step = timeline.TimelineData.Steps.First(one => one.SubBuilds.Count > 0 && one.MainView.Explosions.Any(ExplodeExtension.HasArrows));
        foreach (var brick in step.MainView.ActiveBricks) brick.SetVisibility(SceneBrickVisibility.Visible, force: false);
        timeline.ExplosionsManager.SetExplosions(step.MainView);
        timeline.ExplosionsManager.ApplyExplosions(ExplosionMask.All);
        timeline.ExplosionsManager.SetArrowsVisibility(true);
    }

    [Fact]
    public void Every_picture_shows_something_and_leaves_the_view_as_it_was()
    {
        var before = Scene();
        var brick = step.MainView.ActiveBricks[0];
        var clear = SnapshotSettings.Default with
        {
            ClearBackground = true,
            OverrideTextureSize = (80, 50),
            OverrideExplosionMask = ExplosionMask.All,
        };
        Look(() => images.GetBrickSnapshot(brick, null, (80, 50)));
        Look(() => images.GetConflictingElementSnapshot(brick, null, 1, (80, 50)).Picture);
        Look(() => images.GetAlignmentElementSnapshot(brick, null, 1, (80, 50)).Picture);
        Look(() => images.GetStepSnapshot(step, null, clear));
        Look(() => images.GetStepSnapshot(step, null, clear with { RecalculateFitting = false, OverrideExplosionMask = null }));
        Look(() => images.GetSubBuildSnapshot(step.SubBuilds[0], null, clear));
        Look(() => images.GetBrickGroupBatchSnapshot([.. Parts(), Built()], step, step.MainView, null, true).RenderTexture);
        // No texture can have this size: drawing fails after the scene has been prepared.
        Assert.ThrowsAny<ArgumentException>(() => images.GetStepSnapshot(step, null, clear with { OverrideTextureSize = (1 << 20, 1) }));
        Assert.Equal(before, Scene());
        Assert.Throws<NotSupportedException>(() => images.GetBrickGroupBatchSnapshot([.. Parts(), Built()], step, step.MainView, null, true,
            static _ => throw new NotSupportedException()));
        Assert.Equal(before, Scene());

        void Look(Func<RenderTarget> take)
        {
            var seen = take().ToTexture();
            var covered = Enumerable.Range(0, seen.Width * seen.Height).Count(at => seen[at % seen.Width, at / seen.Width].A > 0.9f);
            Assert.InRange(covered, seen.Width * seen.Height / 100, seen.Width * seen.Height * 99 / 100 + 1);
            Assert.Equal(before, Scene());
        }
    }

    [Fact]
    public void A_sprite_that_fails_leaves_the_step_as_it_was()
    {
        var before = Scene();
        var sheet = new BrickSpriteServiceZorv();
        sheet.Reset();
        sheet.SetExplosionsSource(timeline.ExplosionsManager);
        var sprite = new BrickSpriteData { specificData = new BuiltThing(step.SubBuilds[0].LastBiStep!.MainView) };
        sprite.SetBricks(step.SubBuilds[0].LastBiStep!.MainView.ActiveBricks, processBricks: false);
        sheet.AddItem(sprite);
        Assert.Equal(1, sheet.ComputeViewports(200, 100, 5, 5));
        Assert.Equal(before, Scene());
        var own = new SceneObject("Camera of the sheet").Add<Camera>();
        Assert.Throws<NotSupportedException>(() => sheet.RenderSprites(own, default, new(200, 100), false, 0,
            static (_, _) => throw new NotSupportedException(), clearFullRT: true));
        Assert.Equal(before, Scene());
    }

    [Fact]
    public void Parts_lie_side_by_side_in_one_size_and_keep_it_while_they_turn()
    {
        var parts = Parts();
        var all = images.GetBrickGroupBatchSnapshot(parts, step, step.MainView, null, true);
        AssertApart(all);
        Assert.Equal(parts.ToHashSet(), all.SnapshotObjectEntries.Select(one => one.Data).ToHashSet());

        foreach (var part in parts) part.Rotation = new(0, 180);
        var turned = images.GetBrickGroupBatchSnapshot(parts, step, step.MainView, all.OrthoSize, false);
        Assert.Same(all.RenderTexture, turned.RenderTexture);
        Assert.Equal(all.OrthoSize, turned.OrthoSize);

        // A size with too little room for all parts is replaced by a larger one.
        var tight = images.GetBrickGroupBatchSnapshot(parts, step, step.MainView, all.OrthoSize / 8, false);
        Assert.True(tight.OrthoSize > all.OrthoSize / 8);
        AssertApart(tight);
    }

    [Fact]
    public void What_is_built_looks_the_same_while_its_bricks_fly_and_fade_and_the_view_becomes_flat()
    {
        var built = Built();
        var before = Pictures();
        camera.LocalCamera.Projection = Camera.Orthographic(400, 300, 0.3f, 1000);
        built.Bricks[0].Place.Position += new Vector3(1, 5, 2);
        built.Bricks[^1].SetVisibility(SceneBrickVisibility.Ghosted, force: false);
        var scene = Scene();
        Assert.Equal(before, Pictures());
        Assert.Equal(scene, Scene());

        Pixel[] Pictures() =>
        [
            .. images.GetBrickGroupBatchSnapshot([.. Parts(), built], step, step.MainView, null, true).RenderTexture.ToTexture().Pixels(),
            .. images.GetSubBuildSnapshot(step.SubBuilds[0], null, SnapshotSettings.Default with
            {
                ClearBackground = true,
                OverrideExplosionMask = ExplosionMask.All,
                OverrideTextureSize = (80, 50),
            }).ToTexture().Pixels(),
        ];
    }

    [Fact]
    public void Parts_are_drawn_no_finer_than_they_are_shown_and_can_be_written_to_a_file()
    {
        IReadOnlyList<Vector2> sizes = [];
        var parts = Parts();
        var batch = new BrickGroupBatchSnapshotController(camera, camera.LocalCamera, null);
        var made = batch.TakeGroupBatchSnapshot(parts, step, null, null, all => (sizes = [.. all], 10).Item2);
        Assert.All(made.SnapshotObjectEntries,
            one => Assert.InRange(Vector2.Distance(sizes[Array.IndexOf(parts, one.Data)] * 10,
                new(one.ScreenRect.Z, one.ScreenRect.W)), 0, 0.01f));

        var file = Path.Combine(Folders.User, "new", "parts.png");
        batch.SaveResult(file);
        var written = Texture.FromFile(File.ReadAllBytes(file))!;
        var field = made.SnapshotObjectEntries[^1].ScreenRect;
        Assert.Equal(1, written[(int)(field.X + field.Z / 2), (int)(field.Y + field.W / 2)].R);
        Assert.Equal(0, written[written.Width - 1, written.Height - 1].A);
    }

    [Fact]
    public void Parts_are_drawn_finer_on_a_dense_screen()
    {
        var usual = Height();
        Device.Choose(DeviceModel.Tablet, density: 2);
        Assert.True(Height() > usual);

        int Height() => images.GetBrickGroupBatchSnapshot(Parts()[..1], step, null, null, true).RenderTexture.Height;
    }

    [Fact]
    public void No_part_is_lost_on_its_pale_card()
    {
        var made = images.GetBrickGroupBatchSnapshot(Parts(), step, step.MainView, null, true);
        var seen = made.RenderTexture.ToTexture();
        foreach (var (part, rect, _) in made.SnapshotObjectEntries)
        {
            var (x, y) = ((int)(rect.X + rect.Z / 2), (int)(rect.Y + rect.W));
            while (seen[x, y].A < 0.99f) y--;
            var rim = seen[x, y];
            Assert.True(Vector3.Distance(new(rim.R, rim.G, rim.B), new(Colors.Gray50.R)) > 0.1f, $"{part.Bricks[0].Name} ends in {rim}.");
        }
    }

    [Theory]
    [InlineData("100x100 100x100 100x100 100x100 100x100", 400, 300, 3, 2, 1.3)]
    [InlineData("100x100", 400, 300, 1, 1, 2.95)]
    [InlineData("200x20 200x20 200x20", 205, 400, 1, 3, 1.025)]
    [InlineData("100x100 100x100", 3, 4, 0, 0, 0)]
    public void The_grid_is_the_one_with_the_largest_pictures(string sizes, float wide, float high, int columns, int rows, float scale)
    {
        var items = sizes.Split(' ').Select(size => size.Split('x'))
            .Select(size => new Vector2(float.Parse(size[0]), float.Parse(size[1]))).ToArray();
        var found = CombineGridSolver.Solve(items, spacing: new(5), padding: new(0, 5), new(wide, high));
        Assert.Equal((columns, rows), (found?.BestGridVariant.ColumnWidths.Length ?? 0, found?.BestGridVariant.RowHeights.Length ?? 0));
        Assert.Equal(scale, found?.SolutionScale ?? 0, 3);
    }

    private BatchBrickEntry[] Parts() => [.. timeline.TimelineData.SceneBricksList.DistinctBy(SceneBrickExtensions.GetGroupKey)
        .Select(brick => new BatchBrickEntry(null, [brick],
            brick.IsStickerBrick ? ElementOverviewGroupType.Sticker : ElementOverviewGroupType.SingleBrick))];

    private BatchBrickEntry Built() => new(null, step.SubBuilds[0].LastBiStep!.MainView.ActiveBricks, ElementOverviewGroupType.SimpleBuild);

    private static void AssertApart(BrickGroupBatchSnapshotResult result)
    {
        var all = result.SnapshotObjectEntries.Select(one => one.ScreenRect).ToArray();
        Assert.All(all,
            one => Assert.True(one is { X: >= 0, Y: >= 0, Z: > 0, W: > 0 } && one.X + one.Z <= result.RenderTexture.Width
                && one.Y + one.W <= result.RenderTexture.Height, $"{one} is not inside."));
        foreach (var (i, one) in all.Index())
            foreach (var other in all.Skip(i + 1))
                Assert.False(one.X < other.X + other.Z && other.X < one.X + one.Z && one.Y < other.Y + other.W && other.Y < one.Y + one.W,
                    $"{one} covers {other}.");
    }

    private sealed class BuiltThing(ViewInfo view) : IBrickSpriteSpecificDataZorv
    {
        public bool IsAssembly => true;
        public ViewInfo ActualView => view;
        public void PreprocessBrick(IExplosionsManager? explosions) => explosions?.SetTemporaryExplosions(view, ExplosionMask.NoArrows);
        public void PostprocessBrick(IExplosionsManager? explosions) => explosions?.RevertTemporaryExplosions();
    }

    /// <summary>The visible state of the scene: each object's layer, place and activity, and the camera.</summary>
    private List<object> Scene()
    {
        var eye = camera.LocalCamera;
        var seen = new List<object>
        {
            eye.Projection,
            eye.Clear,
            eye.Viewport,
            eye.Target?.Name ?? "the screen",
            camera.CameraType,
            camera.Place.Position,
            camera.Place.Rotation,
        };
        Add(timeline.TimelineData.BricksRoot!);
        return seen;

        void Add(SceneObject at)
        {
            seen.Add((at.Name, at.Layer, at.Active, at.Place.LocalPosition, at.Place.LocalRotation, at.Place.LocalScale));
            foreach (var child in at.Children) Add(child);
        }
    }
}
