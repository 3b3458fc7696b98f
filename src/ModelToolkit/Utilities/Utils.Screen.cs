using System.Numerics;
using Engine.Devices;

namespace ModelToolkit.Utilities;

public static partial class Utils
{
    public static float GetScreenDpi() => Device.Dpi;

    /// <summary>In inches.</summary>
    public static float GetPhysicalScreenDiagonalSize() => Device.Pixels.Length() / Device.Dpi;

    public static bool IsTablet() => Device.IsTablet;

    /// <summary>Pixels as parts of the screen: the low and the high corner, as anchors take them.</summary>
    public static (Vector2 Low, Vector2 High) GetSafeArea((Vector2 Low, Vector2 Size) rect) =>
        (rect.Low / Device.Pixels, (rect.Low + rect.Size) / Device.Pixels);

    /// <summary>A point measured from the top instead of the bottom.</summary>
    public static Vector2 InputToScreen(Vector2 input) => input with { Y = Device.Pixels.Y - input.Y };
}
