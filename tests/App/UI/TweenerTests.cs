using System.Numerics;
using App.UI.Tweeners;
using Engine;
using Engine.Controls;
using Engine.Layout;
using Engine.Maths;
using Engine.Objects;
using Engine.Time;

namespace App.Tests.UI;

public sealed class TweenerTests : IDisposable
{
    private readonly EngineRun run = EngineRun.StartByHand();
    private readonly SceneObject thing = SceneObject.NewUi("thing");
    private readonly List<string> log = [];

    public void Dispose() => run.Dispose();

    [Theory]
    [InlineData(false, -100, -100)]
    [InlineData(true, -99, -1)]
    public void An_element_slides_in_and_out_and_a_new_direction_replaces_the_running_one(bool turns, float from, float to)
    {
        var tweener = thing.Add<LocalPositionTweener>(t =>
        {
            t.TurnsOnItsWay = turns;
            t.OutPosition = new(-100, 5);
            t.InPosition = new(0, 5);
            t.OnTweenedIn = () => log.Add("in");
            t.OnTweenedOut = () => log.Add("out");
        });
        thing.Active = false;
        tweener.TweenIn(0.5f);
        HandClock.Advance(0.5);
        Assert.True(thing.Active && tweener.IsTweening);
        Assert.Equal(-100, thing.Rect.LocalPosition.X);
        HandClock.Advance(0.9);
        Assert.Equal((0, false, false), (thing.Rect.LocalPosition.X, tweener.IsOut, tweener.IsTweening));

        tweener.TweenOut(setInactiveWhenOut: false);
        HandClock.Advance(0.2);
        tweener.TweenIn();
        Assert.InRange(thing.Rect.LocalPosition.X, from, to);
        Assert.True(tweener.IsOut);
        HandClock.Advance(1);
        Assert.Equal(["in", "in"], log);

        tweener.TweenOut();
        HandClock.Advance(0.6);
        Assert.Equal((true, false), (tweener.IsOut, thing.Active));
        Assert.Equal("out", log[^1]);
    }

    [Fact]
    public void Elements_of_a_row_slide_aside_when_another_one_comes_or_goes()
    {
        var row = Canvas.New("screen").Object.Put<Row>("row", row => row.Align = Align.Middle).Object;
        row.Rect.ExtraSize = new(600, 100);
        var (first, seen) = Put();
        HandClock.Advance(0.1);
        var alone = X();
        var (second, _) = Put();
        Slide(alone - 50);
        second.Object.Destroy();
        Slide(alone);

        void Slide(float end)
        {
            for (var frame = 0; frame < 30; frame++)
            {
                var before = X();
                HandClock.Advance(HandClock.FrameTime);
                Assert.True(MathF.Abs(X() - before) < 20);
            }
            Assert.Equal(end, X(), 0.01);
        }

        float X() => seen.Position.X;

        (RowFollower Element, UiRect Seen) Put()
        {
            var element = new SceneObject("element", row);
            element.Add<SizeHints>(hints => (hints.Width, hints.Height) = (100, 100));
            var seen = new SceneObject("seen", element).Rect;
            seen.Fill();
            return (element.Add<RowFollower>(follower => follower.Moved = seen), seen);
        }
    }

    [Fact]
    public void A_pivot_continues_from_its_current_value_and_can_be_set_at_once()
    {
        var tweener = thing.Add<PivotTweener>(t =>
        {
            t.OutPivot = new(0, 1);
            t.InPivot = new(0, 0);
            t.TweenCurveIn = Curve.Line();
            t.TweenCurveOut = Curve.Line();
        });
        tweener.SetInPosition();
        tweener.TweenOut(false, () => log.Add("out"));
        HandClock.Advance(0.25 + HandClock.FrameTime);
        Assert.Equal(0.5f, thing.Rect.Pivot.Y, 0.001f);
        tweener.TweenIn(() => log.Add("in"));
        HandClock.Advance(0.4 + HandClock.FrameTime);
        Assert.Equal(0.25f, thing.Rect.Pivot.Y, 0.001f);
        tweener.SetOutPosition();
        HandClock.Advance(1);
        Assert.Equal((new Vector2(0, 1), true), (thing.Rect.Pivot, tweener.IsOut));
        Assert.Empty(log);
    }

    [Fact]
    public void The_help_hint_repeats_its_animation_while_it_is_active()
    {
        var (box, icon) = (new SceneObject("box", thing), new SceneObject("icon", thing));
        var image = icon.Add<LineIcon>();
        thing.Add<SkuHelpTweener>(hint => (hint.Box, hint.HelpIcon) = (box.Rect, icon.Rect));
        for (var cycle = 0; cycle < 2; cycle++)
        {
            Assert.Equal((0, 0, 0.32f), (box.Rect.Position2.X, image.Tint.A, icon.Place.LocalScale.X));
            HandClock.Advance(1.25);
            Assert.InRange(image.Tint.A, 0.4f, 0.6f);
            HandClock.Advance(1);
            Assert.Equal((29, 1, 1), (box.Rect.Position2.X, image.Tint.A, icon.Place.LocalScale.X));
            HandClock.Advance(1.3); // a cycle takes 3.5 s and the frames in which its halves begin
        }
        HandClock.Advance(1);
        thing.Active = false;
        thing.Active = true;
        Assert.Equal((0, 0, 0.32f), (box.Rect.Position2.X, image.Tint.A, icon.Place.LocalScale.X));
    }
}
