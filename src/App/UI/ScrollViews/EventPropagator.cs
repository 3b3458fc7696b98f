using Engine.Input;
using Engine.Objects;

namespace App.UI.ScrollViews;

/// <summary>
/// Passes touches on to the elements around it, so that a card in a list can be both pressed and dragged. Touches that are not passed on
/// end here.
/// </summary>
public sealed class EventPropagator : Component, ITakesPresses, ITakesDrags
{
    [field: Designed] public bool PropagateDrag { get; set; } = true;
    [field: Designed] public bool PropagateEndDrag { get; set; } = true;
    [field: Designed] public bool PropagateBeginDrag { get; set; } = true;
    [field: Designed] public bool PropagatePointerDown { get; set; } = true;
    [field: Designed] public bool PropagatePointerUp { get; set; } = true;

    void ITakesPresses.Pressed(Pointer pointer) =>
        Propagate<ITakesPresses>(PropagatePointerDown, pointer, static (taker, pointer) => taker.Pressed(pointer));
    void ITakesPresses.Released(Pointer pointer) =>
        Propagate<ITakesPresses>(PropagatePointerUp, pointer, static (taker, pointer) => taker.Released(pointer));
    void ITakesDrags.DragBegan(Pointer pointer) =>
        Propagate<ITakesDrags>(PropagateBeginDrag, pointer, static (taker, pointer) => taker.DragBegan(pointer));
    void ITakesDrags.Dragged(Pointer pointer) =>
        Propagate<ITakesDrags>(PropagateDrag, pointer, static (taker, pointer) => taker.Dragged(pointer));
    void ITakesDrags.DragEnded(Pointer pointer) =>
        Propagate<ITakesDrags>(PropagateEndDrag, pointer, static (taker, pointer) => taker.DragEnded(pointer));

    // The event itself is not forwarded: the rest of a drag would then bypass this component.
    private void Propagate<T>(bool isWanted, Pointer pointer, Action<T, Pointer> call) where T : class
    {
        if (!isWanted) return;
        for (var at = Object.Parent; at is not null; at = at.Parent)
        {
            var isHandled = false;
            foreach (var component in at.Components)
            {
                if (component is not T taker || !component.IsActiveAndOn) continue;
                call(taker, pointer);
                isHandled = true;
            }
            if (!isHandled) continue;
            pointer.Used = false;
            return;
        }
    }
}
