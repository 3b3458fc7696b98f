using System.Numerics;
using DesignSystem.Buttons;
using Engine.Input;
using Engine.Objects;
using Engine.Time;
using InstructionsPlatform.Agents;
using InstructionsPlatform.Arrows;
using InstructionsPlatform.Callouts;
using InstructionsPlatform.DeveloperTools;
using InstructionsPlatform.Moments;
using InstructionsPlatform.Moments.Choices;
using InstructionsPlatform.Navigation;
using InstructionsPlatform.StepChanges;
using InstructionsPlatform.Steps;
using InstructionsPlatform.StepView;
using InstructionsPlatform.Tests.Loading;
using InstructionsPlatform.Timeline;
using InstructionsPlatform.TimelineView;
using ModelToolkit.Providers;

namespace InstructionsPlatform.Tests.TimelineView;

public sealed class FlowTests : LoadingTest
{
    private OpenView Open(string id, out TimelineContext context, ChoiceImplementation? choices = null, string? path = null,
        params IControl[] players)
    {
        using var manager = Manager(LoadMethod.STREAMING_ASSETS);
        var (set, built) = Await(LoadSet(manager, id, path: path));
        context = TimelineDataBuilderDirector.CreateTimelineContext(TimelineBuilderConfiguration.For(set.SkuInfo.SubModels[0], built))!;
        return new(context, set, path ?? set.SkuInfo.SubModels[0].Paths[0].Name, choices, players);
    }

    [Theory]
    [InlineData("81201")]
    [InlineData("81202")] // with a story
    [InlineData("81501")] // with many copies
    public void The_view_shows_the_step_of_the_bar_whatever_is_pressed(string id)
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
                    for (var drags = random.Next(1, 4); drags > 0; drags--)
                        view.View.Notify(new SliderDragEventArgument { SliderIndex = random.Next(30) });
                    view.View.Notify(new SliderReleaseEventArgument());
                    break;
            }
            if (random.Next(3) == 0) HandClock.Advance(random.NextDouble());
            if (random.Next(4) == 0) view.AnswerAll();
            if (press % 25 > 0) continue;
            view.Settle();
            // The bag has not been opened yet.
            while (view.Transition is BagOpeningTransitionHandler or MediaBagOpeningTransition { IsCompleted: false })
            {
                view.Bar.NextButton.Click();
                view.Settle();
            }
            view.Check();
        }
        End(view, context);
    }

    [Fact]
    public void A_card_has_the_bar_until_it_goes_or_another_step_comes()
    {
        var diary = new List<string>();
        Action? closed = null;
        var card = StandIn.For<IConflictingElementsControl>((name, arguments) =>
        {
            diary.Add(name);
            if (name == nameof(IConflictingElementsControl.ShowConflictingElements)) closed = (Action)arguments[2]!;
            return null;
        });
        var view = Open("81201", out var context, players: card);
        view.Settle();
        view.View.GoToStep("5");
        view.Settle();
        var step = view.Step;

        Ask();
        Press(view.Bar.NextButton);
        Press(view.Bar.PreviousButton);
        Assert.Equal(("Hide Hide", step, false),
            (string.Join(' ', diary), view.Step, view.Bar.Slider.Get<ElementShowHideTween>()!.IsVisible));
        closed!();
        closed();
        Press(view.Bar.NextButton);
        Assert.Equal(step.IndexInCurrentTimeline + 1, view.Step.IndexInCurrentTimeline);

        Ask();
        view.View.GoToStep("3");
        view.Settle();
        Assert.Contains("HideImmediate", diary);
        Ask();
        Hand.Strike((int)Key.Escape); // closes only the card
        Assert.Contains("HideImmediate", diary);
        Assert.Empty(view.Heard.OfType<ExitTimelineEventArgument>());
        Press(view.Bar.PreviousButton);
        Assert.True(view.Bar.Slider.Get<ElementShowHideTween>()!.IsVisible);
        view.Check();
        End(view, context);

        void Ask()
        {
            view.View.Notify(new ConflictingElementsEventArgument());
            diary.Clear();
        }

        void Press(ConfigurableButton button)
        {
            button.Click();
            view.Settle();
        }
    }

    [Fact]
    public void Escape_closes_the_real_size_card_that_opened_by_itself_and_only_then_the_instructions()
    {
        var isOpen = true;
        var card = StandIn.For<IAlignmentElementsControl>((name, _) => name switch
        {
            nameof(IControl.IsShowing) => isOpen,
            nameof(IShowHideControl.HideImmediate) => isOpen = false,
            _ => null,
        });
        var view = Open("81201", out var context, players: card);
        view.Settle();
        isOpen = true;
        Hand.Strike((int)Key.Escape);
        Assert.False(isOpen);
        Assert.Empty(view.Heard.OfType<ExitTimelineEventArgument>());
        Hand.Strike((int)Key.Escape);
        Assert.Single(view.Heard.OfType<ExitTimelineEventArgument>());
        End(view, context);
    }

    [Fact]
    public void The_button_that_brings_the_camera_back_goes_where_nothing_can_be_turned()
    {
        var view = Open("81501", out var context);
        view.Settle();
        var button = Scenes.FindAny<ResetCameraPresentation>(Inactive.Include)!;
        for (var press = 0; press < 100 && view.Step is BiStep; press++)
        {
            view.View.Notify(new CameraPositionChangedByInputEventArgument());
            HandClock.Advance(1);
            Assert.True(button.IsShowing());
            if (press == 0) view.View.Notify(new BasicCustomizationOptionsVisibilityChanged { IsOptionsVisible = true });
            else view.Bar.NextButton.Click();
            HandClock.Advance(0.5);
            Assert.False(button.IsShowing()); // also while the old step fades out
            if (press == 0) view.View.Notify(new BasicCustomizationOptionsVisibilityChanged());
            view.Settle();
        }
        Assert.IsType<MultiBuildOverviewStep>(view.Step);
        End(view, context);
    }

    /// <summary>Its last picture is due when it is left, and belongs below the page that comes then: nowhere.</summary>
    [Fact]
    public void A_step_that_is_left_before_its_parts_were_seen_leaves_no_arrow_on_the_page_of_copies()
    {
        var view = Open("81501", out var context);
        for (var (presses, isPage) = (0, false); !isPage || !HasArrows(); presses++)
        {
            Assert.True(presses < 200);
            isPage = view.Step is MultiBuildOverviewStep;
            view.Bar.NextButton.Click();
            view.Settle();
        }
        view.Bar.PreviousButton.Click();
        view.Settle();
        view.Bar.NextButton.Click(); // its parts fill the screen until the builder goes on
        view.Bar.PreviousButton.Click();
        Assert.IsType<MultiBuildOverviewStep>(view.Step);
        Assert.False(HasArrows());
        view.Check();
        End(view, context);

        static bool HasArrows() => Scenes.FindAny<BaseConfigureRenderer>() is not null;
    }

    [Fact]
    public void The_pictures_of_a_steps_views_have_the_screen_until_they_go()
    {
        var view = Open("81201", out var context);
        view.Settle();
        foreach (var leave in new Action[] { () => Tell(false), () => view.View.GoToStep("7"), () => Hand.Strike((int)Key.Escape) })
        {
            Tell(true);
            view.Settle();
            Assert.False(view.Bar.NextButton.Get<ElementShowHideTween>()!.IsVisible);
            leave();
            view.Settle();
            Assert.True(view.Bar.NextButton.Get<ElementShowHideTween>()!.IsVisible);
            view.Check();
        }
        Assert.Empty(view.Heard.OfType<ExitTimelineEventArgument>());
        End(view, context);

        void Tell(bool visible) => view.View.Notify(new BasicCustomizationOptionsVisibilityChanged { IsOptionsVisible = visible });
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void Touches_while_bricks_glow_in_the_dark_are_reported_once(bool isCutShort)
    {
        var view = Open("81303", out var context, path: "Moon Tower");
        for (var presses = 0; presses < 60 && view.Transition is not GlowInTheDarkTransitionHandler; presses++)
        {
            view.Settle();
            view.Bar.NextButton.Click();
        }
        ((ITakesClicks)Scenes.FindAny<TrackingTouchEventsPresentation>()!).Clicked(null!);
        if (isCutShort) view.View.GoToStep("1");
        view.Settle();
        var touches = Assert.Single(view.Heard.OfType<InputWithoutResponseEvent>());
        Assert.Equal((nameof(GlowInTheDarkTransitionHandler), 1), (touches.Context, touches.TapCount));
        End(view, context);
    }

    [Fact]
    public void After_the_last_step_one_may_choose_or_go_back()
    {
        var isChoosing = false;
        var moment = StandIn.For<IChoiceMomentControl>((name, _) => name switch
        {
            nameof(IChoiceMomentControl.Show) => isChoosing = true,
            nameof(IChoiceMomentControl.Hide) => isChoosing = false,
            "get_IsVisible" => isChoosing,
            _ => null,
        });
        var view = Open("81201", out var context, new(StandIn.For<IChoiceData>(), null), players: moment);
        view.View.Notify(new SliderDragEventArgument { SliderIndex = 1000 });
        for (var times = 0; times < 2; times++)
        {
            view.Settle();
            view.Bar.NextButton.Click();
            view.Settle();
            Assert.Equal((true, false), (isChoosing, view.Bar.NextButton.Get<ElementShowHideTween>()!.IsVisible));
            view.Bar.PreviousButton.Click();
            view.Settle();
            Assert.Equal((false, true), (isChoosing, view.Bar.Slider.Get<ElementShowHideTween>()!.IsVisible));
        }
        Assert.True(view.Step.IsLastInCurrentTimeline);
        Assert.Empty(view.Heard.OfType<PathCompleteEventArgument>());
        End(view, context);
    }

    [Fact]
    public void Next_leads_through_all_steps_once_and_out_at_the_end()
    {
        var view = Open("81202", out var context);
        for (var presses = 0; presses < 200 && !view.Heard.OfType<PathCompleteEventArgument>().Any(); presses++)
        {
            view.Settle();
            var wasLast = view.Step.IsLastInCurrentTimeline;
            view.Bar.NextButton.Click();
            if (wasLast || !view.Step.IsLastInCurrentTimeline) continue;
            view.Bar.NextButton.Click(); // too soon: nobody has seen the last step yet
            Assert.Empty(view.Heard.OfType<PathCompleteEventArgument>());
        }
        var steps = view.Heard.OfType<StepChangedEventArgument>().Select(step => step.StepInfo.IndexInCurrentTimeline).ToArray();
        Assert.Equal(Enumerable.Range(0, steps.Length), steps);
        Assert.True(view.Step.IsLastInCurrentTimeline);
        Assert.Single(view.Heard.OfType<PathCompleteEventArgument>());
        End(view, context);
    }

    [Theory]
    [InlineData("81201", "Pond House", typeof(BagOpeningTransitionHandler))]
    [InlineData("81304", "Meadow Dragon", typeof(VideoTransition))]
    public void Pieces_above_their_places_land_when_the_builder_goes_on_and_a_bag_or_film_waits_for_them(string id, string path, Type next)
    {
        var view = Open(id, out var context, path: path);
        view.Settle();
        var (home, waits) = (Places(), 0);
        while (!view.Heard.OfType<PathCompleteEventArgument>().Any())
        {
            var from = view.Step;
            var hovers = from is BiStep { CurrentView.Explosions.Count: > 0 } && view.Transition is { IsCompleted: true };
            if (hovers) Assert.NotEqual(home, Places());
            view.Bar.NextButton.Click();
            if (hovers) Assert.Equal(home, Places());
            if (hovers && view.Step == from)
            {
                waits++;
                HandClock.Advance(0.7);
                Assert.IsType(next, view.Transition);
            }
            view.Settle();
        }
        Assert.True(waits > 0);
        End(view, context);

        Vector3[] Places() => [.. context.TimelineData.SceneBricksList.SelectMany(static brick => brick.Parts)
            .Select(static part => Vector3.Round(part.Place.Position * 100))];
    }

    private static void End(OpenView view, TimelineContext context)
    {
        view.View.Dispose();
        context.Cleanup();
    }
}
