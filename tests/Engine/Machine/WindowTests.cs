using System.Numerics;
using System.Runtime.InteropServices;
using Engine.Controls;
using Engine.Devices;
using Engine.Input;
using Engine.Layout;
using Engine.Machine;
using Engine.Objects;
using Engine.Time;
using SDL;
using static SDL.SDL3;

namespace Engine.Tests.Machine;

public sealed class WindowTests : IDisposable
{
    private readonly EngineRun run = EngineRun.StartByHand();

    public WindowTests() => Window.Open("Tests", offscreen: true);

    public void Dispose() => run.Dispose();

    [Fact]
    public void Touches_on_the_device_and_beside_it_are_kept_apart()
    {
        var pressed = new List<string>();
        Button("device", Canvas.New("Screen"));
        var beside = Window.Beside = Canvas.New("Tools");
        Window.BesideWidth = 400;
        Button("beside", beside);
        HandClock.Advance(HandClock.FrameTime);

        var (device, tools) = (Middle(Window.Plan.Device), Middle(Window.Plan.Beside));
        Tap(device, device);
        Tap(tools, tools);
        Tap(device, tools); // a drag that begins on the device ends there
        Tap(new(3, 3), device); // a drag that begins beside the device's casing reaches no handler
        Assert.Equal(["device", "beside"], pressed);

        void Button(string name, Canvas canvas)
        {
            var made = new SceneObject(name, canvas.Object);
            made.Rect.Fill();
            made.Add<Shape>();
            made.Add<Button>().Clicked += () => pressed.Add(name);
        }

        static void Tap(Vector2 from, Vector2 to)
        {
            WindowEvents.Pointer(RawKind.Pressed, -1, from);
            HandClock.Advance(HandClock.FrameTime);
            WindowEvents.Pointer(RawKind.Moved, -1, to);
            WindowEvents.Pointer(RawKind.Released, -1, to);
            HandClock.Advance(HandClock.FrameTime);
        }

        static Vector2 Middle(SkiaSharp.SKRect area) => new(area.MidX, area.MidY);
    }

    /// <summary>Whoever takes the last of a process's 1,024 thread keys ends the process sooner or later.</summary>
    [Fact]
    public void A_closed_window_leaves_no_thread_key_behind()
    {
        var free = CountFree();
        for (var i = 0; i < 3; i++)
        {
            Window.Close();
            Window.Open("Tests", offscreen: true);
        }
        Assert.Equal(free, CountFree());

        static int CountFree()
        {
            var keys = new List<uint>();
            while (CreateThreadKey(out var key, 0) == 0) keys.Add(key);
            keys.ForEach(static key => _ = DeleteThreadKey(key));
            return keys.Count;
        }
    }

    [DllImport("libc", EntryPoint = "pthread_key_create")]
    private static extern int CreateThreadKey(out uint key, nint destructor);

    [DllImport("libc", EntryPoint = "pthread_key_delete")]
    private static extern int DeleteThreadKey(uint key);

    private sealed class Surface : Element, ITakesDrags
    {
        public readonly Dictionary<int, Vector2> Ways = [];
        public void DragBegan(Pointer pointer) { }
        public void Dragged(Pointer pointer) => Ways[pointer.Id] = pointer.Position - pointer.PressPosition;
        public void DragEnded(Pointer pointer) { }
        protected internal override void Draw(SkiaSharp.SKCanvas canvas, Vector2 size, float opacity) { }
    }

    [Fact]
    public unsafe void Every_button_of_the_mouse_drags()
    {
        var surface = new SceneObject("surface", Canvas.New("Screen").Object).Add<Surface>();
        surface.Rect.Fill();
        HandClock.Advance(HandClock.FrameTime);
        var (area, pixel) = (Window.Plan.Device, Device.Pixels.X / Window.Plan.Device.Width);
        foreach (var button in (byte[])[1, 2, 3])
        {
            Tell(new()
            {
                button = new()
                {
                    type = SDL_EventType.SDL_EVENT_MOUSE_BUTTON_DOWN,
                    button = button,
                    x = area.MidX,
                    y = area.MidY,
                }
            });
            Tell(new() { motion = new() { type = SDL_EventType.SDL_EVENT_MOUSE_MOTION, x = area.MidX + 40, y = area.MidY } });
            Tell(new()
            {
                button = new()
                {
                    type = SDL_EventType.SDL_EVENT_MOUSE_BUTTON_UP,
                    button = button,
                    x = area.MidX + 40,
                    y = area.MidY,
                }
            });
        }
        Assert.Equal([-3, -2, -1], surface.Ways.Keys.Order());
        Assert.All(surface.Ways.Values, way => Assert.Equal(40 * pixel, way.X, 1f));

        static void Tell(SDL_Event happened)
        {
            SDL_PushEvent(&happened);
            HandClock.Advance(HandClock.FrameTime);
        }
    }

    /// <summary>What is printed on a key of a French or Dvorak keyboard, and where an English one has it.</summary>
    [Theory]
    [InlineData(SDL_Keycode.SDLK_A, SDL_Scancode.SDL_SCANCODE_Q, Key.A)]
    [InlineData(SDL_Keycode.SDLK_V, SDL_Scancode.SDL_SCANCODE_PERIOD, Key.V)]
    [InlineData(SDL_Keycode.SDLK_COMMA, SDL_Scancode.SDL_SCANCODE_M, Key.None)]
    [InlineData(SDL_Keycode.SDLK_LEFT, SDL_Scancode.SDL_SCANCODE_LEFT, Key.Left)]
    public unsafe void Letters_are_those_of_the_users_keyboard(SDL_Keycode printed, SDL_Scancode place, Key expected)
    {
        Tell(SDL_EventType.SDL_EVENT_KEY_DOWN);
        Assert.Equal([expected], Enum.GetValues<Key>().Where(Keys.IsHeld));
        Tell(SDL_EventType.SDL_EVENT_KEY_UP);
        Assert.False(Keys.AnyHeld);

        void Tell(SDL_EventType type)
        {
            var happened = new SDL_Event { key = new() { type = type, key = printed, scancode = place } };
            SDL_PushEvent(&happened);
            HandClock.Advance(HandClock.FrameTime);
        }
    }

    [Fact]
    public void The_device_keeps_its_size_whatever_room_the_window_leaves_it()
    {
        Device.Choose(DeviceModel.Phone, 2);
        var canvas = Canvas.New("Screen");
        Window.BesideWidth = 700;
        HandClock.Advance(HandClock.FrameTime);
        Assert.Equal((new Vector2(1688, 780), 320, new Vector2(1688, 780)), (Device.Pixels, Device.Dpi, canvas.Size));
        using var picture = SkiaSharp.SKBitmap.Decode(Window.DevicePicture());
        Assert.Equal((1688, 780), (picture.Width, picture.Height));
    }

    private sealed class Listener : Component
    {
        public readonly List<string> Heard = [];
        protected override void FocusChanged(bool focused) => Heard.Add($"focus {focused}");
        protected override void Paused(bool paused) => Heard.Add($"paused {paused}");
    }

    [Fact]
    public unsafe void A_selected_field_gets_the_text_for_which_the_window_asks_the_system()
    {
        var field = Canvas.New("Screen").Object.PutTextInput("Name");
        HandClock.Advance(HandClock.FrameTime);
        int count;
        var windows = SDL_GetWindows(&count);
        var window = windows[0];
        SDL_free(windows);
        Assert.False(SDL_TextInputActive(window));

        Pointers.Selected = field.Object;
        HandClock.Advance(HandClock.FrameTime);
        Assert.True(SDL_TextInputActive(window));
        fixed (byte* text = "Zoë\0"u8)
        {
            var typed = new SDL_Event { text = new() { type = SDL_EventType.SDL_EVENT_TEXT_INPUT, text = text } };
            SDL_PushEvent(&typed);
            HandClock.Advance(HandClock.FrameTime);
        }
        Assert.Equal("Zoë", field.Text);

        field.Deselect();
        Assert.False(SDL_TextInputActive(window));
    }

    [Fact]
    public unsafe void The_screen_saver_is_suspended_while_a_focused_window_shall_stay_awake()
    {
        Assert.Equal("saver, awake, saver, awake, saver", string.Join(", ", [State(), Focus(true), Sleep(60), Sleep(null), Focus(false)]));

        static string State() => SDL_ScreenSaverEnabled() ? "saver" : "awake";

        static string Sleep(int? seconds)
        {
            Window.SleepsAfter = seconds is { } after ? TimeSpan.FromSeconds(after) : null;
            return State();
        }

        static string Focus(bool isGained)
        {
            var happened = new SDL_Event
            {
                type = (uint)(isGained ? SDL_EventType.SDL_EVENT_WINDOW_FOCUS_GAINED : SDL_EventType.SDL_EVENT_WINDOW_FOCUS_LOST),
            };
            SDL_PushEvent(&happened);
            HandClock.Advance(HandClock.FrameTime);
            return State();
        }
    }

    [Fact]
    public unsafe void Nothing_that_happens_to_the_window_changes_the_device()
    {
        var before = Facts();
        HandClock.Advance(HandClock.FrameTime); // the window has just been opened
        var listener = new SceneObject("listener").Add<Listener>();
        int count;
        var windows = SDL_GetWindows(&count);
        Assert.True(SDL_SetWindowSize(windows[0], 900, 700));
        SDL_free(windows);
        foreach (var type in (SDL_EventType[])
            [
                SDL_EventType.SDL_EVENT_WINDOW_PIXEL_SIZE_CHANGED, SDL_EventType.SDL_EVENT_WINDOW_DISPLAY_SCALE_CHANGED,
                SDL_EventType.SDL_EVENT_WINDOW_FOCUS_LOST,
                SDL_EventType.SDL_EVENT_WINDOW_MINIMIZED,
            ])
        {
            var happened = new SDL_Event { type = (uint)type };
            SDL_PushEvent(&happened);
        }
        HandClock.Advance(2 * HandClock.FrameTime);
        Assert.Equal(900, Window.Plan.Beside.Right);
        Assert.Equal(["focus False", "paused True"], listener.Heard);
        Assert.Equal(before, Facts());

        static string[] Facts() => [.. typeof(Device).GetProperties().Select(fact => $"{fact.Name}: {fact.GetValue(null)}")];
    }
}
