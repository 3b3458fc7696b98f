using System.Numerics;
using Engine.Input;
using Engine.Layout;
using Engine.Time;
using SkiaSharp;

namespace InstructionsPlatform.StepView.Fingers;

/// <summary>An invisible surface that reports the input of fingers and the mouse.</summary>
public sealed class GestureInputField : Element, ITakesPresses, ITakesFingers, ITakesWheel
{
    public event Action<GestureInputData>? TouchEvent;

    public void Pressed(Pointer pointer) => Tell(pointer, pointer.Movement, GestureInputData.InputType.PointerDown);
    public void Released(Pointer pointer) => Tell(pointer, pointer.Movement,
        pointer.IsCancelled ? GestureInputData.InputType.PointerCancelled : GestureInputData.InputType.PointerUp);
    public void DragBegan(Pointer pointer) { }
    public void Dragged(Pointer pointer) => Tell(pointer, pointer.Movement, GestureInputData.InputType.Drag);
    public void DragEnded(Pointer pointer) { }
    public void Scrolled(Pointer pointer) => Tell(pointer, pointer.Wheel, GestureInputData.InputType.Wheel);

    protected override void Draw(SKCanvas canvas, Vector2 size, float opacity) { }

    private void Tell(Pointer pointer, Vector2 delta, GestureInputData.InputType type)
    {
        if (!pointer.Used) TouchEvent?.Invoke(new(pointer.Position, delta, pointer.Id, type, Clock.Now));
    }
}
