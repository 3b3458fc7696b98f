using System.Numerics;
using Engine.Controls;
using Engine.Input;
using Engine.Layout;
using Engine.Time;

namespace Engine.Tests.Controls;

public sealed class ScrollViewTests : IDisposable
{
    private readonly EngineRun run = EngineRun.StartByHand();
    private readonly Canvas canvas = Canvas.New("screen");
    private readonly ScrollView view;

    public ScrollViewTests()
    {
        view = canvas.Object.PutScrollView("list");
        view.Rect.Pin(Vector2.Zero, new(100, 100), new(200, 300));
        for (var i = 0; i < 10; i++) view.Content!.Put<SizeHints>($"row {i}", hints => hints.Height = 100);
        HandClock.Advance(HandClock.FrameTime);
    }

    public void Dispose() => run.Dispose();

    [Fact]
    public void Positions_are_read_and_set_from_start_and_top()
    {
        Assert.Equal((new Vector2(0, 1), new Vector2(0, 700)), (view.Position, view.Hidden));
        view.Position = new(0, 0);
        Assert.Equal(100, view.Content!.Child("row 9")!.Place.PointToWorld(new(0, -50, 0)).Y, 2);
        view.Position = new(0, 0.5f);
        Assert.Equal(0.5f, view.Position.Y, 4);

        foreach (var row in view.Content.Children)
            if (row.Name != "row 0") row.Active = false;
        HandClock.Advance(1);
        Assert.Equal(new Vector2(0, 1), view.Position);
        Assert.Equal(400, view.Content.Child("row 0")!.Place.PointToWorld(new(0, 50, 0)).Y, 2);
    }

    [Fact]
    public void A_pulled_list_springs_back_and_a_thrown_one_glides_on()
    {
        Hand.Press(new(200, 200));
        HandClock.Advance(HandClock.FrameTime);
        Hand.Move(new(200, 100));
        HandClock.Advance(HandClock.FrameTime);
        Assert.True(view.Position.Y > 1);
        Hand.Release(new(200, 100));
        HandClock.Advance(2);
        Assert.Equal(1, view.Position.Y, 4);

        Hand.Drag(new(200, 120), new(200, 320), 0.1);
        var left = view.Position.Y;
        HandClock.Advance(2);
        Assert.True(view.Position.Y < left - 0.05f, $"{left} to {view.Position.Y}");
        var rest = view.Position.Y;
        HandClock.Advance(5);
        Assert.Equal(rest, view.Position.Y);
    }

    [Fact]
    public void A_drag_that_starts_on_a_button_scrolls_and_does_not_click()
    {
        var clicks = 0;
        var button = view.Content!.PutButton("button", "Press");
        button.Clicked += () => clicks++;
        button.Object.ChildIndex = 0;
        HandClock.Advance(HandClock.FrameTime);
        var middle = Hand.Middle(button.Rect);
        Hand.Drag(middle, middle + new Vector2(0, 20));
        Assert.Equal((0, false), (clicks, button.IsPressed));
        Assert.True(view.Position.Y < 1);

        view.Position = new(0, 1);
        middle = Hand.Middle(button.Rect);
        Hand.Drag(middle, middle + new Vector2(0, 9));
        Assert.Equal(1, clicks);
    }

    [Fact]
    public void The_wheel_goes_to_the_view_around_when_the_inner_one_is_at_its_end()
    {
        var inner = view.Content!.PutScrollView("inner");
        inner.Object.Add<SizeHints>().Height = 100;
        inner.Object.ChildIndex = 0;
        inner.Content!.Put<SizeHints>("row", hints => hints.Height = 130);
        HandClock.Advance(HandClock.FrameTime);
        var point = Hand.Middle(inner.Rect);
        Turn();
        Assert.Equal((0, 1), (inner.Position.Y, view.Position.Y));
        Turn();
        Assert.Equal(700, view.Position.Y * view.Hidden.Y, 1);

        void Turn()
        {
            RawInput.WheelTurned(new(0, -1), point);
            HandClock.Advance(1);
        }
    }
}
