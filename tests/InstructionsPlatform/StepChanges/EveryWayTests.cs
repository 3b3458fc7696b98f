using InstructionsPlatform.Loading;
using InstructionsPlatform.StepChanges;
using InstructionsPlatform.Tests.Loading;
using InstructionsPlatform.Timeline;
using ModelToolkit.Model;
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
        var (set, path) = Await(LoadSet(manager, id));
        var context = TimelineDataBuilderDirector.CreateTimelineContext(TimelineBuilderConfiguration.For(set.SkuInfo.SubModels[0], path))!;
        foreach (var answers in Enum.GetValues<Answers>())
        {
            var walk = new Walk(new(context, answers));
            var count = walk.Timeline.StepCount;
            for (var at = 0; at < count; at++) walk.Go(at, isInstant: false);
            for (var at = count - 1; at >= 0; at -= 1 + at % 3) walk.Go(at, isInstant: at % 2 == 0);
            foreach (var at in new[] { count / 2, 1, count - 1, 0 }) walk.Go(at, isInstant: at % 2 == 0);
            walk.Leave();
        }
        context.Cleanup();
    }
}
