using System.Numerics;
using Engine;
using Engine.Devices;
using UiTools.Breakpoints;
using UiTools.Orientations;

namespace UiTools.Display;

/// <summary>What the display is like.</summary>
public static class DisplayUtility
{
    private static IOrientationHandler? orientationHandler;

    static DisplayUtility() => EngineRun.Cleared += static () => orientationHandler = null;

    /// <summary>Pixels a point.</summary>
    public static float GetDisplayScaleFactor() => Device.Density;

    /// <summary>How much of each edge belongs to notches and rounded corners.</summary>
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

    /// <summary>The part between them, in pixels from the bottom left.</summary>
    public static (Vector2 Low, Vector2 Size) GetNativeSafeAreas() => Device.SafeArea;

    /// <summary>The long side by the short one.</summary>
    public static float GetDisplayAspectRatio()
    {
        var (width, height) = ((float)InterfaceEvents.CurrentScreenWidth, (float)InterfaceEvents.CurrentScreenHeight);
        return MathF.Max(width, height) / MathF.Min(width, height);
    }

    /// <summary>From corner to corner, in inches.</summary>
    public static float GetDisplaySize() => new Vector2(InterfaceEvents.CurrentScreenWidth, InterfaceEvents.CurrentScreenHeight).Length() / Device.Dpi;

    public static bool IsTablet() => Device.IsTablet;
    public static DeviceLayout GetLayout() => InterfaceEvents.GetCurrentLayout();

    public static IOrientationHandler GetOrientationHandler() => orientationHandler ??= new DefaultOrientationHandler();
    public static void SetOrientationHandler(IOrientationHandler? handler) => orientationHandler = handler;
}
