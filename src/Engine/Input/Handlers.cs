namespace Engine.Input;

// Interfaces of components that handle touches. An event goes to the nearest object with a handler, from the touched element upwards;
// Pointer.PassOn sends it further up.

public interface ITakesPresses
{
    void Pressed(Pointer pointer);

    /// <summary>
    /// Called after every press, also when the finger has left the element, a drag has begun on another one, or the touch was cancelled.
    /// All elements that were pressed are released, so this need not be passed on.
    /// </summary>
    void Released(Pointer pointer);
}

public interface ITakesClicks
{
    /// <summary>Called when the pointer was pressed and released on the same element, unless a drag was handled in between.</summary>
    void Clicked(Pointer pointer);
}

public interface ITakesDrags
{
    void DragBegan(Pointer pointer);
    void Dragged(Pointer pointer);
    void DragEnded(Pointer pointer);
}

public interface ITakesWheel
{
    void Scrolled(Pointer pointer);
}

/// <summary>An element that can be selected: a press on it selects it, a press elsewhere deselects it.</summary>
public interface ITakesSelection
{
    void Selected();
    void Deselected();
}
