using System.Numerics;

namespace InstructionsPlatform.StepView.Fingers;

/// <summary>An input event of one finger or mouse button.</summary>
/// <param name="Position">In pixels.</param>
/// <param name="Delta">The movement since the pointer's last event in pixels; for the wheel, its steps.</param>
/// <param name="Time">The time of the frame in seconds.</param>
public readonly record struct GestureInputData(Vector2 Position, Vector2 Delta, int PointerId, GestureInputData.InputType TouchType,
    double Time)
{
    /// <summary>A cancelled pointer is up, but has not tapped.</summary>
    public enum InputType { PointerDown, PointerUp, Drag, Wheel, PointerCancelled }

    public bool IsDragging() => TouchType == InputType.Drag;
}
