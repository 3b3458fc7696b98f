/*
 * Drains SDL's event queue and turns each event into calls on the window, the speaker, raw input
 * or the components of the scenes. Mouse buttons and fingers share one path, Pointer, which picks
 * the area, converts the point and reports the change. Mouse pointers have the ids -1 to -3 and
 * fingers the ids from 0, so the two kinds can't collide in the shared table of held pointers.
 * That table and the finger slots are emptied together when focus is lost or the static state is
 * cleared.
 */
using System.Numerics;
using System.Runtime.InteropServices;
using Engine.Devices;
using Engine.Input;
using Engine.Layout;
using Engine.Media;
using Engine.Objects;
using Engine.Time;
using SDL;
using static SDL.SDL3;

namespace Engine.Machine;

/// <summary>Passes the window's events on to the device or to the area beside it.</summary>
internal static unsafe class WindowEvents
{
    private enum Area { Nothing, Device, Beside }

    /// <summary>
    /// The index of a slot is the finger's pointer id, and null marks a free slot. If fingers A and
    /// B hold 0 and 1 and A is lifted, the next finger gets 0 while B keeps 1.
    /// </summary>
    private static readonly List<SDL_FingerID?> fingers = [];
    /// <summary>
    /// The area where each pressed pointer began, by pointer id. Nothing is stored too, so a press
    /// outside both areas has its release dropped even over the device.
    /// </summary>
    private static readonly Dictionary<int, Area> held = [];

    static WindowEvents() => StaticState.Cleared += static () =>
    {
        fingers.Clear();
        held.Clear();
    };

    public static void Take(SDL_Window* window)
    {
        SDL_Event e;
        while (SDL_PollEvent(&e))
        {
            switch (e.Type)
            {
                case SDL_EventType.SDL_EVENT_QUIT: Loop.Quit(); break;
                case SDL_EventType.SDL_EVENT_WINDOW_PIXEL_SIZE_CHANGED:
                case SDL_EventType.SDL_EVENT_WINDOW_DISPLAY_CHANGED:
                case SDL_EventType.SDL_EVENT_WINDOW_DISPLAY_SCALE_CHANGED: Window.Arrange(); break;
                case SDL_EventType.SDL_EVENT_WINDOW_EXPOSED: Redraw.Ask(); break;
                case SDL_EventType.SDL_EVENT_WINDOW_MINIMIZED: Pause(true); break;
                case SDL_EventType.SDL_EVENT_WINDOW_RESTORED: Pause(false); break;
                case SDL_EventType.SDL_EVENT_AUDIO_DEVICE_REMOVED when !e.adevice.recording: Speaker.DeviceRemoved(); break;
                case SDL_EventType.SDL_EVENT_WINDOW_FOCUS_GAINED:
                    // Set before the components are told, so that a handler which reads it finds
                    // the new state.
                    Window.IsFocused = true;
                    Tell(component => component.CallFocusChanged(true));
                    break;
                case SDL_EventType.SDL_EVENT_WINDOW_FOCUS_LOST:
                    Window.IsFocused = false;
                    held.Clear();
                    // With its slot gone, a finger still on the glass is ignored by Finger until
                    // it is pressed anew.
                    fingers.Clear();
                    RawInput.ReleaseAll();
                    Tell(component => component.CallFocusChanged(false));
                    break;

                // Repeats are dropped, so a key held down is reported as one press; typed text
                // arrives through its own event below.
                case SDL_EventType.SDL_EVENT_KEY_DOWN when !e.key.repeat: RawInput.KeyDown((int)KeyOf(e.key)); break;
                case SDL_EventType.SDL_EVENT_KEY_UP: RawInput.KeyUp((int)KeyOf(e.key)); break;
                case SDL_EventType.SDL_EVENT_TEXT_INPUT:
                    if (Marshal.PtrToStringUTF8((nint)e.text.text) is { Length: > 0 } text) RawInput.TextTyped(text);
                    break;

                case SDL_EventType.SDL_EVENT_MOUSE_MOTION: MouseMoved(MousePixel(window, e.motion.x, e.motion.y)); break;
                case SDL_EventType.SDL_EVENT_MOUSE_BUTTON_DOWN when Button(e.button.button) is { } id:
                    Pointer(RawKind.Pressed, id, MousePixel(window, e.button.x, e.button.y));
                    break;
                case SDL_EventType.SDL_EVENT_MOUSE_BUTTON_UP when Button(e.button.button) is { } id:
                    Pointer(RawKind.Released, id, MousePixel(window, e.button.x, e.button.y));
                    break;
                case SDL_EventType.SDL_EVENT_MOUSE_WHEEL:
                    // SDL negates the steps when the system's scrolling is flipped; multiplying by
                    // -1 undoes that, so the sign doesn't depend on the user's setting.
                    var turned = e.wheel.direction == SDL_MouseWheelDirection.SDL_MOUSEWHEEL_FLIPPED ? -1 : 1;
                    Wheel(new Vector2(e.wheel.x, e.wheel.y) * turned, MousePixel(window, e.wheel.mouse_x, e.wheel.mouse_y));
                    break;

                case SDL_EventType.SDL_EVENT_FINGER_DOWN: Finger(RawKind.Pressed, e.tfinger); break;
                case SDL_EventType.SDL_EVENT_FINGER_MOTION: Finger(RawKind.Moved, e.tfinger); break;
                case SDL_EventType.SDL_EVENT_FINGER_UP: Finger(RawKind.Released, e.tfinger); break;
                case SDL_EventType.SDL_EVENT_FINGER_CANCELED: Finger(RawKind.Cancelled, e.tfinger); break;
            }
        }
    }

    /// <summary>A press that began in one area belongs to it until the release, wherever the pointer moves.</summary>
    internal static void Pointer(RawKind change, int id, Vector2 point)
    {
        // Read before the entry is removed below, so a release still goes to the area of its
        // press. A press on the device that ends beside it is released on the device, with a pixel
        // outside its range.
        var area = held.TryGetValue(id, out var begun) ? begun : AreaAt(point);
        if (change == RawKind.Pressed) held[id] = area;
        else if (change != RawKind.Moved) held.Remove(id);
        // Moves over no area must still be reported, because the pointer has left the device.
        if (area == Area.Nothing && change != RawKind.Moved) return;

        var (pixel, beside) = Target(area, point);
        switch (change)
        {
            case RawKind.Moved: RawInput.PointerMoved(id, pixel, beside); break;
            case RawKind.Pressed: RawInput.PointerPressed(id, pixel, beside); break;
            case RawKind.Released: RawInput.PointerReleased(id, pixel, beside); break;
            case RawKind.Cancelled: RawInput.PointerCancelled(id, pixel, beside); break;
        }
    }

    /// <summary>Each held mouse button is a pointer of its own, and all of them move; the first one also hovers.</summary>
    private static void MouseMoved(Vector2 point)
    {
        // Pointer -1 moves even with no button down. With only the right button held, one motion
        // gives moves for -1 and -2, and each may belong to a different area.
        for (var id = -1; id >= -3; id--)
            if (id == -1 || held.ContainsKey(id)) Pointer(RawKind.Moved, id, point);
    }

    private static void Wheel(Vector2 steps, Vector2 point)
    {
        // The wheel goes by the area under the pointer, even while a held button belongs to the
        // other one.
        if (AreaAt(point) is var area && area == Area.Nothing) return;
        var (pixel, beside) = Target(area, point);
        RawInput.WheelTurned(steps, pixel, beside);
    }

    private static void Finger(RawKind change, in SDL_TouchFingerEvent e)
    {
        var id = fingers.IndexOf(e.fingerID);
        if (id < 0 && change != RawKind.Pressed) return;
        if (id < 0)
        {
            id = fingers.IndexOf(null);
            if (id < 0)
            {
                id = fingers.Count;
                fingers.Add(null);
            }
            fingers[id] = e.fingerID;
        }
        // SDL gives finger positions as fractions of the window, and the area beside ends at the
        // window's right and bottom edges. In a window of 1600 by 900 pixels, (0.5, 0.5) becomes
        // (800, 450).
        Pointer(change, id, new(e.x * Window.Plan.Beside.Right, e.y * Window.Plan.Beside.Bottom));
        // Freed only after Pointer has reported the end under this id.
        if (change is RawKind.Released or RawKind.Cancelled) fingers[id] = null;
    }

    private static Area AreaAt(Vector2 point)
    {
        var plan = Window.Plan;
        if (plan.Device.Contains(point.X, point.Y)) return Area.Device;
        return Window.Beside is not null && plan.Beside.Contains(point.X, point.Y) ? Area.Beside : Area.Nothing;
    }

    /// <summary>
    /// A null canvas marks the point as device pixels. Nothing is converted like the device, so a
    /// pointer that hovers outside gets a pixel beyond the device's range.
    /// </summary>
    private static (Vector2 Pixel, Canvas? Beside) Target(Area area, Vector2 point) => area == Area.Beside
        ? (Window.Plan.ToBeside(point), Window.Beside)
        : (Window.Plan.ToDevice(point, Device.Pixels), null);

    /// <summary>
    /// SDL reports the mouse in window coordinates, but the plan is in pixels: at a density of 2,
    /// (100, 50) becomes (200, 100).
    /// </summary>
    private static Vector2 MousePixel(SDL_Window* window, float x, float y) => new Vector2(x, y) * SDL_GetWindowPixelDensity(window);

    /// <summary>Shortcuts are named after letters, which each layout has in other places; all other keys go by their place.</summary>
    private static Key KeyOf(in SDL_KeyboardEvent e) =>
        e.key is >= SDL_Keycode.SDLK_A and <= SDL_Keycode.SDLK_Z ? Key.A + (ushort)(e.key - SDL_Keycode.SDLK_A)
        : e.scancode is >= SDL_Scancode.SDL_SCANCODE_A and <= SDL_Scancode.SDL_SCANCODE_Z ? Key.None
        : (Key)e.scancode;

    /// <summary>
    /// SDL numbers left, middle and right 1, 2 and 3; they become -1, -3 and -2. Null makes Take
    /// skip other buttons.
    /// </summary>
    private static int? Button(int button) => button switch { 1 => -1, 3 => -2, 2 => -3, _ => null };

    private static void Pause(bool paused)
    {
        // A repeated event changes nothing, so components hear of each change once.
        if (Window.IsMinimised == paused) return;
        Window.IsMinimised = Speaker.IsHushed = paused;
        Redraw.Ask();
        Tell(component => component.CallPaused(paused));
    }

    private static void Tell(Action<Component> call)
    {
        // The copies let a called component add or remove scenes and roots without disturbing
        // these loops.
        foreach (var scene in Scenes.All.ToArray())
            foreach (var root in scene.Roots.ToArray())
                foreach (var component in root.AllBelow<Component>()) call(component);
    }
}
