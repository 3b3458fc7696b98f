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

/// <summary>
/// Something that one pointer at a time can drag: while it is dragged, no other pointer can drag it, anything in it, or what it is in.
/// </summary>
public interface ITakesDrags
{
    void DragBegan(Pointer pointer);
    void Dragged(Pointer pointer);
    void DragEnded(Pointer pointer);
}

/// <summary>A surface that takes the drags of several fingers at once, for example to turn and zoom what it shows.</summary>
public interface ITakesFingers : ITakesDrags;

/// <summary>
/// Something that goes on moving by itself. A press on it, or on anything in it, stops it. If it was fast, the press was meant for that and
/// does nothing else; a drag can still follow.
/// </summary>
public interface IGlides
{
    /// <summary>How fast it moves by itself, in points per second.</summary>
    float GlideSpeed { get; }
    void StopGliding();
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
