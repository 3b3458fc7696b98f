using System.Numerics;
using Engine.Motion;
using Engine.Time;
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
    private const float DoubleTapDistance = 1, PinchFrom = 0.2f, LastFingerFrom = 0.2f;
    private const float PinchShare = 0.25f, CatchUp = 0.2f, WheelShare = 0.15f, WheelTime = 0.2f;

    private readonly List<Finger> fingers = new(2);
    private Gesture current;

    // How far two fingers have gone apart; what a pinch still owes them from before it was known as one; how far the last
    // finger may still go without turning anything.
    private float spread, owed, slack;
    private Tween? rolling;
    private float wheelLeft;
    private Pair pair;
    private bool isTap, isMovingBoth;
    private (double At, Vector2 Position) latestTap = (double.NegativeInfinity, default);

    private enum Gesture { None, Swipe, Pan, Pinch }

    public GestureEvents Events { get; } = new();
    public bool IsTouched => fingers.Count > 0;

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
        else if (!isMovingBoth)
        {
            // Each tells its own way. Only when both have, the frame knows what they did together.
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

    /// <summary>The wheel turns in jerks; what it zooms glides.</summary>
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
        (before switch { Gesture.Swipe => Events.SwipeEndedEvent, Gesture.Pan => Events.PanEndedEvent, Gesture.Pinch => Events.PinchEndedEvent, _ => null })?.Invoke(position);
        (next switch { Gesture.Swipe => Events.SwipeStartedEvent, Gesture.Pan => Events.PanStartedEvent, Gesture.Pinch => Events.PinchStartedEvent, _ => null })?.Invoke(position);
    }

    private readonly record struct Finger(int Id, Vector2 Position);

    private readonly record struct Pair(Vector2 Middle, float Distance)
    {
        /// <summary>Fingertips that touch each other, and two buttons of a mouse, count as a centimetre apart: a tremble would be a leap.</summary>
        public static Pair Of(List<Finger> two) =>
            new((two[0].Position + two[1].Position) / 2, MathF.Max(Vector2.Distance(two[0].Position, two[1].Position), Centimetre));
    }
}
