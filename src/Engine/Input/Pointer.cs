using System.Numerics;
using Engine.Layout;
using Engine.Objects;
using Engine.Time;

namespace Engine.Input;

/// <summary>
/// One finger or mouse button on the user interface. The same object is used for all its events, so copy values that are needed later.
/// Positions are device pixels from the bottom left.
/// </summary>
public sealed class Pointer
{
    private const double SpeedTime = 0.1;
    private readonly List<(double At, Vector2 Place)> way = [];

    internal Pointer(int id) => Id = id;

    /// <summary>The pointer's number. Fingers count from 0, and their numbers are reused; mouse buttons are −1, −2 and −3.</summary>
    public int Id { get; }
    public Vector2 Position { get; internal set; }

    /// <summary>The movement since the last event.</summary>
    public Vector2 Movement { get; internal set; }
    public Vector2 PressPosition { get; internal set; }
    public bool IsDown { get; internal set; }
    public bool IsDragging { get; internal set; }

    /// <summary>Whether the press has ended without the user's will, so that nothing should follow from it.</summary>
    public bool IsCancelled { get; internal set; }

    /// <summary>
    /// The distance from what the pointer holds to the place where it was pressed. What is moved to <see cref="Held"/> keeps this distance,
    /// instead of leaping below the finger.
    /// </summary>
    public Vector2 Grip { get; set; }
    public Vector2 Held => Position - Grip;

    /// <summary>The number of quick successive clicks: 2 for a double click.</summary>
    public int ClickCount { get; internal set; }

    /// <summary>The steps of the wheel: x to the right, y away from the user.</summary>
    public Vector2 Wheel { get; internal set; }

    /// <summary>A flag that a handler can set for code that sees the event later; it is cleared before each event.</summary>
    public bool Used { get; set; }

    /// <summary>The topmost element under the pointer.</summary>
    public Element? Over { get; internal set; }

    /// <summary>The movement of the last moment in pixels per second; zero if the pointer has rested.</summary>
    public Vector2 Speed
    {
        get
        {
            if (way.Count == 0) return Vector2.Zero;
            var from = way[0];
            foreach (var mark in way)
                if (Clock.RealNow - mark.At >= SpeedTime) from = mark;
            var seconds = Math.Min(Clock.RealNow - from.At, SpeedTime);
            return seconds > 0 ? (Position - from.Place) / (float)seconds : Vector2.Zero;
        }
    }

    /// <summary>Holds a handle by the point at which it was pressed; one that was pressed beside comes below the finger.</summary>
    public void GripOn(UiRect handle)
    {
        var place = handle.PointToLocal(new(PressPosition, 0));
        if (place.X < handle.Min.X || place.X > handle.Max.X || place.Y < handle.Min.Y || place.Y > handle.Max.Y) return;
        var middle = handle.PointToWorld(new((handle.Min + handle.Max) / 2, 0));
        Grip = PressPosition - new Vector2(middle.X, middle.Y);
    }

    /// <summary>Passes the event on to the next handler above.</summary>
    public void PassOn() => IsPassedOn = true;

    internal bool IsPassedOn;
    internal Canvas? Beside;

    /// <summary>The element that was pressed, until the release.</summary>
    internal Element? Pressed;

    /// <summary>The objects that were pressed and not released yet.</summary>
    internal readonly List<SceneObject> Pressers = [];
    internal SceneObject? Clicker, Dragger;
    internal SceneObject? LastClicked;
    internal double LastClickAt;
    internal Vector2 LastClickPosition;

    internal void BeginWay()
    {
        way.Clear();
        way.Add((Clock.RealNow, Position));
    }

    internal void ContinueWay()
    {
        while (way.Count > 1 && Clock.RealNow - way[1].At >= SpeedTime) way.RemoveAt(0);
        way.Add((Clock.RealNow, Position));
    }
}
