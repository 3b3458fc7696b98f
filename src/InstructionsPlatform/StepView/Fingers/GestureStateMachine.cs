using System.Numerics;
using ModelToolkit.Utilities;

namespace InstructionsPlatform.StepView.Fingers;

/// <summary>
/// Tells taps, turns with one finger, and moves and pinches with two. Only what fingers do while they belong together
/// counts: nothing jumps when one comes or goes. Of a mouse the left button is a finger, the others move like two, the
/// wheel pinches.
/// </summary>
public sealed class GestureStateMachine : IDisposable
{
    /// <summary>Seconds from one tap to the next.</summary>
    public const double DoubleTapDuration = 0.5;

    // In centimetres. Two fingers never keep their distance quite, and the last one never leaves without a twitch.
    private const float DoubleTapDistance = 1, PinchFrom = 0.1f, PinchOutOfPanFrom = 0.3f, PanFrom = 0.05f, LastFingerFrom = 0.2f;
    private const float PinchShare = 0.25f, WheelShare = 0.1f;

    private readonly List<Finger> fingers = new(2);
    private Gesture current;
    private float spread, slack;
    private Vector2 travel;
    private bool isTap;
    private (double At, Vector2 Position) latestTap = (double.NegativeInfinity, default);

    private enum Gesture { None, Swipe, Pan, Pinch }

    public GestureEvents Events { get; } = new();

    /// <summary>How much larger the last pinch has made what lies between the fingers.</summary>
    public float PinchScale { get; private set; } = 1;

    private static float Centimetre => DeviceUtils.ScreenPixelsPerCm();

    /// <summary>A third finger does nothing.</summary>
    public void SetGestureInput(in GestureInputData input)
    {
        var id = input.PointerId;
        var at = fingers.FindIndex(finger => finger.Id == id);
        switch (input.TouchType)
        {
            case GestureInputData.InputType.PointerDown when at < 0 && fingers.Count < 2: Press(input); break;
            case GestureInputData.InputType.PointerUp when at >= 0: Release(at, input); break;
            case GestureInputData.InputType.Drag when at >= 0: Drag(at, input); break;
            case GestureInputData.InputType.Wheel when fingers.Count == 0: Turn(input); break;
        }
    }

    /// <summary>Lets go of all fingers, for an owner that hears no more of them.</summary>
    public void Forget()
    {
        Change(Gesture.None, fingers.Count > 0 ? fingers[^1].Position : default);
        fingers.Clear();
    }

    public void Dispose() => Forget();

    private void Press(in GestureInputData input)
    {
        Change(Gesture.None, input.Position);
        fingers.Add(new(input.PointerId, input.Position));
        isTap = fingers.Count == 1;
        (spread, slack, travel) = (0, 0, default);
    }

    private void Release(int at, in GestureInputData input)
    {
        Change(Gesture.None, input.Position);
        fingers.RemoveAt(at);
        (spread, travel, slack) = (0, default, LastFingerFrom * Centimetre);
        if (!isTap) return;
        isTap = false;
        var isSecond = input.Time - latestTap.At < DoubleTapDuration && Vector2.Distance(latestTap.Position, input.Position) < DoubleTapDistance * Centimetre;
        latestTap = (isSecond ? double.NegativeInfinity : input.Time, input.Position);
        Events.SingleTapEvent?.Invoke(input.Position);
        if (isSecond) Events.DoubleTapEvent?.Invoke(input.Position);
    }

    private void Drag(int at, in GestureInputData input)
    {
        isTap = false;
        fingers[at] = new(input.PointerId, input.Position);
        if (fingers.Count == 1) DragAlone(input);
        else DragBoth(input, fingers[1 - at].Position);
    }

    private void DragAlone(in GestureInputData input)
    {
        if ((slack -= input.Delta.Length()) > 0) return;
        var isLikeTwo = input.PointerId < -1;
        Change(isLikeTwo ? Gesture.Pan : Gesture.Swipe, input.Position);
        (isLikeTwo ? Events.PanEvent : Events.SwipeEvent)?.Invoke(input.Position, input.Delta / Utils.GetScreenDpi());
    }

    private void DragBoth(in GestureInputData input, Vector2 other)
    {
        var (before, now) = (MathF.Max(Vector2.Distance(input.Position - input.Delta, other), 1), MathF.Max(Vector2.Distance(input.Position, other), 1));
        var (middle, move) = ((input.Position + other) / 2, input.Delta / 2);
        spread += now - before;
        travel += move;
        var next = current;
        if (MathF.Abs(spread) > (current == Gesture.Pan ? PinchOutOfPanFrom : PinchFrom) * Centimetre) next = Gesture.Pinch;
        else if (current == Gesture.None && travel.Length() > PanFrom * Centimetre) next = Gesture.Pan;
        if (next == Gesture.None) return;

        Change(next, middle);
        if (next == Gesture.Pinch) Pinch(middle, (now - before) / Centimetre * PinchShare, now / before);
        Events.PanEvent?.Invoke(middle, move / Utils.GetScreenDpi());
    }

    private void Turn(in GestureInputData input)
    {
        Change(Gesture.Pinch, input.Position);
        Pinch(input.Position, input.Delta.Y * WheelShare * 3, MathF.Exp(input.Delta.Y * WheelShare));
        Change(Gesture.None, input.Position);
    }

    private void Pinch(Vector2 middle, float amount, float scale)
    {
        PinchScale = scale;
        Events.PinchEvent?.Invoke(middle, amount);
    }

    private void Change(Gesture next, Vector2 position)
    {
        if (next == current) return;
        var before = current;
        current = next;
        if (before == Gesture.None) Events.TouchStartedAction?.Invoke(position);
        (before switch { Gesture.Swipe => Events.SwipeEndedEvent, Gesture.Pan => Events.PanEndedEvent, Gesture.Pinch => Events.PinchEndedEvent, _ => null })?.Invoke(position);
        (next switch { Gesture.Swipe => Events.SwipeStartedEvent, Gesture.Pan => Events.PanStartedEvent, Gesture.Pinch => Events.PinchStartedEvent, _ => null })?.Invoke(position);
    }

    private readonly record struct Finger(int Id, Vector2 Position);
}
