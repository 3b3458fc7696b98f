using System.Numerics;
using Engine.Input;
using Engine.Time;
using InstructionsPlatform.StepView;

namespace InstructionsPlatform.Tests.StepView;

/// <summary>Touches on a tablet of 1280 × 800 pixels, 160 an inch.</summary>
public sealed class GestureTests : StepViewTest
{
    private static readonly Vector2 middle = new(640, 400);

    public GestureTests()
    {
        Camera.Target = null;
        HandClock.Advance(1);
    }

    [Fact]
    public void One_finger_turns_the_model_and_its_middle_stays_where_it_is()
    {
        Drag((0, middle, new(160, 80)));
        Assert.Equal(20, Camera.Place.Position.Length(), 3);
        AssertClose(middle, PixelOf(Vector3.Zero), 0.5f);
        var angles = Camera.Place.Angles;
        Assert.Equal((325, 70), ((int)MathF.Round(angles.X), (int)MathF.Round(angles.Y))); // a drag of an inch turns by 70 degrees
        Assert.Equal(0, angles.Z, 2);

        // However often the model is turned over, it never stands upside down, and its place does not drift.
        for (var i = 0; i < 5; i++) Drag((0, middle, new(0, 350)));
        Assert.True(Camera.Place.Up.Y > 0);
        for (var i = 0; i < 20; i++) Drag((0, middle, new(300, -200)), (0, middle, new(-300, 200)));
        AssertClose(middle, PixelOf(Vector3.Zero), 0.5f);
        Assert.Equal(20, Camera.Place.Position.Length(), 2);
        Assert.Equal(0, Camera.Place.Right.Y, 3);
    }

    [Fact]
    public void Two_fingers_hold_what_they_touch_while_they_move_and_pinch()
    {
        var (one, other) = (middle + new Vector2(-60, 0), middle + new Vector2(60, 0)); // both on the middle brick
        Hand.Press(one, 0);
        Hand.Press(other, 1);
        HandClock.Advance(0.05);
        Vector2 ToMove(int step) => new(step * 3, step * 2);
        Vector2 ToSpread(int step) => new(step * 4, 0);
        for (var step = 1; step <= 30; step++) Move(one + ToMove(step), other + ToMove(step));
        var (a, b) = (PointAt(one + ToMove(30)), PointAt(other + ToMove(30)));
        for (var step = 1; step <= 30; step++) Move(one + ToMove(30) - ToSpread(step), other + ToMove(30) + ToSpread(step));
        AssertClose(one + ToMove(30) - ToSpread(30), PixelOf(a), 8); // a finger has to move a little before a gesture begins
        AssertClose(other + ToMove(30) + ToSpread(30), PixelOf(b), 8);
        Assert.InRange(Camera.Place.Position.Z, -13, -5);

        // Lifting a finger does not move the camera, and neither does a small movement of the remaining one.
        var before = (Camera.Place.Position, Camera.Place.Rotation);
        Hand.Release(other + ToMove(30) + ToSpread(30), 1);
        HandClock.Advance(0.03);
        Hand.Move(one + ToMove(30) - ToSpread(30) + new Vector2(3, 4), 0);
        HandClock.Advance(0.03);
        Hand.Release(one + ToMove(30) - ToSpread(30) + new Vector2(5, 5), 0);
        HandClock.Advance(1);
        Assert.Equal(before, (Camera.Place.Position, Camera.Place.Rotation));

        void Move(Vector2 first, Vector2 second)
        {
            Hand.Move(first, 0);
            Hand.Move(second, 1);
            HandClock.Advance(HandClock.FrameTime);
        }
    }

    [Fact]
    public void The_model_cannot_be_moved_off_the_screen()
    {
        for (var i = 0; i < 12; i++) Drag((0, new(100, 100), new(600, 500)), (1, new(200, 100), new(600, 500)));
        AssertInView();
        for (var i = 0; i < 8; i++) Drag((0, middle, new(0, 300)), (1, middle + new Vector2(0, -50), new(0, -300)));
        AssertInView();
        Assert.InRange(Camera.Place.Position.Length(), 3, 45);
        for (var i = 0; i < 8; i++) Drag((0, middle, new(500, 0)), (1, middle + new Vector2(0, -350), new(500, 0)));
        Drag((0, middle, new(300, 200)));
        AssertInView();
        for (var i = 0; i < 8; i++) Drag((0, new(640, 780), new(0, -350)), (1, new(640, 20), new(0, 350)));
        AssertInView();
        Assert.InRange(Camera.Place.Position.Length(), 3, 45);

        Tap(middle);
        Tap(middle);
        HandClock.Advance(1);
        Assert.Equal(Front.Position, Camera.Place.Position);
        Assert.Single(Heard.OfType<CameraReachedTheConfiguredPositionEventArgument>());

        void AssertInView() => Assert.True(Bricks.Any(brick => PixelOf(brick.Place.Position) is { X: > 0 and < 1280, Y: > 0 and < 800 }),
            $"From {Camera.Place.Position} at {string.Join(' ', Bricks.Select(brick => PixelOf(brick.Place.Position)))}");
    }

    [Fact]
    public void After_a_move_the_model_turns_about_what_is_in_the_middle_of_the_free_area()
    {
        var beside = Look(0); // as for a panel at the left
        beside.Position = beside.Position with { X = -2 };
        View.SetGesturesReferenceCameraData(beside);
        View.MoveCamera(beside, 0);
        var free = PixelOf(Vector3.Zero);
        Assert.InRange(free.X, 740, 900);

        Hand.Turn(new(0, 1), free);
        HandClock.Advance(1);
        Drag((0, middle, new(200, 0)));
        AssertClose(free, PixelOf(Vector3.Zero), 2); // the model has stayed there

        View.MoveCamera(beside, 0);
        Drag((-2, free, new(-150, 0)));
        var found = PointAt(free);
        Assert.InRange(found.X, 1.5f, 2.5f);
        Drag((0, middle, new(100, 0)));
        AssertClose(free, PixelOf(found), 2);
    }

    [Fact]
    public void A_mouse_does_the_same()
    {
        Drag((-1, middle, new(160, 0)));
        Assert.Equal(70, Camera.Place.Angles.Y, 1);
        View.ResetCameraPosition(0);
        Drag((-2, middle, new(100, 50)));
        AssertClose(middle + new Vector2(100, 50), PixelOf(new(0, 0, -0.5f)), 1);

        View.ResetCameraPosition(0);
        Drag((-1, middle, new(100, 50)), (-2, middle, new(100, 50)));
        AssertClose(middle + new Vector2(100, 50), PixelOf(new(0, 0, -0.5f)), 1);
        Assert.Equal(-20, Camera.Place.Position.Z, 0.01f);

        View.ResetCameraPosition(0);
        var (corner, before) = (PixelOf(new(2.5f, 0.5f, -0.5f)), Camera.Place.Position.Z);
        Hand.Turn(new(0, 2), corner);
        HandClock.Advance(0.1);
        Hand.Turn(new(0, 1), corner);
        HandClock.Advance(1);
        AssertClose(corner, PixelOf(new(2.5f, 0.5f, -0.5f)), 1);
        Assert.InRange(Camera.Place.Position.Z / before, 0.6f, 0.7f);
    }

    [Fact]
    public void A_tap_waits_for_a_double_tap_and_finds_the_brick_below_it()
    {
        View.SetShouldCreateBrickColliders(true);
        Tap(PixelOf(new(2, 0, -0.5f)));
        Assert.Empty(Heard.OfType<BrickTappedEventArgument>());
        HandClock.Advance(0.6);
        Assert.Same(Bricks[2], Assert.Single(Heard.OfType<BrickTappedEventArgument>()).Brick);
        Tap(new(5, 5));
        Tap(middle);
        Tap(middle);
        HandClock.Advance(2);
        Hand.Press(middle);
        HandClock.Advance(0.1);
        Hand.Cancel(middle);
        HandClock.Advance(2);
        Assert.Single(Heard.OfType<BrickTappedEventArgument>());
    }

    [Fact]
    public void Fingers_that_are_down_when_input_goes_off_are_forgotten()
    {
        Hand.Press(middle, 0);
        HandClock.Advance(0.1);
        View.DisableInput();
        Hand.Release(middle, 0);
        HandClock.Advance(0.1);
        View.EnableInput();
        Drag((0, middle, new(160, 0)));
        Assert.Equal(70, Camera.Place.Angles.Y, 1);
        View.SetupAllowedGestures(Gestures.None);
        Drag((0, middle, new(160, 0)));
        Assert.Equal(70, Camera.Place.Angles.Y, 1);
    }

    private static void Drag(params (int Finger, Vector2 From, Vector2 Way)[] moves)
    {
        if (moves.Length == 2 && moves[0].Finger == moves[1].Finger)
        {
            Drag(moves[0]);
            Drag(moves[1]);
            return;
        }
        foreach (var (finger, from, _) in moves) Hand.Press(from, finger);
        for (var step = 1; step <= 20; step++)
        {
            HandClock.Advance(HandClock.FrameTime);
            foreach (var (finger, from, way) in moves) Hand.Move(from + way * step / 20, finger);
        }
        HandClock.Advance(HandClock.FrameTime);
        foreach (var (finger, from, way) in moves) Hand.Release(from + way, finger);
        HandClock.Advance(0.6);
    }

    private static void Tap(Vector2 pixel) => Hand.Tap(pixel);
    private Vector2 PixelOf(Vector3 point) => Camera.WorldToScreen(point) is var seen ? new(seen.X, seen.Y) : default;

    /// <summary>The point on the front of the bricks that is drawn at this pixel.</summary>
    private Vector3 PointAt(Vector2 pixel) => Camera.ScreenToWorld(new(pixel, -0.5f - Camera.Place.Position.Z));

    private static void AssertClose(Vector2 expected, Vector2 actual, float within) =>
        Assert.True(Vector2.Distance(expected, actual) <= within, $"{actual} is not within {within} of {expected}");
}
