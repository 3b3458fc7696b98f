using System.Numerics;
using Engine.Layout;

namespace Engine.Input;

/// <summary>
/// Where the window, and whoever plays a hand by code, tells what pointers and keys do. Points are device pixels from
/// the bottom left; with a canvas beside the device, pixels of that canvas. Fingers count from 0, mouse buttons are
/// −1, −2 and −3.
/// </summary>
internal static class RawInput
{
    public static event Action<RawPointer>? PointerChanged;
    public static event Action<RawKey>? KeyChanged;
    public static event Action<string>? Typed;
    public static event Action? AllReleased;

    public static void PointerMoved(int id, Vector2 pixel, Canvas? beside = null) =>
        PointerChanged?.Invoke(new(RawChange.Moved, id, pixel, beside));

    public static void PointerPressed(int id, Vector2 pixel, Canvas? beside = null) =>
        PointerChanged?.Invoke(new(RawChange.Pressed, id, pixel, beside));

    public static void PointerReleased(int id, Vector2 pixel, Canvas? beside = null) =>
        PointerChanged?.Invoke(new(RawChange.Released, id, pixel, beside));

    /// <summary>Steps of the wheel: x to the right, y away from the hand.</summary>
    public static void WheelTurned(Vector2 steps, Vector2 pixel, Canvas? beside = null) =>
        PointerChanged?.Invoke(new(RawChange.Wheel, -1, pixel, beside) { Wheel = steps });

    /// <summary>Keys are known by their USB usage codes.</summary>
    public static void KeyDown(int usage) => KeyChanged?.Invoke(new(usage, IsDown: true));
    public static void KeyUp(int usage) => KeyChanged?.Invoke(new(usage, IsDown: false));

    public static void TextTyped(string text) => Typed?.Invoke(text);

    /// <summary>The window lost the focus: nothing is held any more.</summary>
    public static void ReleaseAll() => AllReleased?.Invoke();

    internal static void Install() => (PointerChanged, KeyChanged, Typed, AllReleased) = (null, null, null, null);
}

internal enum RawChange { Moved, Pressed, Released, Wheel }

internal readonly record struct RawPointer(RawChange Change, int Id, Vector2 Pixel, Canvas? Beside)
{
    public Vector2 Wheel { get; init; }
}

internal readonly record struct RawKey(int Usage, bool IsDown);
