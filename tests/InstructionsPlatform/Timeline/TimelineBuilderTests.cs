using Engine.Time;
using InstructionsLibrary.Instructions;
using InstructionsPlatform.Bricks;
using InstructionsPlatform.Loading;
using InstructionsPlatform.Sets;
using InstructionsPlatform.Steps;
using InstructionsPlatform.Tests.Loading;
using InstructionsPlatform.Timeline;
using ModelToolkit.Model;
using ModelToolkit.Providers;
using ModelToolkit.Queries;
using static InstructionsLibrary.Instructions.VisibilityRange;

namespace InstructionsPlatform.Tests.Timeline;

/// <summary>Builds timelines of a packaged set, to whose data tests add what its file lacks.</summary>
public sealed class TimelineBuilderTests : LoadingTest
{
    private readonly BiLoadManager manager;
    private readonly TimelineBuilderConfiguration plain;

    public TimelineBuilderTests()
    {
        manager = Manager(LoadMethod.STREAMING_ASSETS);
        var (set, path) = Await(LoadSet(manager, "81301"));
        plain = TimelineBuilderConfiguration.For(set.SkuInfo.SubModels[0], path);
    }

    public override void Dispose()
    {
        manager.Dispose();
        base.Dispose();
    }

    [Theory]
    [InlineData(VisibilityState.Hidden, 1, 3, "+--++")]
    [InlineData(VisibilityState.Out, 1, 3, "+--o+")]
    [InlineData(VisibilityState.Out, 2, null, "++---")]
    public void A_range_takes_bricks_away_and_brings_them_back(VisibilityState state, int from, int? to, string expected)
    {
        var steps = plain.SubBuildDraft.SubBuild.Steps;
        var brick = steps.SelectMany(step => step.InBricks).First().Brick;
        var first = steps.FindIndex(step => step.InBricks.Exists(inBrick => inBrick.Brick == brick));
        var timeline = Build(plain with
        {
            VisibilityRange = [new()
            {
                State = state,
                StartStep = steps[first + from],
                EndStep = to is { } end ? steps[first + end] : null,
                Bricks = [brick],
            }],
        });
        var shown = timeline.RootSubBuild.Steps.Skip(first).Take(5).Select(step =>
            step.ExtraBricks.Any(extra => extra.Brick == brick) ? 'o'
                : step.MainView.ActiveBricks.Exists(active => active.Brick == brick) ? '+'
                : '-');
        Assert.Equal(expected, string.Concat(shown));
        Assert.All(timeline.Steps, step =>
            Assert.DoesNotContain(step.MainView.InactiveBricks, later => later.Brick == brick && step.DisabledBricks.Contains(later)));
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void A_path_opens_whichever_view_alone_bends_a_part(bool opens)
    {
        var (set, _) = Await(LoadSet(manager, "81201"));
        var model = set.SkuInfo.SubModels[0];
        var step = model.BuildingInstruction!.ChronologicalSteps.First(static one =>
            one.EndOnHighViews.Exists(static end => end.View.Explosions.Exists(ExplodeExtension.HasVariants)));
        var view = step.EndOnHighViews[0].View;
        step.EndOnHighViews.Clear();
        if (opens) step.Parent.StartImageViews.Add(new() { Parent = step.Parent, View = view });
        else step.RealSizeViews.Add(new() { Parent = step, View = view });
        var path = Await(set.GetSubBuildLoader(model).LoadSubBuild(model.Paths[0].Name, null, default));
        Assert.NotEmpty(Build(TimelineBuilderConfiguration.For(model, path)).Steps);
    }

    [Fact]
    public void A_path_opens_although_another_one_has_a_copy_of_its_sub_build()
    {
        var (set, _) = Await(LoadSet(manager, "81303"));
        var model = set.SkuInfo.SubModels[0];
        var (own, other) = (SubBuildLoader.Find(model, "Moon Tower")!, SubBuildLoader.Find(model, "Bell Tower")!);
        var master = own.Steps.SelectMany(static step => step.SubBuilds).First();
        var step = other.GetSubBuildSteps().First(step => step.InBricks.Count > 0 && !step.GetBricks().Intersect(own.GetBricks()).Any());
        var copy = new MultiBuild { Parent = step, Master = master };
        copy.Bricks.Add(step.InBricks[0].Brick);
        copy.BrickMap.Add(step.InBricks[0].Brick, master.GetBricks()[0]);
        step.MultiBuilds.Add(copy);
        master.MultiBuilds.Add(copy);
        var path = Await(set.GetSubBuildLoader(model).LoadSubBuild("Moon Tower", null, default));
        Assert.Contains(Build(TimelineBuilderConfiguration.For(model, path)).Steps, built =>
            built.ActualBricksInMultiBuilds.Any(brick => brick.Brick == copy.Bricks[0]));
    }

    [Fact]
    public void A_brick_is_told_apart_from_those_that_come_later_out_of_its_bag()
    {
        var steps = Build(plain).Steps;
        var (step, brick, later) = (
            from one in steps
            from own in one.Bricks
            from other in steps.Where(after => after.ChronologicalIndex > one.ChronologicalIndex).SelectMany(after => after.Bricks)
            where other.Bag == own.Bag && other.Id != own.Id && other.Brick.HasSimilarColorWith(own.Brick)
                && !one.Bricks.Any(same => same.Id == other.Id)
            select (one, own, other)).First();
        var elements = new ElementsData
        {
            ConflictingElements = new()
            {
                Configurations = [
                new() { Id = "default", Conflicts = [new() { Id = brick.Id, Bricks = [new() { Id = later.Id }] }] }]
            },
            SpecialElements = new() { SpecialElementsList = [new() { DesignId = brick.Id, VideoUrl = "film" }] },
        };
        var (name, id, otherId) = (step.Name, brick.Id, later.Id);

        var warned = Build(plain with { AdditionalBrickData = elements }).Steps.First(one => one.Name == name);
        Assert.Equal([otherId], warned.BrickConflicts[id].Select(info => $"{info.Brick.Design.Id}"));
        Assert.Equal("film", warned.SpecialElements[id].VideoUrl);

        var apart = plain.BagMapping.ToDictionary(one => one.Key, one => $"{one.Key.Design.Id}" == otherId ? null : one.Value);
        Assert.All(Build(plain with { AdditionalBrickData = elements, BagMapping = apart }).Steps, one => Assert.Empty(one.BrickConflicts));
        Assert.Contains(Build(plain with
        {
            AdditionalBrickData = elements,
            BagMapping = apart,
            BypassFiltersForBrickConflicts = true,
        }).Steps, one => one.BrickConflicts.Count > 0);
    }

    [Fact]
    public void A_warning_stays_in_a_step_that_needs_the_other_shape_in_another_colour()
    {
        var (set, path) = Await(LoadSet(manager, "81201"));
        var all = TimelineBuilderConfiguration.For(set.SkuInfo.SubModels[0], path) with { BypassFiltersForBrickConflicts = true };
        var steps = Build(all).Steps;
        var (step, brick, other) = (
            from one in steps
            from own in one.Bricks
            from beside in one.Bricks
            where beside.Id != own.Id
                && !one.Bricks.Any(same => same.Id == beside.Id && same.Brick.HasSimilarColorWith(own.Brick))
                && steps.Any(later => later.Bricks.Any(same => same.Id == beside.Id && same.Brick.HasSimilarColorWith(own.Brick)))
            select (one, own, beside)).First();
        var elements = new ElementsData
        {
            ConflictingElements = new()
            {
                Configurations = [
                new() { Id = "default", Conflicts = [new() { Id = brick.Id, Bricks = [new() { Id = other.Id }] }] }]
            },
        };
        var (name, key) = (step.Name, brick.GetGroupKey());
        var warned = Build(all with { AdditionalBrickData = elements }).Steps.First(one => one.Name == name);
        Assert.True(warned.HasConflictingBrick(warned.Bricks.First(one => one.GetGroupKey() == key)));
    }

    [Fact]
    public void Bricks_that_only_come_back_are_no_parts_of_a_step()
    {
        var (set, path) = Await(LoadSet(manager, "81202"));
        var step = Build(TimelineBuilderConfiguration.For(set.SkuInfo.SubModels[0], path)).Steps
            .First(static one => one is { Bricks.Count: 0, SubBuilds.Count: 0, ExtraBricks.Count: > 0 });
        Assert.Equal((0, false), (step.EopBricks.Count, step.HasEopContent));
    }

    [Theory]
    [InlineData("81501", "North Quay", "1 2 3 4")]
    [InlineData("81501", "South Quay", "5 6 7 8 9")]
    [InlineData("81501", "Canal Town", "")]
    [InlineData("81303", "Moon Tower", "4")]
    [InlineData("81303", "Bell Tower", "5")]
    public void A_path_opens_no_bag_whose_bricks_an_earlier_path_has_used(string id, string name, string expected)
    {
        var (set, _) = Await(LoadSet(manager, id));
        var subModel = set.SkuInfo.SubModels[0];
        var path = Await(set.GetSubBuildLoader(subModel).LoadSubBuild(name, null, default));
        var bags = Build(TimelineBuilderConfiguration.For(subModel, path)).Steps.SelectMany(step => step.Bags).Distinct().Order();
        Assert.Equal(expected, string.Join(' ', bags));
    }

    [Fact]
    public void Two_bags_with_one_number_are_opened_as_one()
    {
        var (set, _) = Await(LoadSet(manager, "81501"));
        var subModel = set.SkuInfo.SubModels[0];
        var bags = subModel.BuildingExperience.GetBags();
        var (kept, renamed) = (bags.Single(static bag => bag.Number == 5), bags.Single(static bag => bag.Number == 6));
        renamed.Number = kept.Number;
        var path = Await(set.GetSubBuildLoader(subModel).LoadSubBuild("South Quay", null, default));
        Assert.Equal(Math.Min(100, kept.Bricks.Count + renamed.Bricks.Count), path.SubBuildDraft.BagBricksMap[5].Count);
        Assert.Equal([5, 7, 8, 9],
            Build(TimelineBuilderConfiguration.For(subModel, path)).Steps.SelectMany(static step => step.Bags).Distinct().Order());
    }

    [Fact]
    public void Without_bags_no_step_and_no_brick_speaks_of_them()
    {
        Assert.Equal([1, 2, 3], Build(plain).Steps.SelectMany(step => step.Bags).Distinct().Order());
        var timeline = Build(plain with { DisableBags = true });
        Assert.All(timeline.Steps, step => Assert.Empty(step.Bags));
        Assert.DoesNotContain(timeline.SceneBricksList, brick => brick.IsLooseBrick);
    }

    [Fact]
    public void The_camera_can_rest_while_steps_look_from_one_side()
    {
        var (set, path) = Await(LoadSet(manager, "81201"));
        // this file shares cameras by itself
        foreach (var step in StepsOf(path.SubBuildDraft.SubBuild)) step.View.InternalCameraRangeFitting = null;
        var moves = CountMoves();
        var rests = CountMoves(simulate: true);
        Assert.InRange(rests, 1, moves - 1);

        int CountMoves(bool simulate = false)
        {
            var cameras = Build(TimelineBuilderConfiguration.For(set.SkuInfo.SubModels[0],
                path) with
            { SimulateRangeFittings = simulate }).Steps.Select(step => step.MainView.CameraData!).ToArray();
            return cameras.Zip(cameras.Skip(1)).Count(pair => pair.First.WillMove(pair.Second));
        }

        static IEnumerable<Step> StepsOf(SubBuild subBuild) =>
            subBuild.Steps.SelectMany(static step => step.SubBuilds.SelectMany(StepsOf).Append(step));
    }

    [Fact]
    public void Another_view_is_taken_apart_for_a_moment_only()
    {
        var context = TimelineDataBuilderDirector.CreateTimelineContext(plain)!;
        var (explosions, parts) = (context.ExplosionsManager, context.TimelineData.Parts.ToArray());
        var views = context.TimelineData.Steps.Select(step => step.MainView).Where(view => view.Explosions.Count > 0).Take(2).ToArray();
        var together = Places();
        explosions.SetExplosions(views[0]);
        explosions.ApplyExplosions(ExplosionMask.All);
        var apart = Places();
        Assert.NotEqual(together, apart);

        explosions.SetTemporaryExplosions(views[1], ExplosionMask.All);
        Assert.NotEqual(apart, Places());
        explosions.RevertTemporaryExplosions();
        Assert.Equal(apart, Places());
        explosions.RevertTemporaryExplosions();
        explosions.UndoExplosions(ExplosionMask.All);
        Assert.Equal(together, Places());
        explosions.RefreshExplosions(ExplosionMask.All);
        Assert.Equal(apart, Places());

        explosions.SetExplosions(views[1]);
        explosions.RefreshExplosions(ExplosionMask.All);
        Assert.Equal(together, Places());

        (System.Numerics.Vector3, System.Numerics.Quaternion)[] Places() =>
            [.. parts.Select(part => (part.Place.Position, part.Place.Rotation))];
    }

    [Fact]
    public void The_camera_is_told_which_kinds_of_bricks_there_are()
    {
        var bricks = Build(plain).SceneBricksList;
        var clear = bricks.First(brick => brick.IsTransparent);
        VisibilityManager.MarkAsCleared();
        Assert.Equal((false, false), (VisibilityManager.HasTransparentBricks, VisibilityManager.HasGhostedBricks));
        VisibilityManager.SetVisibility([clear, clear], SceneBrickVisibility.Visible);
        Assert.True(VisibilityManager.HasTransparentBricks);
        VisibilityManager.SetVisibility(clear, SceneBrickVisibility.Ghosted);
        Assert.Equal((true, true), (VisibilityManager.NeedsTransparentClear, VisibilityManager.HasGhostedBricks));
        VisibilityManager.SetVisibility(clear, SceneBrickVisibility.Visible);
        Assert.Equal((false, true, false),
            (VisibilityManager.NeedsTransparentClear, VisibilityManager.HasTransparentBricks, VisibilityManager.HasGhostedBricks));
    }

    /// <summary>Builds a timeline after cleaning up the previous one, as opening a new path does.</summary>
    private TimelineData Build(TimelineBuilderConfiguration configuration)
    {
        built?.Cleanup();
        HandClock.Advance(HandClock.FrameTime);
        built = TimelineDataBuilderDirector.CreateTimelineContext(configuration)!;
        return built.TimelineData;
    }

    private TimelineContext? built;
}
