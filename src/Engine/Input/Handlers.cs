namespace Engine.Input;

// Components that take touches. An event goes to the nearest object with a handler, from the touched element upwards;
// Pointer.PassOn sends it further up.

public interface ITakesPresses
{
    void Pressed(Pointer pointer);

    /// <summary>Follows every press, also when the finger has left or the touch was taken away.</summary>
    void Released(Pointer pointer);
}

public interface ITakesClicks
{
    /// <summary>Pressed and released on the same thing, and nobody took it for a drag.</summary>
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

/// <summary>Can be the selected element: a press on it selects it, a press elsewhere deselects it.</summary>
public interface ITakesSelection
{
    void Selected();
    void Deselected();
}
