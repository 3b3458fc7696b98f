using System.Numerics;
using SkiaSharp;

namespace Engine.Machine;

/// <summary>
/// The layout of the window, in pixels from the top left: the device in its frame on the left, the area beside it on the right.
/// </summary>
internal readonly record struct WindowPlan
{
    private const float Margin = 24, Rim = 20, Drop = 8;

    public WindowPlan(Vector2 window, float unit, float besideWidth, Vector2 devicePoints)
    {
        Unit = unit;
        var beside = MathF.Round(Math.Min(besideWidth * unit, window.X / 2));
        Beside = new(window.X - beside, 0, window.X, window.Y);
        var room = new Vector2(window.X - beside, window.Y) - new Vector2(2 * (Margin + Rim) * unit, 2 * (Margin + Rim + Drop) * unit);
        var scale = MathF.Max(MathF.Min(room.X / devicePoints.X, room.Y / devicePoints.Y), 0.05f);
        // Rounded to whole pixels, or the picture would be blurred when it is copied to the window.
        var (width, height) = (MathF.Round(devicePoints.X * scale), MathF.Round(devicePoints.Y * scale));
        var left = MathF.Round((window.X - beside - width) / 2);
        var top = MathF.Round((window.Y - height) / 2);
        Device = new(left, top, left + width, top + height);
        Casing = SKRect.Inflate(Device, Rim * unit, Rim * unit);
    }

    /// <summary>Pixels of the window per point of its own controls.</summary>
    public float Unit { get; }
    public SKRect Device { get; }
    public SKRect Casing { get; }
    public SKRect Beside { get; }
    public float ShadowDrop => Drop * Unit;
    public float CasingRadius => 36 * Unit;
    public float ScreenRadius => 17 * Unit;

    /// <summary>Pixels of the window per device pixel.</summary>
    public float ScaleOf(Vector2 devicePixels) => Device.Width / devicePixels.X;

    /// <summary>Converts a point of the window to device pixels from the bottom left.</summary>
    public Vector2 ToDevice(Vector2 point, Vector2 devicePixels) => new(
        (point.X - Device.Left) / Device.Width * devicePixels.X,
        (Device.Bottom - point.Y) / Device.Height * devicePixels.Y);

    public Vector2 ToBeside(Vector2 point) => new(point.X - Beside.Left, Beside.Bottom - point.Y);
}
