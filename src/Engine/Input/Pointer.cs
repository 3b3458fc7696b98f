using System.Numerics;
using Engine.Layout;
using Engine.Objects;

namespace Engine.Input;

/// <summary>
/// One finger or mouse button on the user interface. The same object is used for all its events, so copy values that are needed later.
/// Positions are device pixels from the bottom left.
/// </summary>
public sealed class Pointer
{
    internal Pointer(int id) => Id = id;

    /// <summary>The pointer's number. Fingers count from 0, and their numbers are reused; mouse buttons are −1, −2 and −3.</summary>
    public int Id { get; }
    public Vector2 Position { get; internal set; }

    /// <summary>The movement since the last event.</summary>
    public Vector2 Movement { get; internal set; }
    public Vector2 PressPosition { get; internal set; }
    public bool IsDown { get; internal set; }
    public bool IsDragging { get; internal set; }

    /// <summary>The number of quick successive clicks: 2 for a double click.</summary>
    public int ClickCount { get; internal set; }

    /// <summary>The steps of the wheel: x to the right, y away from the user.</summary>
    public Vector2 Wheel { get; internal set; }

    /// <summary>A flag that a handler can set for code that sees the event later; it is cleared before each event.</summary>
    public bool Used { get; set; }

    /// <summary>The topmost element under the pointer.</summary>
    public Element? Over { get; internal set; }

    /// <summary>Passes the event on to the next handler above.</summary>
    public void PassOn() => IsPassedOn = true;

    internal bool IsPassedOn;
    internal Canvas? Beside;

    /// <summary>The objects that were pressed and not released yet.</summary>
    internal readonly List<SceneObject> Pressers = [];
    internal SceneObject? Clicker, Dragger;
    internal SceneObject? LastClicked;
    internal double LastClickAt;
    internal Vector2 LastClickPosition;
}
