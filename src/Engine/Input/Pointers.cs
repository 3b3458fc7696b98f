using System.Numerics;
using Engine.Devices;
using Engine.Layout;
using Engine.Objects;
using Engine.Time;

namespace Engine.Input;

/// <summary>
/// Delivers touches to the user interface. Decides for each press what becomes of it: a click, a drag, the stop of something that glides,
/// or nothing, because it was cancelled; and which of several pointers may drag a thing.
/// </summary>
public static class Pointers
{
    /// <summary>
    /// A press becomes a drag after this distance. Fingers slip when they tap, so it is longer where the press could become a click.
    /// </summary>
    private const float DragAfterPoints = 5, DragFromButtonAfterPoints = 10;

    /// <summary>A press on something that moves faster than this, in points per second, only stops it.</summary>
    private const float FastGlide = 50;
    private const float DoubleClickPoints = 24;
    private const double DoubleClickTime = 0.3;
    private static readonly List<Pointer> all = [];
    private static bool on = true;
    private static SceneObject? selected;

    static Pointers() => StaticState.Cleared += Forget;

    /// <summary>
    /// If false, the device's user interface gets no touches, and held pointers are released; the area beside the device is not affected.
    /// </summary>
    public static bool On
    {
        get => on;
        set
        {
            if (on == value) return;
            on = value;
            if (on) return;
            for (var i = 0; i < all.Count; i++)
                if (all[i].Beside is null) Release(all[i], isClick: false);
        }
    }

    /// <summary>The element that receives typed text; null deselects.</summary>
    public static SceneObject? Selected
    {
        get => selected.Exists() ? selected : null;
        set
        {
            if (selected == value) return;
            var before = selected;
            selected = value;
            if (before.Exists()) Tell<ITakesSelection>(before, static taker => taker.Deselected());
            if (selected == value && value.Exists()) Tell<ITakesSelection>(value, static taker => taker.Selected());
        }
    }

    /// <summary>All known pointers, pressed or not.</summary>
    public static IReadOnlyList<Pointer> All => all;

    /// <summary>Whether a pointer was pressed on the object, or on anything in it, and not released yet.</summary>
    public static bool Hold(SceneObject thing)
    {
        foreach (var pointer in all)
            if (pointer.IsDown && pointer.Pressed.Exists() && pointer.Pressed.Object.IsUnder(thing)) return true;
        return false;
    }

    private static void Forget()
    {
        all.Clear();
        (on, selected) = (true, null);
    }

    internal static void Take(in RawChange change)
    {
        if (!on && change.Beside is null) return;
        var pointer = Find(change.Id) ?? New(change.Id);
        pointer.Movement = change.Pixel - pointer.Position;
        (pointer.Position, pointer.Beside) = (change.Pixel, change.Beside);
        pointer.Over = change.Beside is { } beside ? beside.At(change.Pixel) : Canvases.At(change.Pixel);
        switch (change.Kind)
        {
            case RawKind.Pressed: Press(pointer); break;
            case RawKind.Moved: Move(pointer); break;
            case RawKind.Released: Release(pointer, isClick: true); break;
            case RawKind.Cancelled: Release(pointer, isClick: false); break;
            case RawKind.Wheel:
                pointer.Wheel = change.Steps;
                Send<ITakesWheel>(pointer.Over?.Object, pointer, static (taker, pointer) => taker.Scrolled(pointer));
                pointer.Wheel = Vector2.Zero;
                break;
        }
    }

    internal static void ReleaseAll()
    {
        for (var i = 0; i < all.Count; i++) Release(all[i], isClick: false);
    }

    private static void Press(Pointer pointer)
    {
        if (pointer.IsDown) Release(pointer, isClick: false);
        (pointer.IsDown, pointer.IsDragging, pointer.IsCancelled) = (true, false, false);
        (pointer.PressPosition, pointer.Movement, pointer.Grip) = (pointer.Position, Vector2.Zero, Vector2.Zero);
        pointer.BeginWay();
        if (IsForWhatHasGone(pointer)) return;
        pointer.Pressed = pointer.Over;
        var target = pointer.Over?.Object;
        pointer.Dragger = Above<ITakesDrags>(target);
        if (StopGliding(target) || IsTaken(target, pointer)) return;
        if (Above<ITakesSelection>(target) is var chosen && chosen != Selected) Selected = chosen;
        pointer.Clicker = Above<ITakesClicks>(target);
        Send<ITakesPresses>(target, pointer, static (taker, pointer) => taker.Pressed(pointer), pointer.Pressers);
    }

    /// <summary>
    /// A child often taps twice. If the first tap has closed a question, the second one must not press what lay behind it.
    /// </summary>
    private static bool IsForWhatHasGone(Pointer pointer)
    {
        foreach (var each in all)
            if (each.LastClicked is { } clicked && !(clicked.Exists() && clicked.ActiveInScene)
                && Clock.RealNow - each.LastClickAt < DoubleClickTime
                && (each.LastClickPosition - pointer.Position).Length() < DoubleClickPoints * Device.Density)
                return true;
        return false;
    }

    /// <summary>Stops all that glides at the touched place. Returns whether any of it was fast.</summary>
    private static bool StopGliding(SceneObject? at)
    {
        var wasFast = false;
        for (; at is not null; at = at.Parent)
            foreach (var component in at.ComponentList)
            {
                if (component is not IGlides gliding || !component.IsActiveAndOn) continue;
                wasFast |= gliding.GlideSpeed > FastGlide;
                gliding.StopGliding();
            }
        return wasFast;
    }

    private static void Move(Pointer pointer)
    {
        if (!pointer.IsDown) return;
        pointer.ContinueWay();
        if (!pointer.Dragger.Exists() || (!pointer.IsDragging && !BeginDrag(pointer))) return;
        Send<ITakesDrags>(pointer.Dragger, pointer, static (taker, pointer) => taker.Dragged(pointer));
    }

    private static bool BeginDrag(Pointer pointer)
    {
        var slack = pointer.Clicker.Exists() && pointer.Clicker.IsUnder(pointer.Dragger!) ? DragFromButtonAfterPoints : DragAfterPoints;
        if ((pointer.Position - pointer.PressPosition).Length() <= slack * Device.Density) return false;
        pointer.Clicker = null;
        if (IsTaken(pointer.Dragger, pointer))
        {
            // When the other one lets go, this one can go on from where it is then.
            LetGo(pointer);
            pointer.PressPosition = pointer.Position;
            return false;
        }
        pointer.IsDragging = true;
        pointer.Dragger = Send<ITakesDrags>(pointer.Dragger, pointer, static (taker, pointer) => taker.DragBegan(pointer));
        LetGo(pointer, except: pointer.Dragger);
        return true;
    }

    /// <summary>Whether another pointer drags the object, something around it, or something in it.</summary>
    private static bool IsTaken(SceneObject? thing, Pointer pointer)
    {
        if (thing is null) return false;
        foreach (var other in all)
            if (other != pointer && DraggedAlone(other) is { } dragged && (thing.IsUnder(dragged) || dragged.IsUnder(thing))) return true;
        return false;
    }

    /// <summary>Returns what the pointer drags, unless several may do that together.</summary>
    private static SceneObject? DraggedAlone(Pointer pointer) =>
        pointer.IsDragging && pointer.Dragger.Exists()
        && !pointer.Dragger.ComponentList.Exists(static component => component is ITakesFingers)
            ? pointer.Dragger
            : null;

    /// <summary>
    /// Whether the pointer is still on what it has pressed. Things become smaller when they are pressed: at their edge, the finger is then
    /// on what lies behind them.
    /// </summary>
    private static bool IsOn(SceneObject clicker, Pointer pointer)
    {
        if (Above<ITakesClicks>(pointer.Over?.Object) == clicker) return true;
        if (pointer.Pressed is { IsTouchable: false }) return false; // touches go through it since then
        var slack = DragFromButtonAfterPoints * Device.Density;
        if ((pointer.Position - pointer.PressPosition).Length() > slack || Above<ITakesClicks>(clicker) != clicker) return false;
        if (pointer.Over?.Object is { } over
            && (over.FindAbove<Canvas>() != clicker.FindAbove<Canvas>() || !ScenePlace.IsBefore(over, clicker)))
            return false;
        Span<Vector3> corners = stackalloc Vector3[4];
        clicker.Rect.WorldCorners(corners);
        return pointer.Position.X > corners[0].X - slack && pointer.Position.Y > corners[0].Y - slack
            && pointer.Position.X < corners[2].X + slack && pointer.Position.Y < corners[2].Y + slack;
    }

    private static void Release(Pointer pointer, bool isClick)
    {
        if (!pointer.IsDown) return;
        (pointer.IsDown, pointer.IsCancelled) = (false, !isClick);
        LetGo(pointer);
        var clicker = pointer.Clicker;
        if (isClick && clicker.Exists() && IsOn(clicker, pointer))
        {
            var isQuick = clicker == pointer.LastClicked && Clock.RealNow - pointer.LastClickAt < DoubleClickTime;
            pointer.ClickCount = isQuick ? pointer.ClickCount + 1 : 1;
            (pointer.LastClicked, pointer.LastClickAt) = (clicker, Clock.RealNow);
            pointer.LastClickPosition = pointer.Position;
            Send<ITakesClicks>(clicker, pointer, static (taker, pointer) => taker.Clicked(pointer));
        }
        if (pointer.IsDragging && pointer.Dragger.Exists())
            Send<ITakesDrags>(pointer.Dragger, pointer, static (taker, pointer) => taker.DragEnded(pointer));
        (pointer.IsDragging, pointer.Pressed, pointer.Clicker, pointer.Dragger) = (false, null, null, null);
    }

    /// <summary>Releases all objects that were pressed. The dragged one stays pressed until the drag ends.</summary>
    private static void LetGo(Pointer pointer, SceneObject? except = null)
    {
        pointer.Used = false;
        for (var i = 0; i < pointer.Pressers.Count;)
        {
            var presser = pointer.Pressers[i];
            if (presser == except)
            {
                i++;
                continue;
            }
            pointer.Pressers.RemoveAt(i);
            if (presser.Exists()) Call<ITakesPresses>(presser, pointer, static (taker, pointer) => taker.Released(pointer));
        }
    }

    private static Pointer? Find(int id)
    {
        foreach (var pointer in all)
            if (pointer.Id == id) return pointer;
        return null;
    }

    private static Pointer New(int id)
    {
        var made = new Pointer(id);
        all.Add(made);
        return made;
    }

    private static SceneObject? Above<T>(SceneObject? at) where T : class
    {
        for (; at is not null; at = at.Parent)
            foreach (var component in at.ComponentList)
                if (component is T && component.IsActiveAndOn) return at;
        return null;
    }

    /// <summary>Calls the nearest handler, and further ones as long as the event is passed on. Returns the last handler's object.</summary>
    /// <param name="reached">Receives the objects of all called handlers, each before its call.</param>
    private static SceneObject? Send<T>(SceneObject? from, Pointer pointer, Action<T, Pointer> call, List<SceneObject>? reached = null)
        where T : class
    {
        pointer.Used = false;
        SceneObject? last = null;
        for (var at = from; at is not null; at = at.Parent)
        {
            pointer.IsPassedOn = false;
            if (!Call(at, pointer, call, reached)) continue;
            last = at;
            if (!pointer.IsPassedOn) break;
        }
        return last;
    }

    /// <summary>Calls the handlers of one object. Returns whether it has any.</summary>
    private static bool Call<T>(SceneObject at, Pointer pointer, Action<T, Pointer> call, List<SceneObject>? reached = null)
        where T : class
    {
        var isHandled = false;
        for (var i = 0; i < at.Components.Count; i++)
        {
            if (at.Components[i] is not T handler || !at.Components[i].On || at.Components[i].IsGone) continue;
            if (!isHandled) reached?.Add(at);
            isHandled = true;
            try { call(handler, pointer); }
            catch (Exception error) { EngineLog.Error(error, handler); }
        }
        return isHandled;
    }

    private static void Tell<T>(SceneObject at, Action<T> call) where T : class
    {
        for (var i = 0; i < at.Components.Count; i++)
            if (at.Components[i] is T taker) Guard.Run(call, taker, taker);
    }
}
