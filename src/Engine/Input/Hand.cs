using System.Numerics;
using Engine.Layout;
using Engine.Objects;
using Engine.Time;

namespace Engine.Input;

/// <summary>
/// Simulates a finger on the device's screen and the keyboard, as the window would report them. Points are device pixels from the bottom
/// left.
/// </summary>
public static class Hand
{
    public static void Press(Vector2 pixel, int finger = 0) => RawInput.PointerPressed(finger, pixel);
    public static void Move(Vector2 pixel, int finger = 0) => RawInput.PointerMoved(finger, pixel);
    public static void Release(Vector2 pixel, int finger = 0) => RawInput.PointerReleased(finger, pixel);

    /// <summary>Takes the touch away as the system does.</summary>
    public static void Cancel(Vector2 pixel, int finger = 0) => RawInput.PointerCancelled(finger, pixel);

    /// <summary>Presses and releases over two frames, by the hand-driven clock.</summary>
    public static void Tap(Vector2 pixel)
    {
        Press(pixel);
        HandClock.Advance(HandClock.FrameTime * 2);
        Release(pixel);
        HandClock.Advance(HandClock.FrameTime);
    }

    /// <param name="across">The position within the rectangle's width, from 0 to 1; used to set sliders.</param>
    public static void Tap(UiRect rect, float across = 0.5f)
    {
        var beside = CanvasBeside(rect.Object);
        var at = Point(rect, new(across, 0.5f));
        RawInput.PointerPressed(0, at, beside);
        HandClock.Advance(HandClock.FrameTime * 2);
        RawInput.PointerReleased(0, at, beside);
        HandClock.Advance(HandClock.FrameTime);
    }

    /// <summary>Turns the mouse wheel: x to the right, y away from the user.</summary>
    public static void Turn(Vector2 steps, Vector2 pixel) => RawInput.WheelTurned(steps, pixel);

    /// <summary>Drags from one point to another, in as many frames as fit into the time.</summary>
    public static void Drag(Vector2 from, Vector2 to, double seconds = 0.2)
    {
        Press(from);
        var steps = Math.Max((int)Math.Round(seconds / HandClock.FrameTime), 1);
        for (var step = 1; step <= steps; step++)
        {
            HandClock.Advance(HandClock.FrameTime);
            Move(Vector2.Lerp(from, to, (float)step / steps));
        }
        Release(to);
        HandClock.Advance(HandClock.FrameTime);
    }

    public static void Type(string text) => RawInput.TextTyped(text);

    /// <summary>Holds a key down until it is released.</summary>
    public static void Hold(Key key) => RawInput.KeyDown((int)key);
    public static void LetGo(Key key) => RawInput.KeyUp((int)key);

    /// <summary>Presses and releases the key with this USB usage code.</summary>
    public static void Strike(int usage)
    {
        RawInput.KeyDown(usage);
        HandClock.Advance(HandClock.FrameTime);
        RawInput.KeyUp(usage);
        HandClock.Advance(HandClock.FrameTime);
    }

    public static Vector2 Middle(UiRect rect) => Point(rect, new(0.5f));

    /// <summary>Returns the canvas around the object if it is beside the device's screen, and so has a picture of its own.</summary>
    private static Canvas? CanvasBeside(SceneObject? at)
    {
        for (; at is not null; at = at.Parent)
            if (at.Get<Canvas>() is { PictureSize: not null } canvas) return canvas;
        return null;
    }

    private static Vector2 Point(UiRect rect, Vector2 part)
    {
        var point = rect.PointToWorld(new(rect.Min + rect.Size * part, 0));
        return new(point.X, point.Y);
    }
}
