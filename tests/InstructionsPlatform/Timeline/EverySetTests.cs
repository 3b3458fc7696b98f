using InstructionsLibrary.Bricks;
using InstructionsLibrary.Instructions;
using InstructionsPlatform.Loading;
using InstructionsPlatform.Sets;
using InstructionsPlatform.Tests.Loading;
using InstructionsPlatform.Timeline;
using ModelToolkit.Model;
using ModelToolkit.Providers;

namespace InstructionsPlatform.Tests.Timeline;

public sealed class EverySetTests : LoadingTest
{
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
                    Assert.Equal(IdsOf(ExpectedAt(step.Step, path.VisibilityRanges)), IdsOf(step.MainView.ActiveBricks.Select(brick => brick.Brick)));
                    Assert.Empty(step.MainView.ActiveBricks.Intersect(step.MainView.InactiveBricks));
                }
                timeline.Cleanup();
            }
    }

    /// <summary>Told by the file alone: all that its sub-build has so far, without what a range takes away, changed by the view.</summary>
    private static HashSet<Brick> ExpectedAt(Step step, IReadOnlyList<VisibilityRange> ranges)
    {
        var bricks = step.Parent.Steps.TakeWhile(one => one != step).Append(step).SelectMany(StepExtensions.GetBricks).ToHashSet();
        foreach (var range in ranges)
            if (range.StartStep?.ChronologicalIndex <= step.ChronologicalIndex && !(range.EndStep?.ChronologicalIndex <= step.ChronologicalIndex)) bricks.ExceptWith(range.Bricks);
        var view = step.RealSizeViews is [var first, ..] ? first.View : step.View;
        bricks.UnionWith(view.AddedBricks?.Select(added => added.Brick) ?? []);
        bricks.ExceptWith(view.RemovedBricks?.Select(removed => removed.Brick) ?? []);
        bricks.ExceptWith(view.GhostedBricks?.Select(ghosted => ghosted.Brick) ?? []);
        return bricks;
    }

    private static IEnumerable<string?> IdsOf(IEnumerable<Brick> bricks) => bricks.Select(brick => brick.PersistentId).Order();

    private static async Task<SkuAssetAccessor> Load(BiLoadManager manager, string id) => await (await manager.GetSkuLoader(new(id), default)).Load(null, default);
}
