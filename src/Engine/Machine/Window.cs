using System.Numerics;
using System.Runtime.InteropServices;
using Engine.Devices;
using Engine.Graphics;
using Engine.Layout;
using Engine.Media;
using Engine.Objects;
using Engine.ThreeD;
using Engine.Time;
using SDL;
using SkiaSharp;
using static SDL.SDL3;

namespace Engine.Machine;

/// <summary>
/// The program's only window: the device's screen in a frame, and beside it an area for the program's own tools. Offscreen the window is
/// invisible, but pictures of it can be taken. Without a window the program runs all the same and draws nothing.
/// </summary>
public static unsafe class Window
{
    /// <summary>Logged when the first frame is visible.</summary>
    internal const string FirstPicture = "The first picture stands.";

    private static readonly Vector2 firstSize = new(1600, 900);

    /// <summary>In a smaller window the area beside the device would be cut off.</summary>
    private static readonly Vector2 smallestSize = new(860, 540);

    private static readonly SKColor ground = new(0xFFE4E4E4), casing = new(0xFF00273F), shadow = new(0x2E00273F);

    private static readonly SKPaint paint = new() { IsAntialias = true };
    private static readonly SKRoundRect glass = new();

    private static SDL_Window* window;
    private static SDL_GLContextState* context;
    private static Screen? screen;
    private static SKSurface? surface;
    private static GRBackendRenderTarget? target;
    private static bool isOffscreen, hasDrawn;
    private static Canvas? beside;
    private static float besideWidth;
    private static float? measuredDpi, toldDpi;
    private static SDL_DisplayID monitor;
    private static Vector2 monitorPixels;

    /// <summary>
    /// Receives the screen's picture whenever a frame differs from the last, also by the hand-driven clock. Without a listener, frames by
    /// that clock are not drawn.
    /// </summary>
    public static event Action<SKImage>? FrameDrawn;

    static Window()
    {
        StaticState.Cleared += Close;
        Device.Chosen += Arrange;
    }

    public static bool IsOpen => context is not null;

    /// <summary>Whether the monitor is a high-density one, with two pixels where others have one.</summary>
    public static bool IsOnDenseMonitor => Plan.Unit >= 1.5f;

    /// <summary>
    /// The canvas beside the device. It is not part of the device; it is measured in points of the window and follows its size.
    /// </summary>
    public static Canvas? Beside
    {
        get => beside;
        set
        {
            beside = value;
            Arrange();
        }
    }

    /// <summary>The width of the area beside the device, in points of the window; 0 leaves the whole window to the device.</summary>
    public static float BesideWidth
    {
        get => besideWidth;
        set
        {
            besideWidth = value;
            Arrange();
        }
    }

    /// <summary>The width of the whole window, in its own points; 0 if there is none.</summary>
    public static float Width => IsOpen ? Plan.Beside.Right / Plan.Unit : 0;

    internal static WindowPlan Plan { get; private set; }

    /// <summary>
    /// Hand-driven time runs far ahead of what could be watched, so the screen is drawn only when a picture of it is requested.
    /// </summary>
    private static bool IsWatched => !Clock.IsHandDriven || FrameDrawn is not null;

    /// <summary>The number of pixels drawn for one device pixel, along each axis.</summary>
    internal static float GlassPixels => screen is null ? 1 : screen.Width / Device.Pixels.X;

    /// <summary>
    /// Device pixels per inch on the monitor at the window's present size, to show things at their real size. If the monitor does not
    /// report its size, this is a guess until the user has given it.
    /// </summary>
    public static float GlassDpi =>
        IsOpen ? (measuredDpi ?? toldDpi ?? 96 * Plan.Unit) / Plan.ScaleOf(Device.Pixels) : Device.Dpi;

    /// <summary>Whether <see cref="GlassDpi"/> was measured or reported and is not a guess.</summary>
    public static bool IsGlassMeasured => IsOpen && (measuredDpi ?? toldDpi) is not null;

    /// <summary>
    /// The time without a touch after which the device's screen may sleep; null keeps it awake. The machine's own screen saver is then
    /// suspended while the window has the focus.
    /// </summary>
    public static TimeSpan? SleepsAfter
    {
        get;
        set
        {
            field = value;
            KeepAwake();
        }
    }

    internal static bool IsMinimised { get; set; }

    internal static bool IsFocused
    {
        get;
        set
        {
            field = value;
            KeepAwake();
        }
    }

    public static void Open(string title, bool offscreen = false)
    {
        if (IsOpen) throw new InvalidOperationException("The window is open already.");
        (isOffscreen, hasDrawn) = (offscreen, false);
        if (offscreen) SDL_SetHint(SDL_HINT_VIDEO_DRIVER, "offscreen");
        else SDL_ResetHint(SDL_HINT_VIDEO_DRIVER);
        SDL_SetHint(SDL_HINT_TOUCH_MOUSE_EVENTS, "0");
        SDL_SetHint(SDL_HINT_MOUSE_TOUCH_EVENTS, "0");
        SDL_SetHint(SDL_HINT_VIDEO_ALLOW_SCREENSAVER, "1");
        // The click that brings the window to the front also presses what it hits, as in other programs.
        SDL_SetHint(SDL_HINT_MOUSE_FOCUS_CLICKTHROUGH, "1");
        // Desktops show this name beside the window's icon, and volume controls beside the program's sound.
        SDL_SetAppMetadata(title, null, title);
        if (!TryOpen(title) && !TryOpenWithoutCard(title))
            throw Failure("OpenGL 4.5 is missing; a newer graphics driver offers it, or Mesa's, even without a graphics card");
        // Each time that libEGL is unloaded, versions before 1.7 leave one of the process's 1,024 thread keys behind: this keeps it loaded.
        if (offscreen) NativeLibrary.TryLoad("libEGL.so.1", out _);
        // The loop limits the frame rate: waiting for the display would delay messages between frames.
        SDL_GL_SetSwapInterval(0);
        Gpu.Open();
        Arrange();
    }

    /// <summary>Returns false if the graphics driver is too old.</summary>
    private static bool TryOpen(string title)
    {
        if (!SDL_Init(SDL_InitFlags.SDL_INIT_VIDEO)) throw Failure("No display can be used");
        SDL_GL_SetAttribute(SDL_GLAttr.SDL_GL_CONTEXT_MAJOR_VERSION, 4);
        SDL_GL_SetAttribute(SDL_GLAttr.SDL_GL_CONTEXT_MINOR_VERSION, 5);
        SDL_GL_SetAttribute(SDL_GLAttr.SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_CORE);
        SDL_GL_SetAttribute(SDL_GLAttr.SDL_GL_STENCIL_SIZE, 8);
        var (size, smallest) = (SizeOnDisplay(firstSize), SizeOnDisplay(smallestSize));
        window = SDL_CreateWindow(title, (int)size.X, (int)size.Y,
            SDL_WindowFlags.SDL_WINDOW_OPENGL | SDL_WindowFlags.SDL_WINDOW_RESIZABLE | SDL_WindowFlags.SDL_WINDOW_HIGH_PIXEL_DENSITY);
        if (window is null) return false;
        SDL_SetWindowMinimumSize(window, (int)smallest.X, (int)smallest.Y);
        context = SDL_GL_CreateContext(window);
        return context is not null;
    }

    private static bool TryOpenWithoutCard(string title)
    {
        EngineLog.Warning($"The graphics driver is too old, and the program draws without it: {SDL_GetError()}");
        SDL_DestroyWindow(window);
        SDL_QuitSubSystem(SDL_InitFlags.SDL_INIT_VIDEO);
        SoftwareDriver.Choose();
        return TryOpen(title);
    }

    /// <summary>
    /// Stores the user's measurement: a line of <paramref name="pixels"/> device pixels is <paramref name="inches"/> inches long on the
    /// monitor. It takes precedence over the monitor's own report.
    /// </summary>
    public static void MeasureGlass(float pixels, float inches)
    {
        if (IsOpen && pixels > 0 && inches > 0) measuredDpi = pixels * Plan.ScaleOf(Device.Pixels) / inches;
    }

    /// <summary>Stores the monitor's diagonal in inches, as given by the user, for monitors that do not report their size.</summary>
    public static void MeasureMonitor(float inches)
    {
        if (monitorPixels != Vector2.Zero && inches > 0) measuredDpi = monitorPixels.Length() / inches;
    }

    /// <summary>Returns the device's screen in device pixels, as PNG.</summary>
    public static byte[] DevicePicture()
    {
        var isAsked = Redraw.IsAsked;
        using var extra = screen is { } shown && new Vector2(shown.Width, shown.Height) == Device.Pixels
            ? null
            : new Screen((int)Device.Pixels.X, (int)Device.Pixels.Y);
        var exact = extra ?? screen!;
        exact.Draw();
        if (isAsked) Redraw.Ask(); // the window has not shown this change yet
        return exact.ToPng();
    }

    /// <summary>Shows the window in front of all others.</summary>
    internal static void ComeForward()
    {
        if (!IsOpen) return;
        if (IsMinimised) SDL_RestoreWindow(window);
        SDL_RaiseWindow(window);
    }

    /// <summary>
    /// Returns a copy of what the device's screen shows at the moment, from which the next frames can fade; null if nobody sees it. The
    /// caller must dispose it.
    /// </summary>
    public static RenderTarget? LastFrame() => screen is { HasFrame: true } && !IsMinimised && IsWatched ? screen.Copy() : null;

    /// <summary>Returns the whole window as PNG, also of an invisible one.</summary>
    public static byte[] Picture()
    {
        using var device = new Screen((int)Plan.Device.Width, (int)Plan.Device.Height);
        device.Draw();
        using var whole = SKSurface.Create(Gpu.Skia, false, new SKImageInfo((int)Plan.Beside.Right, (int)Plan.Beside.Bottom));
        Draw(whole.Canvas, device);
        using var copy = whole.Snapshot();
        using var data = copy.Encode(SKEncodedImageFormat.Png, 100);
        return data.ToArray();
    }

    /// <summary>Suspends the machine's screen saver if the user looks at a device that shall stay awake, and allows it otherwise.</summary>
    private static void KeepAwake()
    {
        if (window is null) return;
        if (IsFocused && SleepsAfter is null) SDL_DisableScreenSaver();
        else SDL_EnableScreenSaver();
    }

    /// <summary>Switches text input from the keyboard and input methods on or off.</summary>
    internal static void TakeText(bool on)
    {
        if (window is null) return;
        if (on) SDL_StartTextInput(window);
        else SDL_StopTextInput(window);
    }

    internal static void Install()
    {
        Loop.Every(Phase.Input, static () =>
        {
            if (IsOpen) WindowEvents.Take(window);
        });
        Loop.Every(Phase.Draw, Draw);
    }

    internal static void Close()
    {
        screen?.Dispose();
        surface?.Dispose();
        target?.Dispose();
        Gpu.Close();
        if (context is not null) SDL_GL_DestroyContext(context);
        if (window is not null)
        {
            SDL_DestroyWindow(window);
            SDL_Quit();
        }
        window = null;
        context = null;
        (screen, surface, target) = (null, null, null);
        beside = null;
        besideWidth = 0;
        measuredDpi = null;
        toldDpi = null;
        IsMinimised = false;
        IsFocused = false;
        SleepsAfter = null;
        Plan = default;
        (monitor, monitorPixels) = (default, default);
        (isOffscreen, hasDrawn) = (false, false);
        FrameDrawn = null;
    }

    /// <summary>Recalculates the layout after the window has changed.</summary>
    internal static void Arrange()
    {
        // At the end of a run the graphics context may be gone before the window.
        if (!IsOpen || !Gpu.IsThere) return;
        if (!isOffscreen) LookAtMonitor();
        int width, height;
        SDL_GetWindowSizeInPixels(window, &width, &height);
        Plan = new(new(width, height), MathF.Max(SDL_GetWindowDisplayScale(window), 1), besideWidth, Device.Points);
        glass.SetRect(Plan.Device, Plan.ScreenRadius, Plan.ScreenRadius);
        // Never without a size, or the canvas would count as part of the device's screen.
        if (beside.Exists())
        {
            beside.PictureSize = new(MathF.Max(Plan.Beside.Width, 1), MathF.Max(Plan.Beside.Height, 1));
            beside.Object.GetOrAdd<CanvasScale>().Factor = Plan.Unit;
            beside.Fit();
        }

        var pixels = isOffscreen ? Device.Pixels : new(Plan.Device.Width, Plan.Device.Height);
        if (screen is null || new Vector2(screen.Width, screen.Height) != pixels)
        {
            screen?.Dispose();
            screen = new((int)pixels.X, (int)pixels.Y);
        }
        surface?.Dispose();
        target?.Dispose();
        target = new(width, height, 0, 8, new GRGlFramebufferInfo(0, (uint)Silk.NET.OpenGL.SizedInternalFormat.Rgba8));
        surface = SKSurface.Create(Gpu.Skia, target, GRSurfaceOrigin.BottomLeft, SKColorType.Rgba8888);
        Redraw.Ask();
    }

    private static void LookAtMonitor()
    {
        var display = SDL_GetDisplayForWindow(window);
        if (display == monitor) return;
        monitor = display;
        var mode = SDL_GetDesktopDisplayMode(display);
        monitorPixels = mode is null ? Vector2.Zero : Vector2.Round(new Vector2(mode->w, mode->h) * MathF.Max(mode->pixel_density, 1));
        toldDpi = MonitorSize.DpiOf(monitorPixels);
    }

    private static void Draw()
    {
        if (!IsOpen || !Redraw.IsAsked || IsMinimised) return;
        if (!IsWatched)
        {
            // The targets of other cameras are needed by the program itself.
            Pipeline.DrawFrame(null);
            Redraw.Done();
            return;
        }
        screen!.Draw();
        FrameDrawn?.Invoke(screen.Picture);
        if (!isOffscreen)
        {
            Draw(surface!.Canvas, screen);
            surface.Flush();
            SDL_GL_SwapWindow(window);
        }
        if (hasDrawn) return;
        hasDrawn = true;
        EngineLog.Info(FirstPicture);
        Speaker.Open(); // nothing moves yet
    }

    private static void Draw(SKCanvas canvas, Screen device)
    {
        canvas.Clear(ground);
        var (outer, inner) = (Plan.Casing, Plan.Device);
        paint.Color = shadow;
        canvas.DrawRoundRect(new SKRect(outer.Left, outer.Top + Plan.ShadowDrop, outer.Right, outer.Bottom + Plan.ShadowDrop),
            Plan.CasingRadius, Plan.CasingRadius, paint);
        paint.Color = casing;
        canvas.DrawRoundRect(outer, Plan.CasingRadius, Plan.CasingRadius, paint);

        canvas.Save();
        canvas.ClipRoundRect(glass, antialias: true);
        canvas.DrawImage(device.Picture, inner.Left, inner.Top, SKSamplingOptions.Default);
        canvas.Restore();

        if (!beside.Exists() || Plan.Beside.Width <= 0) return;
        canvas.Save();
        canvas.Translate(Plan.Beside.Left, 0);
        beside.DrawOn(canvas);
        canvas.Restore();
    }

    private static Vector2 SizeOnDisplay(Vector2 points)
    {
        var display = SDL_GetPrimaryDisplay();
        SDL_Rect free;
        if (isOffscreen || !SDL_GetDisplayUsableBounds(display, &free)) return points;
        var wished = points * MathF.Max(SDL_GetDisplayContentScale(display), 1);
        return Vector2.Min(wished, new Vector2(free.w, free.h) * 0.95f);
    }

    private static InvalidOperationException Failure(string what)
    {
        var reason = SDL_GetError();
        Close();
        return new($"{what}: {reason}");
    }
}
