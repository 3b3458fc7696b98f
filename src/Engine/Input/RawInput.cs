using System.Numerics;
using Engine.Layout;
using Engine.Time;

namespace Engine.Input;

/// <summary>
/// Collects the changes of pointers and keys that the window, or a simulated hand, reports; they take effect at the start of the next
/// frame. Points are device pixels from the bottom left; with a canvas beside the device, pixels of that canvas. Fingers count from 0,
/// mouse buttons are −1, −2 and −3.
/// </summary>
internal static class RawInput
{
    private static readonly Queue<RawChange> waiting = new();

    static RawInput() => StaticState.Cleared += waiting.Clear;

    public static void PointerMoved(int id, Vector2 pixel, Canvas? beside = null) => Add(new(RawKind.Moved, id, pixel, beside));
    public static void PointerPressed(int id, Vector2 pixel, Canvas? beside = null) => Add(new(RawKind.Pressed, id, pixel, beside));
    public static void PointerReleased(int id, Vector2 pixel, Canvas? beside = null) => Add(new(RawKind.Released, id, pixel, beside));

    /// <summary>Reports that the system has taken the touch away, for example for a gesture of its own.</summary>
    public static void PointerCancelled(int id, Vector2 pixel, Canvas? beside = null) => Add(new(RawKind.Cancelled, id, pixel, beside));

    /// <summary>Reports steps of the wheel: x to the right, y away from the user.</summary>
    public static void WheelTurned(Vector2 steps, Vector2 pixel, Canvas? beside = null) =>
        Add(new(RawKind.Wheel, -1, pixel, beside) { Steps = steps });

    /// <summary>Reports a pressed key by its USB usage code.</summary>
    public static void KeyDown(int usage) => Add(new(RawKind.KeyDown, usage));
    public static void KeyUp(int usage) => Add(new(RawKind.KeyUp, usage));

    public static void TextTyped(string text) => Add(new(RawKind.Text, 0) { Text = text });

    /// <summary>Releases all pointers and keys, because the window has lost the focus.</summary>
    public static void ReleaseAll() => Add(new(RawKind.AllReleased, 0));

    /// <summary>Installed after the window's own hook, so that its events are handled in the same frame.</summary>
    internal static void Install() => Loop.Every(Phase.Input, Play);

    private static void Add(in RawChange change) => waiting.Enqueue(change);

    private static void Play()
    {
        Touches.BeginFrame();
        Keys.BeginFrame();
        for (var left = waiting.Count; left > 0 && !BelongsToNextFrame(waiting.Peek()); left--) Play(waiting.Dequeue());
    }

    /// <summary>
    /// Whether a change would get lost or out of order in this frame. A frame notices each key only once, and text fields obey keys only
    /// after all text has been typed, in an order of their own; in a long frame, a fast writer does several things.
    /// </summary>
    private static bool BelongsToNextFrame(in RawChange change) => change.Kind switch
    {
        RawKind.KeyDown => Keys.HaveEdited || (!Keys.IsHeld((Key)change.Id) && Keys.WentDown((Key)change.Id)),
        RawKind.KeyUp => Keys.HaveEdited && (Key)change.Id >= Key.LeftControl, // a modifier belongs to the key that was pressed with it
        RawKind.Text => Keys.HaveEdited,
        _ => false,
    };

    private static void Play(in RawChange change)
    {
        switch (change.Kind)
        {
            case RawKind.KeyDown: Keys.Take((Key)change.Id, isDown: true); break;
            case RawKind.KeyUp: Keys.Take((Key)change.Id, isDown: false); break;
            case RawKind.Text: Keys.Type(change.Text!); break;
            case RawKind.AllReleased:
                Keys.ReleaseAll();
                Touches.CancelAll();
                Pointers.ReleaseAll();
                break;
            default:
                Touches.Take(change);
                Pointers.Take(change);
                break;
        }
    }
}

internal enum RawKind : byte { Moved, Pressed, Released, Cancelled, Wheel, KeyDown, KeyUp, Text, AllReleased }

/// <summary>One change; the id is that of a pointer or a key.</summary>
internal readonly record struct RawChange(RawKind Kind, int Id, Vector2 Pixel = default, Canvas? Beside = null)
{
    public Vector2 Steps { get; init; }
    public string? Text { get; init; }
}
