using System.Globalization;
using Engine.Time;
using InstructionsPlatform.Navigation;
using InstructionsPlatform.StepChanges;
using InstructionsPlatform.Steps;
using InstructionsPlatform.Tests.Loading;
using InstructionsPlatform.Timeline;
using InstructionsPlatform.TimelineView;
using ModelToolkit.Providers;

namespace InstructionsPlatform.Tests.TimelineView;

/// <summary>Goes through all paths of all packaged sets with hasty presses of "next".</summary>
public sealed class EveryPathTests : LoadingTest
{
    [Theory]
    [MemberData(nameof(Sets))]
    public void Hasty_presses_of_next_lead_through_every_step_to_the_end_and_back(string id)
    {
        using var manager = Manager(LoadMethod.STREAMING_ASSETS);
        var (set, _) = Await(LoadSet(manager, id));
        foreach (var subModel in set.SkuInfo.SubModels)
            foreach (var name in subModel.Paths.Select(static path => path.Name))
            {
                var path = Await(set.GetSubBuildLoader(subModel).LoadSubBuild(name, null, default));
                var context = TimelineDataBuilderDirector.CreateTimelineContext(TimelineBuilderConfiguration.For(subModel, path))!;
                var view = new OpenView(context, set, name);
                BuildAll(view, new(int.Parse(id, CultureInfo.InvariantCulture)));
                view.View.Dispose();
                context.Cleanup();
            }
    }

    [Fact]
    public void After_all_copies_have_been_shown_the_next_bag_is_opened_before_its_first_step()
    {
        using var manager = Manager(LoadMethod.STREAMING_ASSETS);
        var (set, path) = Await(LoadSet(manager, "81501"));
        var context = TimelineDataBuilderDirector.CreateTimelineContext(TimelineBuilderConfiguration.For(set.SkuInfo.SubModels[0], path))!;
        var view = new OpenView(context, set, set.SkuInfo.SubModels[0].Paths[0].Name);
        var (found, opened) = (0, new HashSet<int>());
        while (!view.Heard.OfType<PathCompleteEventArgument>().Any())
        {
            view.Settle();
            var from = view.Step;
            view.Bar.NextButton.Click();
            HandClock.Advance(0.7); // pieces above their places land first
            // 0 stands for loose parts
            if (view.Step is not BiStep { Bags: var bags } || bags.TrueForAll(bag => bag == 0 || opened.Contains(bag))) continue;
            opened.UnionWith(bags);
            Assert.IsType<BagOpeningTransitionHandler>(view.Transition);
            if (from is MultiBuildOverviewStep) found++;
        }
        Assert.True(found > 0);
        view.View.Dispose();
        context.Cleanup();
    }

    private static void BuildAll(OpenView view, Random random)
    {
        for (var presses = 0; !view.Heard.OfType<PathCompleteEventArgument>().Any(); presses++)
        {
            Assert.True(presses < 5000, $"It does not go on from {view.Step.Name}, {view.Transition}.");
            view.Bar.NextButton.Click();
            if (random.Next(3) == 0) HandClock.Advance(random.NextDouble() * 0.2);
            if (random.Next(3) == 0) view.AnswerAll();
        }
        var steps = Steps();
        Assert.Equal(Enumerable.Range(0, steps.Length), steps);
        Stand();
        Assert.True(view.Step.IsLastInCurrentTimeline);

        view.Heard.Clear();
        for (var presses = 1; presses < steps.Length; presses++) view.Bar.PreviousButton.Click();
        Assert.Equal(Enumerable.Range(0, steps.Length - 1).Reverse(), Steps());
        Stand();

        for (var jumps = 0; jumps < 6; jumps++)
        {
            view.View.Notify(new SliderDragEventArgument { SliderIndex = random.Next(steps.Length) });
            view.View.Notify(new SliderReleaseEventArgument());
            for (var presses = random.Next(4); presses > 0; presses--) view.Bar.NextButton.Click();
            Stand();
        }

        int[] Steps() => [.. view.Heard.OfType<StepChangedEventArgument>().Select(static step => step.StepInfo.IndexInCurrentTimeline)];

        void Stand()
        {
            view.Settle();
            // The bag has not been opened yet.
            while (view.Transition is BagOpeningTransitionHandler or MediaBagOpeningTransition { IsCompleted: false })
            {
                view.Bar.NextButton.Click();
                view.Settle();
            }
            view.Check();
        }
    }
}
