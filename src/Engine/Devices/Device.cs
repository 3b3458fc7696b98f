using System.Numerics;
using System.Runtime.InteropServices;
using Engine.Layout;

namespace Engine.Devices;

/// <summary>How the device is held. To set <see cref="AutoRotation"/> leaves that to the hand that holds it.</summary>
public enum Orientation { Unknown, Portrait, PortraitUpsideDown, LandscapeLeft, LandscapeRight, AutoRotation }

/// <summary>The ways in which the picture may turn by itself.</summary>
[Flags]
public enum Turns { None = 0, Portrait = 1, PortraitUpsideDown = 2, LandscapeLeft = 4, LandscapeRight = 8 }

/// <summary>
/// What the program learns of the device that it runs on. It is a virtual one, fixed for the run: no window, monitor
/// or setting of this machine changes its answers.
/// </summary>
public static class Device
{
    static Device()
    {
        EngineRun.Cleared += Begin;
        Begin();
    }

    public static DeviceModel Model { get; private set; } = DeviceModel.Tablet;

    /// <summary>Pixels a point, along each axis.</summary>
    public static int Density { get; private set; } = 1;

    public static bool IsTablet => Model.IsTablet;
    public static Vector2 Points => Model.Points;
    public static Vector2 Pixels => Model.Points * Density;
    public static float Dpi => 160 * Density;

    /// <summary>
    /// Device pixels an inch on the monitor as the window stands now, for things shown at their real size. Where the
    /// monitor does not tell how large it is, it is a guess until somebody has measured a line.
    /// </summary>
    public static float GlassDpi => Window.IsOpen ? Window.DpiOfMonitor / Window.Plan.ScaleOf(Pixels) : Dpi;

    /// <summary>Whether <see cref="GlassDpi"/> is more than a guess.</summary>
    public static bool IsGlassMeasured => Window.IsOpen && Window.IsMonitorMeasured;

    /// <summary>Says how many inches a line of so many device pixels is long on the monitor.</summary>
    public static void MeasureGlass(float pixels, float inches)
    {
        if (!Window.IsOpen || !(pixels > 0 && inches > 0)) return;
        Window.DpiOfMonitor = pixels * Window.Plan.ScaleOf(Pixels) / inches;
    }

    /// <summary>
    /// Low corner and size of the part without notches and rounded corners, in pixels from the bottom left. The virtual
    /// device has neither, until they are tried out.
    /// </summary>
    public static (Vector2 Low, Vector2 Size) SafeArea { get; set; }

    /// <summary>One that is set holds at once; the picture stays as it is.</summary>
    public static Orientation Orientation
    {
        get;
        set
        {
            if (value != Orientation.AutoRotation) field = value;
        }
    }

    public static int RefreshRate => 60;

    // Remembered for those who set them; the screen neither sleeps nor turns.
    public static TimeSpan? SleepsAfter { get; set; }
    public static Turns MayTurnTo { get; set; }

    public static string Name => "Bench " + Model.Name;
    public static string ModelName => "Virtual " + Model.Name;
    public static string SystemName => RuntimeInformation.OSDescription is { Length: > 0 } name ? name : "Linux";
    public static string SystemVersion => Environment.OSVersion.Version.ToString();
    public static string Processor => RuntimeInformation.ProcessArchitecture.ToString();
    public static int ProcessorCount => Environment.ProcessorCount;
    public static int MemoryMegabytes => 4096;

    /// <summary>From 0 to 1; full unless the bench sets another.</summary>
    public static float BatteryLevel { get; set; }
    public static bool IsCharging => false;

    /// <summary>The bench can take it away: then no web call reaches anybody, not even on this machine.</summary>
    public static bool HasNetwork { get; set; }

    public static string GraphicsName => "OpenGL 4.5";
    public static int GraphicsMemoryMegabytes => 2048;

    /// <summary>What its shaders can do, times ten.</summary>
    public static int ShaderLevel => 50;
    public static int LargestTexture => 8192;
    public static bool HasInstancing => true;

    /// <summary>Chooses the device, before the program asks for it.</summary>
    public static void Choose(DeviceModel model, int density = 1)
    {
        ArgumentOutOfRangeException.ThrowIfLessThan(density, 1);
        ArgumentOutOfRangeException.ThrowIfGreaterThan(density, 4);
        (Model, Density) = (model, density);
        Canvases.ScreenPixels = Pixels;
        SafeArea = (Vector2.Zero, Pixels);
        Window.Arrange();
    }

    private static void Begin()
    {
        Choose(DeviceModel.Tablet);
        (Orientation, BatteryLevel) = (Orientation.LandscapeLeft, 1);
        HasNetwork = true;
        (SleepsAfter, MayTurnTo) = (null, Turns.None);
    }
}
