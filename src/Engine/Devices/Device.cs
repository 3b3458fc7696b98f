using System.Numerics;
using System.Runtime.InteropServices;
using Engine.Graphics;
using Engine.Storage;
using Silk.NET.OpenGL;

namespace Engine.Devices;

/// <summary>How the device is held. Setting <see cref="AutoRotation"/> lets the screen follow the device.</summary>
public enum Orientation { Unknown, Portrait, PortraitUpsideDown, LandscapeLeft, LandscapeRight, AutoRotation }

/// <summary>The orientations to which the screen may turn by itself.</summary>
[Flags]
public enum Turns { None = 0, Portrait = 1, PortraitUpsideDown = 2, LandscapeLeft = 4, LandscapeRight = 8 }

/// <summary>
/// The virtual device on which the program runs. It is fixed for the run: its properties do not depend on this machine's window, monitor or
/// settings.
/// </summary>
public static class Device
{
    static Device()
    {
        StaticState.Cleared += Begin;
        Begin();
    }

    /// <summary>Raised when <see cref="Choose"/> has changed the device.</summary>
    [OutlivesRun("the window listens, which arranges itself anew")]
    internal static event Action? Chosen;

    public static DeviceModel Model { get; private set; } = DeviceModel.Tablet;

    /// <summary>Pixels per point, along each axis.</summary>
    public static int Density { get; private set; } = 1;

    public static bool IsTablet => Model.IsTablet;
    public static Vector2 Points => Model.Points;
    public static Vector2 Pixels => Model.Points * Density;
    public static float Dpi => 160 * Density;

    /// <summary>
    /// The lower left corner and size of the area without notches and rounded corners, in pixels from the bottom left. It is the whole
    /// screen unless a test sets another area.
    /// </summary>
    public static (Vector2 Low, Vector2 Size) SafeArea { get; set; }

    /// <summary>The device's orientation. A new value takes effect at once, but the picture does not turn.</summary>
    public static Orientation Orientation
    {
        get;
        set
        {
            if (value != Orientation.AutoRotation) field = value;
        }
    }

    public static int RefreshRate => 60;

    /// <summary>Only remembered: the screen does not turn.</summary>
    public static Turns MayTurnTo { get; set; }

    public static string Name => "Bench " + Model.Name;
    public static string ModelName => "Virtual " + Model.Name;
    /// <summary>Tells this device from all others. It is made when it is first asked for, and kept with the user's preferences.</summary>
    public static string UniqueIdentifier
    {
        get
        {
            const string key = "deviceUniqueIdentifier";
            if (!SavedValues.Has(key)) SavedValues.Set(key, Guid.NewGuid().ToString("N"));
            return SavedValues.Text(key);
        }
    }

    public static string SystemName => RuntimeInformation.OSDescription is { Length: > 0 } name ? name : "Linux";
    public static string Processor => RuntimeInformation.ProcessArchitecture.ToString();
    public static int MemoryMegabytes => 4096;

    /// <summary>The battery level from 0 to 1; full unless the test bench sets another.</summary>
    public static float BatteryLevel { get; set; }
    public static bool IsCharging => false;

    /// <summary>
    /// Whether the device has a network. The test bench can switch it off: then every web call fails, even to this machine.
    /// </summary>
    public static bool HasNetwork { get; set; }

    public static string GraphicsName => "OpenGL 4.5";

    /// <summary>The vendor of this machine's driver; empty without a window.</summary>
    public static string GraphicsVendor => Gpu.IsThere ? Gpu.Gl.GetStringS(StringName.Vendor) : "";
    public static int GraphicsMemoryMegabytes => 2048;

    /// <summary>The supported shader model, times ten.</summary>
    public static int ShaderLevel => 50;

    /// <summary>Chooses the device model. Must be called before the program reads any of the device's properties.</summary>
    public static void Choose(DeviceModel model, int density = 1)
    {
        ArgumentOutOfRangeException.ThrowIfLessThan(density, 1);
        ArgumentOutOfRangeException.ThrowIfGreaterThan(density, 4);
        (Model, Density) = (model, density);
        SafeArea = (Vector2.Zero, Pixels);
        Chosen?.Invoke();
    }

    private static void Begin()
    {
        Choose(DeviceModel.Tablet);
        (Orientation, BatteryLevel) = (Orientation.LandscapeLeft, 1);
        HasNetwork = true;
        MayTurnTo = Turns.None;
    }
}
