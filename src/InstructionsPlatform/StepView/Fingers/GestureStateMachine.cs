using System.Numerics;
using Engine.Motion;
using Engine.Time;
using ModelToolkit.Utilities;

namespace InstructionsPlatform.StepView.Fingers;

/// <summary>
/// Recognises taps, swipes with one finger, and pans and pinches with two. Movements count only while the same fingers are down,
/// so that nothing jumps when a finger is added or lifted. The left mouse button acts as one finger, the other buttons as two,
/// and the wheel as a pinch.
/// </summary>
public sealed class GestureStateMachine : IDisposable
{
    /// <summary>The longest time in seconds between the two taps of a double tap.</summary>
    public const double DoubleTapDuration = 0.5;

    // In centimetres. The limits are needed because two fingers never keep exactly the same distance, and the last finger moves
    // a little when it is lifted.
    private const float DoubleTapDistance = 1, PinchFrom = 0.2f, LastFingerFrom = 0.2f;
    private const float PinchShare = 0.25f, CatchUp = 0.2f, WheelShare = 0.15f, WheelTime = 0.2f;

    private readonly List<Finger> fingers = new(2);
    private Gesture current;

    // The change of the distance between two fingers; the part of a pinch from before it was recognised that has not been
    // applied yet; the distance that the last finger can still move without effect.
    private float spread, owed, slack;
    private Tween? rolling;
    private float wheelLeft;
    private Pair pair;
    private bool isTap, isMovingBoth;
    private (double At, Vector2 Position) latestTap = (double.NegativeInfinity, default);

    private enum Gesture { None, Swipe, Pan, Pinch }

    public GestureEvents Events { get; } = new();
    public bool IsTouched => fingers.Count > 0;

    /// <summary>The scale factor of the latest pinch event.</summary>
    public float PinchScale { get; private set; } = 1;

    private static float Centimetre => DeviceUtils.ScreenPixelsPerCm();

    /// <summary>Processes an input event. A third finger is ignored.</summary>
    public void SetGestureInput(in GestureInputData input)
    {
        var id = input.PointerId;
        var at = fingers.FindIndex(finger => finger.Id == id);
        switch (input.TouchType)
        {
            case GestureInputData.InputType.PointerDown when at < 0 && fingers.Count < 2: Press(input); break;
            case GestureInputData.InputType.PointerUp when at >= 0: Release(at, input); break;
            case GestureInputData.InputType.PointerCancelled when at >= 0:
                isTap = false;
                Release(at, input);
                break;
            case GestureInputData.InputType.Drag when at >= 0: Drag(at, input); break;
            case GestureInputData.InputType.Wheel when fingers.Count == 0: Turn(input); break;
        }
    }

    /// <summary>Releases all fingers, for owners that will not receive their further events.</summary>
    public void Forget()
    {
        StopRolling();
        isMovingBoth = false;
        Change(Gesture.None, fingers.Count > 0 ? fingers[^1].Position : default);
        fingers.Clear();
    }

    public void Dispose() => Forget();

    private void Press(in GestureInputData input)
    {
        StopRolling();
        Change(Gesture.None, input.Position);
        fingers.Add(new(input.PointerId, input.Position));
        isTap = fingers.Count == 1;
        (spread, slack) = (0, 0);
        if (fingers.Count == 2) pair = Pair.Of(fingers);
    }

    private void Release(int at, in GestureInputData input)
    {
        DragBoth();
        Change(Gesture.None, input.Position);
        fingers.RemoveAt(at);
        slack = LastFingerFrom * Centimetre;
        if (!isTap) return;
        isTap = false;
        var isSecond = input.Time - latestTap.At < DoubleTapDuration
            && Vector2.Distance(latestTap.Position, input.Position) < DoubleTapDistance * Centimetre;
        latestTap = (isSecond ? double.NegativeInfinity : input.Time, input.Position);
        Events.SingleTapEvent?.Invoke(input.Position);
        if (isSecond) Events.DoubleTapEvent?.Invoke(input.Position);
    }

    private void Drag(int at, in GestureInputData input)
    {
        isTap = false;
        fingers[at] = new(input.PointerId, input.Position);
        if (fingers.Count == 1) DragAlone(input);
        else if (!isMovingBoth)
        {
            // Each finger has its own event. The pan is evaluated when both have arrived, once per frame.
            isMovingBoth = true;
            Loop.Next(Phase.EachFrame, DragBoth);
        }
    }

    private void DragAlone(in GestureInputData input)
    {
        if ((slack -= input.Delta.Length()) > 0) return;
        var isLikeTwo = input.PointerId < -1;
        Change(isLikeTwo ? Gesture.Pan : Gesture.Swipe, input.Position);
        (isLikeTwo ? Events.PanEvent : Events.SwipeEvent)?.Invoke(input.Position, input.Delta / Utils.GetScreenDpi());
    }

    private void DragBoth()
    {
        if (!isMovingBoth) return;
        isMovingBoth = false;
        var (before, now) = (pair, Pair.Of(fingers));
        pair = now;
        if (current == Gesture.None) Change(Gesture.Pan, now.Middle);
        Events.PanEvent?.Invoke(now.Middle, (now.Middle - before.Middle) / Utils.GetScreenDpi());
        if (current == Gesture.Pan)
        {
            spread += now.Distance - before.Distance;
            if (MathF.Abs(spread) < PinchFrom * Centimetre) return;
            owed = MathF.Log(before.Distance / MathF.Max(now.Distance - spread, 1));
            Change(Gesture.Pinch, now.Middle);
        }
        var late = owed * CatchUp;
        owed -= late;
        Pinch(now.Middle, (now.Distance - before.Distance) / Centimetre * PinchShare, now.Distance / before.Distance * MathF.Exp(late));
    }

    /// <summary>Turns the steps of the wheel into a smooth pinch.</summary>
    private void Turn(in GestureInputData input)
    {
        var (middle, wanted, done) = (input.Position, wheelLeft + input.Delta.Y, 0f);
        rolling?.Kill();
        Change(Gesture.Pinch, middle);
        rolling = Tween.Over(WheelTime, part =>
        {
            var steps = wanted * part - done;
            (done, wheelLeft) = (wanted * part, wanted * (1 - part));
            Pinch(middle, steps * WheelShare, MathF.Exp(steps * WheelShare));
        }).WhenCompleted(() => Change(Gesture.None, middle));
    }

    private void StopRolling()
    {
        rolling?.Kill();
        (rolling, wheelLeft) = (null, 0);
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
        (before switch
        {
            Gesture.Swipe => Events.SwipeEndedEvent,
            Gesture.Pan => Events.PanEndedEvent,
            Gesture.Pinch => Events.PinchEndedEvent,
            _ => null
        })?.Invoke(position);
        (next switch
        {
            Gesture.Swipe => Events.SwipeStartedEvent,
            Gesture.Pan => Events.PanStartedEvent,
            Gesture.Pinch => Events.PinchStartedEvent,
            _ => null
        })?.Invoke(position);
    }

    private readonly record struct Finger(int Id, Vector2 Position);

    private readonly record struct Pair(Vector2 Middle, float Distance)
    {
        /// <summary>
        /// The distance of two fingers is at least a centimetre, because a tremble of fingers side by side would be a large
        /// change of scale. Two mouse buttons have no distance at all.
        /// </summary>
        public static Pair Of(List<Finger> two) =>
            new((two[0].Position + two[1].Position) / 2, MathF.Max(Vector2.Distance(two[0].Position, two[1].Position), Centimetre));
    }
}
