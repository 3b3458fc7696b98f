using System.Numerics;
using Engine.Controls;
using Engine.Input;
using Engine.Layout;
using Engine.Motion;
using Engine.Objects;
using Engine.Time;

namespace Engine.Tests.Input;

/// <summary>What follows from each gesture, on a list with a card that can be pressed and free space below it.</summary>
public sealed class PointerTests : IDisposable
{
    private const float X = 100, OnCard = 250, BelowCard = 50;
    private readonly EngineRun run = EngineRun.StartByHand();
    private readonly ScrollView list;
    private readonly Card card;
    private readonly Dictionary<int, float> fingers = [];

    private sealed class Card : Component, ITakesPresses, ITakesClicks
    {
        public string Heard = "";
        void ITakesPresses.Pressed(Pointer pointer) => Heard += "press ";
        void ITakesPresses.Released(Pointer pointer) => Heard += "release ";
        void ITakesClicks.Clicked(Pointer pointer) => Heard += "click ";
    }

    public PointerTests()
    {
        list = Canvas.New("screen").Object.PutScrollView("list");
        list.Rect.Pin(Vector2.Zero, Vector2.Zero, new(300));
        card = list.Content!.Put<Card>("card");
        card.Object.Add<Shape>();
        card.Object.Add<SizeHints>().Height = 200;
        list.Content!.Put<SizeHints>("more", static hints => hints.Height = 5000);
        HandClock.Advance(HandClock.FrameTime);
        list.Position = new(0, 1);
    }

    public void Dispose() => run.Dispose();

    private float Scrolled => (1 - list.Position.Y) * list.Hidden.Y;

    /// <summary>
    /// Plays a gesture, one step a frame: "down" presses the card and "below" the space below it, a number moves up by so many points,
    /// "rest" waits, "up" releases and "cancel" takes the touch away. A second finger's steps begin with "2:".
    /// </summary>
    private void Play(string gesture)
    {
        foreach (var step in gesture.Split(' '))
        {
            var (finger, what) = step.StartsWith("2:", StringComparison.Ordinal) ? (1, step[2..]) : (0, step);
            if (what is "down" or "below") fingers[finger] = what == "down" ? OnCard : BelowCard;
            else if (float.TryParse(what, out var way)) fingers[finger] += way;
            var at = new Vector2(X, fingers[finger]);
            switch (what)
            {
                case "down" or "below": Hand.Press(at, finger); break;
                case "up": Hand.Release(at, finger); break;
                case "cancel": Hand.Cancel(at, finger); break;
                case "rest": HandClock.Advance(0.3); break;
                default: Hand.Move(at, finger); break;
            }
            HandClock.Advance(HandClock.FrameTime);
        }
    }

    [Theory]
    [InlineData("down up", "press release click ", 0, 0)]
    [InlineData("down rest up", "press release click ", 0, 0)]
    [InlineData("down 5 4 rest up", "press release click ", 0, 0)] // a finger slips when it taps
    [InlineData("down 6 5 rest up", "press release ", 11, 11)]
    [InlineData("down cancel", "press release ", 0, 0)]
    [InlineData("below 5 rest up", "", 0, 0)]
    [InlineData("below 6 rest up", "", 6, 6)]
    [InlineData("below 60 60 rest up", "", 120, 120)] // what was placed stays there
    [InlineData("below 60 60 cancel", "", 120, 120)]
    [InlineData("below 20 20 20 20 20 20 up", "", 120, 720)] // a flick goes on with the finger's speed, 1200 points per second
    [InlineData("below 60 2:down 2:-40 30 rest 2:up up", "", 90, 90)] // the second finger neither moves nor presses anything
    [InlineData("below 60 2:below 2:20 up 2:20 2:rest 2:up", "", 80, 80)] // but goes on when the first one has left
    [InlineData("down 2:down 20 2:20 rest up 2:up", "press press release release ", 20, 20)]
    public void Each_gesture_has_one_effect(string gesture, string heard, float scrolled, float later)
    {
        Play(gesture);
        Assert.Equal(heard, card.Heard);
        Assert.Equal(scrolled, Scrolled, tolerance: scrolled == later ? 0.01 : 20);
        HandClock.Advance(4);
        Assert.Equal(later, Scrolled, tolerance: scrolled == later ? 0.01 : 40);
    }

    [Fact]
    public void A_touch_on_gliding_content_only_stops_it()
    {
        Play("below 10 10 10 10 10 up");
        Play("down");
        var stopped = Scrolled;
        Play("rest up");
        Assert.Equal(("", stopped), (card.Heard, Scrolled));
        Play("down up");
        Assert.Equal("press release click ", card.Heard);

        list.Speed = new(0, 40); // nearly at rest
        Play("down up");
        Assert.EndsWith("click ", card.Heard[1..]);
    }

    [Fact]
    public void What_shrinks_below_the_finger_is_still_clicked_unless_something_has_come_over_it()
    {
        var (clicks, screen) = (0, list.Object.Parent!);
        var button = screen.Put<Shape>("button").Object.Add<Button>();
        button.Object.Add<PressShrink>();
        button.Rect.Pin(Vector2.Zero, new(400, 100), new(50));
        button.Clicked += () => clicks++;
        HandClock.Advance(HandClock.FrameTime);

        var edge = new Vector2(449, 149);
        Hand.Press(edge);
        HandClock.Advance(0.2);
        Assert.NotEqual(button.Object, Canvases.At(edge)?.Object);
        Hand.Release(edge);
        HandClock.Advance(0.5);
        Assert.Equal((1, Vector3.One), (clicks, button.Place.LocalScale));

        Hand.Press(edge);
        HandClock.Advance(0.2);
        screen.Put<Shape>("question").Rect.Fill();
        Hand.Release(edge);
        HandClock.Advance(0.5);
        Assert.Equal(1, clicks);
    }

    [Theory]
    [InlineData(0)] // the middle
    [InlineData(49)] // the edge, which leaves the finger as the button shrinks
    public void What_can_no_longer_be_touched_while_it_is_pressed_is_not_clicked(float fromMiddle)
    {
        var clicks = 0;
        var group = list.Object.Parent!.Put<UiGroup>("group");
        group.Rect.Fill();
        var button = group.Object.Put<Shape>("button").Object.Add<Button>();
        button.Object.Add<PressShrink>();
        button.Rect.Pin(Vector2.Zero, new(400, 100), new(100));
        button.Clicked += () => clicks++;
        HandClock.Advance(HandClock.FrameTime);

        foreach (var leaves in (bool[])[false, true, false])
        {
            Hand.Press(new(450 + fromMiddle, 150));
            HandClock.Advance(0.2);
            group.CatchesTouches = !leaves;
            Hand.Release(new(450 + fromMiddle, 150));
            HandClock.Advance(0.5);
            group.CatchesTouches = true;
        }
        Assert.Equal(2, clicks);
    }

    [Fact]
    public void A_button_that_is_pressed_while_it_grows_still_gets_its_full_size()
    {
        var button = list.Object.Parent!.Put<Shape>("button").Object.Add<Button>();
        button.Object.Add<PressShrink>();
        button.Rect.Pin(Vector2.Zero, new(400, 100), new(50));
        for (var held = 0.05; held < 0.5; held += 0.2)
        {
            button.Place.LocalScale = new(0.3f);
            Tween.To(() => button.Place.LocalScale, size => button.Place.LocalScale = size, Vector3.One, 0.3);
            HandClock.Advance(0.05);
            Hand.Press(new(405, 105));
            HandClock.Advance(held);
            Hand.Release(new(405, 105));
            HandClock.Advance(0.5);
            Assert.Equal(Vector3.One, button.Place.LocalScale);
        }
    }

    [Fact]
    public void A_finger_holds_content_that_springs_back()
    {
        Play("down -100 -100 up");
        Play("down");
        var held = Scrolled;
        Assert.True(held < -20, $"{held}");
        Play("rest");
        Assert.Equal(held, Scrolled);
        Play("-6"); // and pulls it on from there, without a leap
        Assert.InRange(Scrolled, held - 6, held);
        Play("up");
        HandClock.Advance(2);
        Assert.Equal((0, "press release "), (Scrolled, card.Heard));
    }
}
