using System.Numerics;

namespace InstructionsPlatform.StepView.Fingers;

/// <summary>What one finger or mouse button does at one moment.</summary>
/// <param name="Position">In pixels.</param>
/// <param name="Delta">The way since the pointer's last event, in pixels; of the wheel, its steps.</param>
/// <param name="Time">Of the frame, in seconds.</param>
public readonly record struct GestureInputData(Vector2 Position, Vector2 Delta, int PointerId, GestureInputData.InputType TouchType, double Time)
{
    public enum InputType { PointerDown, PointerUp, Drag, Wheel }

    public bool IsDragging() => TouchType == InputType.Drag;
}
