using Engine.Input;
using Engine.Time;
using InstructionsPlatform.Loading;
using InstructionsPlatform.Navigation;
using InstructionsPlatform.StepChanges;
using InstructionsPlatform.Tests.Loading;
using InstructionsPlatform.Timeline;
using InstructionsPlatform.TimelineView;
using ModelToolkit.Providers;

namespace InstructionsPlatform.Tests.TimelineView;

public sealed class FlowTests : LoadingTest
{
    private OpenView Open(string id, out TimelineContext context)
    {
        using var manager = Manager(LoadMethod.STREAMING_ASSETS);
        var (set, path) = Await(LoadSet(manager, id));
        context = TimelineDataBuilderDirector.CreateTimelineContext(TimelineBuilderConfiguration.For(set.SkuInfo.SubModels[0], path))!;
        return new(context, set, set.SkuInfo.SubModels[0].Paths[0].Name);
    }

    [Theory]
    [InlineData("81201")]
    [InlineData("81202")] // with a story
    [InlineData("81501")] // with many copies
    public void Whatever_is_pressed_the_view_ends_where_the_bar_says(string id)
    {
        var view = Open(id, out var context);
        var random = new Random(7);
        for (var press = 1; press <= 1000; press++)
        {
            switch (random.Next(12))
            {
                case < 5: view.Bar.NextButton.Click(); break;
                case < 7: view.Bar.PreviousButton.Click(); break;
                case 7: Hand.Strike((int)Key.Right); break;
                case 8: Hand.Strike((int)Key.Left); break;
                case 9: view.View.GoToStep($"{random.Next(60)}"); break;
                default:
                    for (var drags = random.Next(1, 4); drags > 0; drags--) view.View.Notify(new SliderDragEventArgument { SliderIndex = random.Next(30) });
                    view.View.Notify(new SliderReleaseEventArgument());
                    break;
            }
            if (random.Next(3) == 0) HandClock.Advance(random.NextDouble());
            if (random.Next(4) == 0) view.AnswerAll();
            if (press % 25 > 0) continue;
            view.Settle();
            while (view.Transition is BagOpeningTransitionHandler or MediaBagOpeningTransition { IsCompleted: false }) // nobody has opened it yet
            {
                view.Bar.NextButton.Click();
                view.Settle();
            }
            view.Check();
        }
        view.View.Dispose();
        context.Cleanup();
    }

    [Fact]
    public void Next_leads_through_all_steps_once_and_out_at_the_end()
    {
        var view = Open("81202", out var context);
        for (var presses = 0; presses < 200 && !view.Heard.OfType<PathCompleteEventArgument>().Any(); presses++)
        {
            view.Settle();
            view.Bar.NextButton.Click();
        }
        var steps = view.Heard.OfType<StepChangedEventArgument>().Select(step => step.StepInfo.IndexInCurrentTimeline).ToArray();
        Assert.Equal(Enumerable.Range(0, steps.Length), steps);
        Assert.True(view.Step.IsLastInCurrentTimeline);
        Assert.Single(view.Heard.OfType<PathCompleteEventArgument>());
        view.View.Dispose();
        context.Cleanup();
    }
}
