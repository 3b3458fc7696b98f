using System.Numerics;
using Engine.Devices;

namespace ModelToolkit.Utilities;

/// <summary>What the toolkit asks of the device that it runs on.</summary>
public static class DeviceUtils
{
    private const float INCH_TO_CM = 2.54f;
    private const int LeastMemory = 512, MostMemory = 131072;

    /// <summary>Megabytes, as the nearest power of two.</summary>
    public static int MemorySize => NearestPowerOfTwo(Math.Clamp(Device.MemoryMegabytes, LeastMemory, MostMemory));

    public static string DeviceModel => Device.ModelName;
    public static string DeviceName => Device.Name;

    /// <summary>Whether pictures have to be drawn in the simplest way.</summary>
    public static bool IsLowTierDevice() => MemorySize <= 1024 || Device.GraphicsName.Contains("Adreno (TM) 506", StringComparison.Ordinal);

    public static float GetDpi() => Device.Dpi;
    public static float GetAspectRatio() => Device.Pixels.X / Device.Pixels.Y;
    public static Vector2 GetScreenSizeInCm(float dpi) => GetScreenSizeInInches(dpi) * INCH_TO_CM;
    public static Vector2 GetScreenSizeInInches(float dpi) => Device.Pixels / dpi;
    public static float GetPixelsPerMillimeters(float dpi) => dpi / (INCH_TO_CM * 10);
    public static float ScreenPixelsPerCm() => Device.Dpi / INCH_TO_CM;

    /// <summary>The density of a screen of that many pixels across and centimetres wide.</summary>
    public static float GetEditorDpi(float screenWidthInCm, float resolutionWidth) => resolutionWidth / screenWidthInCm * INCH_TO_CM;
    public static float GetEditorDpi(float screenDiagonalInInches, Vector2 screenResolution) =>
        screenResolution.Length() / screenDiagonalInInches;

    internal static int NearestPowerOfTwo(int number)
    {
        var above = (int)BitOperations.RoundUpToPowerOf2((uint)number);
        return above - number <= number - above / 2 ? above : above / 2;
    }
}
