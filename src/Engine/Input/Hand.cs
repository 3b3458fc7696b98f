using System.Numerics;
using Engine.Layout;
using Engine.Time;

namespace Engine.Input;

/// <summary>
/// Plays a finger on the device's glass and the keyboard by code, as the window would report them. Points are device
/// pixels from the bottom left.
/// </summary>
public static class Hand
{
    public static void Press(Vector2 pixel, int finger = 0) => RawInput.PointerPressed(finger, pixel);
    public static void Move(Vector2 pixel, int finger = 0) => RawInput.PointerMoved(finger, pixel);
    public static void Release(Vector2 pixel, int finger = 0) => RawInput.PointerReleased(finger, pixel);

    /// <summary>Presses and releases over two frames, by the hand-driven clock.</summary>
    public static void Tap(Vector2 pixel)
    {
        Press(pixel);
        HandClock.Advance(HandClock.FrameTime * 2);
        Release(pixel);
        HandClock.Advance(HandClock.FrameTime);
    }

    public static void Tap(UiRect rect) => Tap(Middle(rect));

    /// <summary>Moves a finger from one point to another in as many frames as the time holds.</summary>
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

    /// <summary>Strikes the key with this USB usage code.</summary>
    public static void Strike(int usage)
    {
        RawInput.KeyDown(usage);
        HandClock.Advance(HandClock.FrameTime);
        RawInput.KeyUp(usage);
        HandClock.Advance(HandClock.FrameTime);
    }

    public static Vector2 Middle(UiRect rect)
    {
        var middle = rect.PointToWorld(new((rect.Min + rect.Max) / 2, 0));
        return new(middle.X, middle.Y);
    }
}
