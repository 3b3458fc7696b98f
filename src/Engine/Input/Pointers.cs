using System.Numerics;
using Engine.Devices;
using Engine.Layout;
using Engine.Objects;
using Engine.Time;

namespace Engine.Input;

/// <summary>Delivers touches to the user interface.</summary>
public static class Pointers
{
    private const float DragAfterPoints = 5, DoubleClickPoints = 24;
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
        (pointer.IsDown, pointer.IsDragging) = (true, false);
        (pointer.PressPosition, pointer.Movement) = (pointer.Position, Vector2.Zero);
        if (IsForWhatHasGone(pointer)) return;
        var target = pointer.Over?.Object;
        if (Above<ITakesSelection>(target) is var chosen && chosen != Selected) Selected = chosen;
        (pointer.Clicker, pointer.Dragger) = (Above<ITakesClicks>(target), Above<ITakesDrags>(target));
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

    private static void Move(Pointer pointer)
    {
        if (!pointer.IsDown || !pointer.Dragger.Exists()) return;
        if (!pointer.IsDragging)
        {
            if ((pointer.Position - pointer.PressPosition).Length() <= DragAfterPoints * Device.Density) return;
            pointer.IsDragging = true;
            pointer.Dragger = Send<ITakesDrags>(pointer.Dragger, pointer, static (taker, pointer) => taker.DragBegan(pointer));
            LetGo(pointer, except: pointer.Dragger);
            if (pointer.Dragger != pointer.Clicker) pointer.Clicker = null;
        }
        Send<ITakesDrags>(pointer.Dragger, pointer, static (taker, pointer) => taker.Dragged(pointer));
    }

    private static void Release(Pointer pointer, bool isClick)
    {
        if (!pointer.IsDown) return;
        pointer.IsDown = false;
        LetGo(pointer);
        var clicker = pointer.Clicker;
        if (isClick && clicker.Exists() && Above<ITakesClicks>(pointer.Over?.Object) == clicker)
        {
            var isQuick = clicker == pointer.LastClicked && Clock.RealNow - pointer.LastClickAt < DoubleClickTime;
            pointer.ClickCount = isQuick ? pointer.ClickCount + 1 : 1;
            (pointer.LastClicked, pointer.LastClickAt) = (clicker, Clock.RealNow);
            pointer.LastClickPosition = pointer.Position;
            Send<ITakesClicks>(clicker, pointer, static (taker, pointer) => taker.Clicked(pointer));
        }
        if (pointer.IsDragging && pointer.Dragger.Exists())
            Send<ITakesDrags>(pointer.Dragger, pointer, static (taker, pointer) => taker.DragEnded(pointer));
        (pointer.IsDragging, pointer.Clicker, pointer.Dragger) = (false, null, null);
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
