using System.Numerics;
using Engine.Layout;
using Engine.Objects;

namespace Engine.Input;

/// <summary>
/// One finger or mouse button on the user interface. It is the same object in all its events, so copy what is needed
/// later. Places are device pixels from the bottom left.
/// </summary>
public sealed class Pointer
{
    internal Pointer(int id) => Id = id;

    /// <summary>Fingers count from 0 and are used again; mouse buttons are −1, −2 and −3.</summary>
    public int Id { get; }
    public Vector2 Position { get; internal set; }

    /// <summary>The way since the last event.</summary>
    public Vector2 Movement { get; internal set; }
    public Vector2 PressPosition { get; internal set; }
    public bool IsDown { get; internal set; }
    public bool IsDragging { get; internal set; }

    /// <summary>2 for the second of two quick clicks.</summary>
    public int ClickCount { get; internal set; }

    /// <summary>Steps of the wheel: x to the right, y away from the hand.</summary>
    public Vector2 Wheel { get; internal set; }

    /// <summary>A mark for those who see an event after its handler; each event begins without it.</summary>
    public bool Used { get; set; }

    /// <summary>The topmost element under it.</summary>
    public Element? Over { get; internal set; }

    /// <summary>Hands the event on to the next handler above.</summary>
    public void PassOn() => IsPassedOn = true;

    internal bool IsPassedOn;
    internal Canvas? Beside;
    internal SceneObject? Presser, Clicker, Dragger;
    internal SceneObject? LastClicked;
    internal double LastClickAt;
}
