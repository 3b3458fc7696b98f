using System.Numerics;
using Engine.Controls;
using Engine.Input;
using Engine.Layout;
using Engine.Objects;
using Engine.Time;

namespace Engine.Tests.Input;

public sealed class InputTests : IDisposable
{
    private static readonly List<string> heard = [];
    private readonly EngineRun run = EngineRun.StartByHand();
    private readonly Canvas canvas = Canvas.New("screen");

    public InputTests() => heard.Clear();
    public void Dispose() => run.Dispose();

    private class Taker : Component, ITakesPresses, ITakesClicks
    {
        public bool PassesOn;
        void ITakesPresses.Pressed(Pointer pointer) => Hear("press", pointer);
        void ITakesPresses.Released(Pointer pointer) => Hear("release", pointer);
        void ITakesClicks.Clicked(Pointer pointer) => Hear($"click {pointer.ClickCount}", pointer);

        private void Hear(string what, Pointer pointer)
        {
            heard.Add($"{Name} {what}");
            if (PassesOn) pointer.PassOn();
        }
    }

    private sealed class Dragged : Component, ITakesDrags
    {
        void ITakesDrags.DragBegan(Pointer pointer) => heard.Add($"{Name} begin {pointer.Position - pointer.PressPosition}");
        void ITakesDrags.Dragged(Pointer pointer) => heard.Add($"{Name} drag {pointer.Movement}");
        void ITakesDrags.DragEnded(Pointer pointer) => heard.Add($"{Name} end");
    }

    private T Box<T>(string name, SceneObject parent, float size) where T : Component, new()
    {
        var box = new SceneObject(name, parent);
        box.Rect.Pin(Vector2.Zero, Vector2.Zero, new(size));
        box.Add<Shape>();
        return box.Add<T>();
    }

    private static string[] Heard()
    {
        HandClock.Advance(HandClock.FrameTime);
        var taken = heard.ToArray();
        heard.Clear();
        return taken;
    }

    [Fact]
    public void The_second_tap_of_a_double_tap_does_not_reach_what_lay_behind_the_first()
    {
        Box<Taker>("behind", canvas.Object, 300);
        var question = Box<Taker>("question", canvas.Object, 200);
        Hand.Tap(new(100, 100));
        question.Object.DestroyNow();
        Hand.Tap(new(104, 100));
        Assert.Equal(["question press", "question release", "question click 1"], Heard());
        Hand.Tap(new(250, 250)); // another place
        Assert.Contains("behind click 1", Heard());
        HandClock.Advance(0.5);
        Hand.Tap(new(104, 100));
        Assert.Contains("behind click 1", Heard());
    }

    [Fact]
    public void The_nearest_handler_has_the_touch_and_may_pass_it_on()
    {
        var outer = Box<Taker>("outer", canvas.Object, 300);
        var inner = Box<Taker>("inner", outer.Object, 200);
        Box<SizeHints>("plain", inner.Object, 100);
        Hand.Press(new(50, 50));
        Hand.Release(new(150, 150));
        Assert.Equal(["inner press", "inner release", "inner click 1"], Heard());

        inner.PassesOn = true;
        Hand.Press(new(50, 50));
        Hand.Release(new(50, 50));
        Assert.Equal(["inner press", "outer press", "inner release", "outer release", "inner click 2", "outer click 2"], Heard());
        inner.On = false;
        Hand.Press(new(50, 50));
        Hand.Release(new(500, 50));
        Assert.Equal(["outer press", "outer release"], Heard());
    }

    [Fact]
    public void A_drag_that_begins_on_a_button_takes_its_press_away()
    {
        var area = Box<Dragged>("area", canvas.Object, 300);
        Box<Taker>("button", area.Object, 100);
        Hand.Press(new(50, 50));
        Hand.Move(new(60, 50));
        Assert.Equal(["button press"], Heard());
        Hand.Move(new(62, 50));
        Hand.Move(new(162, 50));
        Hand.Release(new(50, 50));
        Assert.Equal(["area begin <12, 0>", "button release", "area drag <2, 0>", "area drag <100, 0>", "area end"], Heard());
    }

    [Fact]
    public void Every_handler_that_got_the_press_gets_its_release_and_a_drag_releases_all_but_the_dragged_one()
    {
        var outer = Box<Taker>("outer", canvas.Object, 300);
        var view = Box<ScrollView>("view", outer.Object, 200);
        var inner = Box<Taker>("inner", view.Object, 100);
        inner.PassesOn = true;
        Hand.Press(new(50, 50));
        Assert.Equal(["inner press", "outer press"], Heard());
        Hand.Move(new(80, 50));
        Assert.Equal(["inner release", "outer release"], Heard());
        Hand.Release(new(80, 50));
        Assert.Empty(Heard());
    }

    [Fact]
    public void Held_keys_and_touches_are_released_when_the_focus_or_the_input_is_lost()
    {
        Box<Taker>("button", canvas.Object, 100);
        Hand.Press(new(50, 50));
        RawInput.KeyDown((int)Key.Space);
        Assert.Equal(["button press"], Heard());
        RawInput.ReleaseAll();
        Assert.Equal(["button release"], Heard());
        Assert.Equal((false, TouchPhase.Cancelled), (Keys.AnyHeld, Assert.Single(Touches.All).Phase));

        Hand.Press(new(50, 50));
        Assert.Equal(["button press"], Heard());
        Pointers.On = false;
        Hand.Release(new(50, 50));
        Hand.Press(new(50, 50));
        Assert.Equal(["button release"], Heard());
        Assert.True(Touches.All.Count > 0);

        // Switching off the app's input does not affect controls beside the device.
        var beside = Canvas.New("beside");
        beside.PictureSize = new(100, 100);
        Box<Taker>("tool", beside.Object, 100);
        RawInput.PointerPressed(1, new(50, 50), beside);
        Assert.Equal(["tool press"], Heard());
        Pointers.On = true;
        Pointers.On = false;
        RawInput.PointerReleased(1, new(50, 50), beside);
        Assert.Equal(["tool release", "tool click 1"], Heard());
    }

    [Fact]
    public void Every_touch_is_seen_as_begun_and_as_ended()
    {
        Hand.Press(new(10, 20));
        Hand.Release(new(10, 20));
        Hand.Press(new(30, 30), finger: 1);
        HandClock.Advance(HandClock.FrameTime);
        Assert.Equal([new(0, TouchPhase.Began, new(10, 20), default, 1), new Touch(1, TouchPhase.Began, new(30, 30), default, 1)],
            Touches.All);

        Hand.Move(new(35, 30), finger: 1);
        Hand.Move(new(40, 31), finger: 1);
        HandClock.Advance(HandClock.FrameTime);
        Assert.Equal(TouchPhase.Ended, Touches.All[0].Phase);
        Assert.Equal(new Touch(1, TouchPhase.Moved, new(40, 31), new(10, 1), 1), Touches.All[1]);

        HandClock.Advance(HandClock.FrameTime);
        Assert.Equal(TouchPhase.Still, Assert.Single(Touches.All).Phase);
        RawInput.PointerPressed(-1, new(1, 1));
        HandClock.Advance(HandClock.FrameTime);
        Assert.Equal([1, 0], Touches.All.Select(touch => touch.Id));
    }

    [Fact]
    public void A_key_goes_down_once()
    {
        RawInput.KeyDown((int)Key.Escape);
        RawInput.KeyDown((int)Key.Escape);
        HandClock.Advance(HandClock.FrameTime);
        Assert.True(Keys.WentDown(Key.Escape) && Keys.IsHeld(Key.Escape));
        RawInput.KeyDown((int)Key.Escape);
        HandClock.Advance(HandClock.FrameTime);
        Assert.True(!Keys.WentDown(Key.Escape) && Keys.IsHeld(Key.Escape));
    }
}
