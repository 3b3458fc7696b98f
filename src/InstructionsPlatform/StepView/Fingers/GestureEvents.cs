using System.Numerics;

namespace InstructionsPlatform.StepView.Fingers;

/// <summary>
/// The gestures that a <see cref="GestureStateMachine"/> recognises. Positions are in pixels, movements in inches on the screen,
/// so that a gesture has the same effect on every device.
/// </summary>
public sealed class GestureEvents
{
    public Action<Vector2>? TouchStartedAction { get; set; }

    /// <summary>
    /// Raised for each tap, also for both taps of a double tap. Only after <see cref="GestureStateMachine.DoubleTapDuration"/>
    /// is it certain that no second tap follows.
    /// </summary>
    public Action<Vector2>? SingleTapEvent { get; set; }
    public Action<Vector2>? DoubleTapEvent { get; set; }

    public Action<Vector2>? SwipeStartedEvent { get; set; }
    public Action<Vector2, Vector2>? SwipeEvent { get; set; }
    public Action<Vector2>? SwipeEndedEvent { get; set; }

    public Action<Vector2>? PanStartedEvent { get; set; }

    /// <summary>Raised when two fingers have moved together, also during a pinch.</summary>
    public Action<Vector2, Vector2>? PanEvent { get; set; }
    public Action<Vector2>? PanEndedEvent { get; set; }

    public Action<Vector2>? PinchStartedEvent { get; set; }

    /// <summary>Passes the point between the fingers, and a quarter of the change of their distance in centimetres.</summary>
    public Action<Vector2, float>? PinchEvent { get; set; }
    public Action<Vector2>? PinchEndedEvent { get; set; }
}
