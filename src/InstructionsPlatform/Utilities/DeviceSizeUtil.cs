using System.Numerics;
using Engine;
using Foundation.Logging;
using ModelToolkit.Utilities;
using RenderingCore.Quality;

namespace InstructionsPlatform.Utilities;

/// <summary>Converts between physical lengths and pixels of the screen.</summary>
public static class DeviceSizeUtil
{
    public const float CM_PER_INCH = 2.54f;
    private const float FORCED_EDITOR_DPI = 401;

    private static float? dpi;

    static DeviceSizeUtil() => StaticState.Cleared += Forget;

    /// <summary>
    /// Returns the resolution, which is read only once. If the device does not provide it, the value of a typical phone is used.
    /// </summary>
    public static float GetDpi()
    {
        if (dpi is { } known) return known;
        var own = DeviceUtils.GetDpi();
        if (own > 1e-6f) return (dpi = own).Value;
        ZEKOLogger.LogWarning(ZORVPlatformLogCategories.Rendering, $"Unable to get valid DPI value! DPI set to {FORCED_EDITOR_DPI}");
        return (dpi = FORCED_EDITOR_DPI).Value;
    }

    public static Vector2 GetDeviceSizeCm()
    {
        var (width, height) = QualityManager.GetBaseScreenSize();
        return new Vector2(width, height) / GetDpi() * CM_PER_INCH;
    }

    /// <summary>Returns the length in pixels.</summary>
    public static float CmToPlovoUnits(float cm, float dpi) => cm * dpi / CM_PER_INCH;

    private static void Forget() => dpi = null;
}
