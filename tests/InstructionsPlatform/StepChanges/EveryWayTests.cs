using InstructionsPlatform.Loading;
using InstructionsPlatform.Tests.Loading;
using InstructionsPlatform.Timeline;
using ModelToolkit.Providers;

namespace InstructionsPlatform.Tests.StepChanges;

/// <summary>The packaged sets, built from the first to the last step and back, however the view behaves.</summary>
public sealed class EveryWayTests : LoadingTest
{
    [Theory]
    [MemberData(nameof(Sets))]
    public void Each_step_stands_as_its_view_says_whichever_way_one_has_come(string id)
    {
        using var manager = Manager(LoadMethod.STREAMING_ASSETS);
        var set = Await(Load(manager, id));
        foreach (var subModel in set.SkuInfo.SubModels)
            foreach (var name in subModel.Paths.Select(path => path.Name).Append(SubBuildLoader.MODULAR_PATH_NAME))
            {
                var path = Await(set.GetSubBuildLoader(subModel).LoadSubBuild(name, null, default));
                var context = TimelineDataBuilderDirector.CreateTimelineContext(TimelineBuilderConfiguration.For(subModel, path))!;
                foreach (var answers in Enum.GetValues<Answers>()) GoEverywhere(new(new(context, answers)));
                context.Cleanup();
            }
    }

    private static void GoEverywhere(Walk walk)
    {
        walk.JumpTo(0, isInstant: false);
        for (var step = 1; step < walk.StepCount; step++) walk.Next();
        for (var step = 1; step < walk.StepCount; step++) walk.Back();
        foreach (var step in new[] { walk.StepCount / 2, 1, walk.StepCount - 1, 2 })
        {
            walk.JumpTo(step, isInstant: step % 2 == 0);
            walk.Next();
        }
        walk.Leave();
    }

    private static async Task<SkuAssetAccessor> Load(BiLoadManager manager, string id) => await (await manager.GetSkuLoader(new(id), default)).Load(null, default);
}
