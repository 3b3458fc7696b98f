using App.UI.Decorations;
using App.Utility;
using Engine;
using Engine.Objects;
using Engine.Time;

namespace App.Tests.UI;

public sealed class DecorationTests : IDisposable
{
    private readonly EngineRun run = EngineRun.StartByHand();
    private readonly SceneObject screen = SceneObject.NewUi("screen");

    public void Dispose() => run.Dispose();

    [Fact]
    public void A_burst_reports_its_end_after_the_last_sprinkle_but_not_when_it_is_stopped()
    {
        var thing = new SceneObject("thing", screen);
        var burst = screen.PutBurst("burst", thing.Rect, 100);
        var sprinkles = burst.SprinklesAnimation;
        var calls = 0;
        Assert.DoesNotContain(sprinkles.Sprinkles, sprinkle => sprinkle.Object.Active);

        burst.PlayOnce(() => calls++);
        HandClock.Advance(0.3 + HandClock.FrameTime);
        Assert.Equal(0.5f, thing.Place.LocalScale.X, 0.01f);
        HandClock.Advance(0.5);
        Assert.Equal(1, thing.Place.LocalScale.X);
        Assert.All(sprinkles.Sprinkles, sprinkle => Assert.True(sprinkle.Anchor.LocalPosition.X > 10));
        Assert.Equal(0, calls);
        HandClock.Advance(1);
        Assert.Equal(1, calls);
        AssertHidden();

        sprinkles.PlayOnce(() => calls++);
        HandClock.Advance(0.3);
        sprinkles.Object.Active = false;
        AssertHidden();
        sprinkles.Object.Active = true;
        HandClock.Advance(2);
        Assert.Equal(1, calls);

        void AssertHidden() => Assert.All(sprinkles.Sprinkles, sprinkle =>
            Assert.Equal((false, 0, 1), (sprinkle.Object.Active, sprinkle.Anchor.LocalPosition.X, sprinkle.Image.Tint.A)));
    }

    [Theory]
    [InlineData(true, 320)]
    [InlineData(false, 40)]
    public void A_cogwheel_turns_forty_degrees_a_second_while_it_is_enabled(bool clockwise, float angle)
    {
        var wheel = screen.PutCogwheel("wheel", ColorLibrary.Blue);
        wheel.RotateClockwise = clockwise;
        wheel.StartAnimation();
        HandClock.Advance(10 + HandClock.FrameTime); // also beyond a whole turn
        Assert.Equal(angle, wheel.Place.LocalAngles.Z, 0.1f);
        screen.Active = false;
        HandClock.Advance(1);
        Assert.Equal(angle, wheel.Place.LocalAngles.Z, 0.1f);
    }

    [Fact]
    public void Dots_are_added_one_by_one_and_start_again_when_reactivated()
    {
        var dots = screen.PutDots("dots", 20);
        var seen = new List<string>();
        for (var i = 0; i < 5; i++)
        {
            seen.Add(dots.Dots.Text);
            HandClock.Advance(dots.SecondsPerDot + HandClock.FrameTime / 2);
        }
        Assert.Equal(["", ".", "..", "...", ""], seen);
        dots.Object.Active = false;
        HandClock.Advance(1);
        Assert.Equal(".", dots.Dots.Text);
        dots.Object.Active = true;
        Assert.Equal("", dots.Dots.Text);
    }
}
