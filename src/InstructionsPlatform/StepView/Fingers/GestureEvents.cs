using System.Numerics;

namespace InstructionsPlatform.StepView.Fingers;

/// <summary>
/// What a <see cref="GestureStateMachine"/> recognises. Positions are pixels, movements inches of the glass, so that a finger
/// does the same on every device.
/// </summary>
public sealed class GestureEvents
{
    public Action<Vector2>? TouchStartedAction { get; set; }

    /// <summary>After the time in which a second tap could follow, see <see cref="GestureStateMachine.DoubleTapDuration"/>, it stays alone.</summary>
    public Action<Vector2>? SingleTapEvent { get; set; }
    public Action<Vector2>? DoubleTapEvent { get; set; }

    public Action<Vector2>? SwipeStartedEvent { get; set; }
    public Action<Vector2, Vector2>? SwipeEvent { get; set; }
    public Action<Vector2>? SwipeEndedEvent { get; set; }

    public Action<Vector2>? PanStartedEvent { get; set; }

    /// <summary>Two fingers have moved together; also while they pinch.</summary>
    public Action<Vector2, Vector2>? PanEvent { get; set; }
    public Action<Vector2>? PanEndedEvent { get; set; }

    public Action<Vector2>? PinchStartedEvent { get; set; }

    /// <summary>The point between the fingers, and a quarter of the centimetres by which they have gone apart.</summary>
    public Action<Vector2, float>? PinchEvent { get; set; }
    public Action<Vector2>? PinchEndedEvent { get; set; }
}
