/*
 * Checks the pair of pictures that shows a right and a wrong way to build a step. The first test
 * runs RightVsWrongControl inside a loaded view and presses buttons at random times, then settles
 * and compares the pictures, the bar's buttons and the refresh rate with the step the view ended
 * on. The second works on the presentation alone and counts how often its callback runs. Both move
 * time with the hand clock, so animations can be cut off at chosen moments.
 */
using Engine.Layout;
using Engine.ThreeD;
using Engine.Time;
using InstructionsPlatform.Agents;
using InstructionsPlatform.DeveloperTools;
using InstructionsPlatform.Moments;
using InstructionsPlatform.Snapshots;
using InstructionsPlatform.StepChanges;
using InstructionsPlatform.Steps;
using InstructionsPlatform.Tests.Loading;
using InstructionsPlatform.Tests.TimelineView;
using InstructionsPlatform.Timeline;
using ModelToolkit.Providers;

namespace InstructionsPlatform.Tests.Moments;

public sealed class RightVsWrongTests : LoadingTest
{
    [Fact]
    public void The_pictures_disappear_with_their_step_whatever_is_pressed_meanwhile()
    {
        var camera = OpenEye();
        using var manager = Manager(LoadMethod.STREAMING_ASSETS);
        var (set, path) = Await(LoadSet(manager, "81301"));
        var context = TimelineDataBuilderDirector.CreateTimelineContext(TimelineBuilderConfiguration.For(set.SkuInfo.SubModels[0], path))!;
        var shown = RightVsWrongTemplate.Make();
        shown.Object.MoveUnder(Canvas.New("Pictures").Object);
        var control = new RightVsWrongControl(shown, StandIn.For<IMediator>(),
            new(new ImageService(camera, context.ExplosionsManager), (320, 200), context.ExplosionsManager));
        Assert.True(shown.IsHidden());
        var view = new OpenView(context, set, set.SkuInfo.SubModels[0].Paths[0].Name, null, control);
        var step = context.TimelineData.Steps.First(static one => one.HasRightVsWrong);
        view.View.GoToStep(step.Name!);
        // At least a tenth of the picture must be the same in both.
        Assert.InRange(PartInCommon(), 0.1, 1); // with nothing in common, the builder could not see what has moved

        var random = new Random(3);
        for (var round = 0; round < 30; round++)
        {
            view.View.GoToStep(step.Name!);
            // A jump to the step shows the pictures without animation.
            Assert.Equal((true, 1f, 1f), (shown.IsShowing(), shown.Right.Group.Opacity, shown.Wrong.Group.Opacity));
            // Leaving the step hides the pictures at once, before the view settles. Coming back by
            // the next button then plays the animated way in, unlike the jump above.
            view.Bar.PreviousButton.Click();
            Assert.True(shown.IsHidden());
            view.Settle();
            view.Bar.NextButton.Click();
            // The buttons take no touches until both pictures are there. The first time, a bag is opened before.
            var isLocked = view.Transition is RightVsWrongTransition;
            Assert.True(isLocked || round == 0);
            // The buttons must look unusable exactly while the transition of the pictures runs.
            // Only round 0 may find another transition here.
            Assert.Equal((!isLocked, !isLocked), ButtonsLookUsable());
            view.AnswerAll();
            // Up to five presses, each after less than a second, so that they hit the animation at
            // different stages.
            for (var presses = random.Next(0, 6); presses > 0; presses--)
            {
                HandClock.Advance(random.NextDouble());
                if (random.Next(2) == 0) view.AnswerAll();
                (random.Next(2) == 0 ? view.Bar.NextButton : view.Bar.PreviousButton).Click();
            }
            view.Settle();
            view.Check();
            Assert.Equal((true, true), ButtonsLookUsable());
            var stands = view.Step is BiStep { HasRightVsWrong: true };
            // Away from such a step the texture must be gone as well, not just out of sight.
            Assert.Equal((stands, stands), (shown.IsShowing(), shown.Right.Picture.Texture is not null));
            Assert.Equal(HighRefreshRateType.None, shown.GetHighRefreshRateType());
            var at = view.Step.IndexInCurrentTimeline;
            // A lock left behind by an interrupted animation would swallow this click and leave
            // the index where it was.
            view.Bar.NextButton.Click();
            view.Settle();
            Assert.Equal(at + 1, view.Step.IndexInCurrentTimeline);
        }
        view.View.Dispose();
        context.Cleanup();

        (bool Next, bool Previous) ButtonsLookUsable() => (view.Bar.NextButton.IsEnabled, view.Bar.PreviousButton.IsEnabled);

        // Counts the places where both pictures have the same pixel and that pixel is not fully
        // transparent, as a share of all pixels. Without the check on A, an empty background would
        // count as something in common.
        double PartInCommon()
        {
            using var right = ((RenderTarget)shown.Right.Picture.Texture!).ToTexture();
            using var wrong = ((RenderTarget)shown.Wrong.Picture.Texture!).ToTexture();
            var pixels = right.Pixels().ToArray();
            return pixels.Zip(wrong.Pixels().ToArray()).Count(static pair => pair.First == pair.Second && pair.First.A > 0)
                / (double)pixels.Length;
        }
    }

    [Fact]
    public void The_end_of_the_pictures_animation_is_reported_once()
    {
        var shown = RightVsWrongTemplate.Make();
        shown.Object.MoveUnder(Canvas.New("Pictures").Object);
        var (right, wrong, told) = (new RenderTarget(32, 20), new RenderTarget(32, 20), 0);
        // The first three times stop before the animation ends, so the callback has not run yet
        // and hiding must run it. After 10 s it has already run. In all four cases the second
        // hiding and the further 10 s must leave the count at 1.
        foreach (var seconds in new[] { 0, 0.3, 1.5, 10 })
        {
            told = 0;
            shown.Show(right, wrong, immediate: false, () => told++);
            HandClock.Advance(seconds);
            Assert.Equal(seconds > 5 ? 1 : 0, told);
            shown.HideImmediate();
            shown.HideImmediate();
            HandClock.Advance(10);
            Assert.Equal((1, HighRefreshRateType.None), (told, shown.GetHighRefreshRateType()));
        }
        right.Dispose();
        wrong.Dispose();
    }
}
