using System.Numerics;
using Engine.Input;
using Engine.Layout;
using SkiaSharp;

namespace InstructionsPlatform.PartsPanel;

/// <summary>An invisible surface that can be tapped, or dragged by one finger.</summary>
internal sealed class SlideField : Element, ITakesClicks, ITakesDrags
{
    public event Action? Tapped;
    public event Action<Pointer>? SlideBegan, Slid, SlideEnded;

    void ITakesClicks.Clicked(Pointer pointer) => Tapped?.Invoke();
    void ITakesDrags.DragBegan(Pointer pointer) => SlideBegan?.Invoke(pointer);
    void ITakesDrags.Dragged(Pointer pointer) => Slid?.Invoke(pointer);
    void ITakesDrags.DragEnded(Pointer pointer) => SlideEnded?.Invoke(pointer);

    protected override void Draw(SKCanvas canvas, Vector2 size, float opacity) { }
}
