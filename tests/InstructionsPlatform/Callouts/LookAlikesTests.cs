/*
 * Tries to confuse the card for similar parts by pressing buttons while it is still moving. The
 * test opens a view on a loaded set, finds a step with a conflicting brick and first checks which
 * part gets a button. It then runs 30 rounds: open the card through a message, press at random
 * moments, let everything settle, and compare card, slider and step. The random numbers have a
 * fixed seed, so a failing round comes back on the next run.
 */
using Engine.Layout;
using Engine.Time;
using InstructionsPlatform.Agents;
using InstructionsPlatform.Callouts;
using InstructionsPlatform.DeveloperTools;
using InstructionsPlatform.Navigation;
using InstructionsPlatform.Snapshots;
using InstructionsPlatform.Steps;
using InstructionsPlatform.Tests.Loading;
using InstructionsPlatform.Tests.TimelineView;
using InstructionsPlatform.Themes;
using InstructionsPlatform.Timeline;
using ModelToolkit.Providers;

namespace InstructionsPlatform.Tests.Callouts;

public sealed class LookAlikesTests : LoadingTest
{
    [Fact]
    public void The_bar_comes_back_whatever_is_pressed_while_the_card_opens_and_closes()
    {
        var camera = OpenEye();
        using var manager = Manager(LoadMethod.STREAMING_ASSETS);
        var (set, path) = Await(LoadSet(manager, "81201"));
        var context = TimelineDataBuilderDirector.CreateTimelineContext(
            TimelineBuilderConfiguration.For(set.SkuInfo.SubModels[0], path) with
            {
                AdditionalBrickData = Await(manager.GetGlobalDataAccessor(default)).AdditionalBrickData,
                BypassFiltersForBrickConflicts = true,
            })!;
        var presentation = ConflictingElementsTemplate.Make();
        presentation.Object.MoveUnder(Canvas.New("Card").Object);
        var card = new ConflictingElementsControl(presentation, StandIn.For<IMediator>());
        var view = new OpenView(context, set, set.SkuInfo.SubModels[0].Paths[0].Name, null, card);
        card.SetImageService(new ImageService(camera, context.ExplosionsManager));
        // The set must contain at least one step with conflicting bricks, or First throws and the
        // test ends here.
        var step = context.TimelineData.Steps.First(static one => one.HasConflictingBricks());
        var brick = step.Bricks.First(one => step.HasConflictingBrick(one));

        // Each time the panel lays out the step's parts, only one of several similar parts gets a button.
        var buttons = card.SetupEopItemSubscriber(FranchiseData.Default());
        var entry = new ElementOverviewGroupEntry(step, brick, 1);
        // Two visits show that the choice of the button starts afresh: the first question for the
        // entry is answered with true and the second with false, both times. A tuple is evaluated
        // from left to right, so the order of the two calls is certain.
        for (var visit = 0; visit < 2; visit++)
        {
            view.View.GoToStep(step.Name!);
            Assert.Equal((true, false), (buttons.ShouldProcess(entry, step), buttons.ShouldProcess(entry, step)));
            // Drags the slider to the step before, so that the next round of the loop really
            // enters the step again.
            view.View.Notify(new SliderDragEventArgument { SliderIndex = step.IndexInCurrentTimeline - 1 });
        }

        var random = new Random(5);
        for (var round = 0; round < 30; round++)
        {
            // The presses of the round before may have ended on another step, so each round goes
            // back and settles before it opens the card.
            view.View.GoToStep(step.Name!);
            view.Settle();
            view.View.Notify(new ConflictingElementsEventArgument
            {
                EopBrick = brick,
                Counter = 2,
                EopBrickScreenSpaceRect = new(40, 400, 90, 60),
            });
            // The card and the slider exclude each other: the slider must be gone while the card
            // is open, and back once it has closed.
            Assert.Equal((true, false), (card.IsShowing(), IsSliderThere()));
            // One picture plus one for each look-alike, with at most three look-alikes: one
            // look-alike gives 2 pictures, five give 4.
            Assert.Equal(1 + Math.Min(3, step.GetLookAlikes(brick).Count()),
                presentation.Parts.Object.AllBelow<Engine.Controls.TexturePicture>().Count);

            // In every third round, the card has stopped moving before the first press.
            HandClock.Advance(round % 3 == 0 ? 3 : random.NextDouble());
            // One to four presses, each followed by less than 0.3 seconds, so many of them fall
            // into a running animation. The upper limit of Next is exclusive.
            for (var presses = random.Next(1, 5); presses > 0; presses--)
            {
                (random.Next(2) == 0 ? view.Bar.NextButton : view.Bar.PreviousButton).Click();
                if (random.Next(2) == 0) presentation.Surface.Click();
                HandClock.Advance(random.NextDouble() * 0.3);
            }
            view.Settle();
            // After settling, the card must be closed and its pictures removed, whichever buttons
            // were pressed.
            Assert.Equal((false, true, 0), (card.IsShowing(), IsSliderThere(), presentation.Parts.Object.ChildCount));
            view.Check();
            // One more press must move by exactly one step. A press left over from the round, or a
            // bar that no longer answers, would show up here.
            var at = view.Step.IndexInCurrentTimeline;
            view.Bar.NextButton.Click();
            view.Settle();
            Assert.Equal(at + 1, view.Step.IndexInCurrentTimeline);
        }
        view.View.Dispose();
        context.Cleanup();

        bool IsSliderThere() => view.Bar.Slider.Get<ElementShowHideTween>()!.IsVisible;
    }
}
