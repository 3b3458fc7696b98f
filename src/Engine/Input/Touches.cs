using System.Numerics;

namespace Engine.Input;

public enum TouchPhase { Began, Moved, Still, Ended, Cancelled }

/// <summary>A finger on the screen in this frame; positions are device pixels from the bottom left.</summary>
public readonly record struct Touch(int Id, TouchPhase Phase, Vector2 Position, Vector2 Movement, int TapCount);

/// <summary>
/// The fingers on the screen, whatever they touch. The left mouse button counts as finger 0. Each touch is reported at least once as begun
/// and once as ended.
/// </summary>
public static class Touches
{
    private const double TapTime = 0.3;
    private static readonly List<Touch> all = [];
    private static readonly List<int> endNext = [];
    private static (double At, Vector2 Place, int Count) lastTap;

    static Touches() => StaticState.Cleared += Forget;

    public static IReadOnlyList<Touch> All => all;

    /// <summary>The steps of the wheel in this frame.</summary>
    public static Vector2 Wheel { get; private set; }

    /// <summary>The position of the mouse or of the last finger.</summary>
    public static Vector2 Position { get; private set; }

    private static void Forget()
    {
        all.Clear();
        endNext.Clear();
        (Wheel, Position, lastTap) = (default, default, default);
    }

    internal static void BeginFrame()
    {
        Wheel = default;
        for (var i = all.Count - 1; i >= 0; i--)
        {
            var touch = all[i];
            if (touch.Phase is TouchPhase.Ended or TouchPhase.Cancelled) all.RemoveAt(i);
            else all[i] = touch with { Phase = endNext.Contains(touch.Id) ? TouchPhase.Ended : TouchPhase.Still, Movement = default };
        }
        endNext.Clear();
    }

    internal static void Take(in RawChange change)
    {
        if (change.Beside is not null) return;
        Position = change.Pixel;
        if (change.Kind == RawKind.Wheel) Wheel += change.Steps;
        if (change.Id < -1) return;
        var id = Math.Max(change.Id, 0);
        var index = all.FindIndex(touch => touch.Id == id && touch.Phase is not (TouchPhase.Ended or TouchPhase.Cancelled));
        switch (change.Kind)
        {
            case RawKind.Pressed when index < 0:
                var isAgain = Time.Clock.RealNow - lastTap.At < TapTime
                    && (lastTap.Place - change.Pixel).Length() < 20 * Devices.Device.Density;
                lastTap = (Time.Clock.RealNow, change.Pixel, isAgain ? lastTap.Count + 1 : 1);
                all.Add(new(id, TouchPhase.Began, change.Pixel, default, lastTap.Count));
                break;
            case RawKind.Moved when index >= 0:
                var touch = all[index];
                all[index] = touch with
                {
                    Phase = touch.Phase == TouchPhase.Began ? TouchPhase.Began : TouchPhase.Moved,
                    Position = change.Pixel,
                    Movement = touch.Movement + change.Pixel - touch.Position,
                };
                break;
            case RawKind.Released when index >= 0:
                if (all[index].Phase == TouchPhase.Began) endNext.Add(id);
                else all[index] = all[index] with { Phase = TouchPhase.Ended, Position = change.Pixel };
                break;
            case RawKind.Cancelled when index >= 0: all[index] = all[index] with { Phase = TouchPhase.Cancelled }; break;
        }
    }

    internal static void CancelAll()
    {
        for (var i = 0; i < all.Count; i++) all[i] = all[i] with { Phase = TouchPhase.Cancelled };
    }
}
