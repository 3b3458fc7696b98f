using System.Numerics;
using Engine;
using Engine.Devices;

namespace UiTools.Display;

/// <summary>Properties of the display.</summary>
public static class DisplayUtility
{
    private static IOrientationHandler? orientationHandler;

    static DisplayUtility() => StaticState.Cleared += static () => orientationHandler = null;

    /// <summary>Pixels per point.</summary>
    public static float GetDisplayScaleFactor() => Device.Density;

    /// <summary>The margins that notches and rounded corners take, in pixels.</summary>
    public static DisplayMargins GetSafeAreasAsPixels()
    {
        var (low, size) = GetNativeSafeAreas();
        return new(
            InterfaceEvents.CurrentScreenHeight - size.Y - low.Y,
            low.X,
            InterfaceEvents.CurrentScreenWidth - size.X - low.X,
            low.Y);
    }

    public static DisplayMargins GetSafeAreasAsPoints() => GetSafeAreasAsPixels() / GetDisplayScaleFactor();

    /// <summary>The area inside the safe margins, in pixels from the bottom left.</summary>
    public static (Vector2 Low, Vector2 Size) GetNativeSafeAreas() => Device.SafeArea;

    /// <summary>The long side divided by the short side.</summary>
    public static float GetDisplayAspectRatio()
    {
        var (width, height) = ((float)InterfaceEvents.CurrentScreenWidth, (float)InterfaceEvents.CurrentScreenHeight);
        return MathF.Max(width, height) / MathF.Min(width, height);
    }

    /// <summary>The diagonal in inches.</summary>
    public static float GetDisplaySize() =>
        new Vector2(InterfaceEvents.CurrentScreenWidth, InterfaceEvents.CurrentScreenHeight).Length() / Device.Dpi;

    public static bool IsTablet() => Device.IsTablet;
    public static DeviceLayout GetLayout() => InterfaceEvents.GetCurrentLayout();

    public static IOrientationHandler GetOrientationHandler() => orientationHandler ??= new DefaultOrientationHandler();
    public static void SetOrientationHandler(IOrientationHandler? handler) => orientationHandler = handler;
}
