using System.Numerics;
using Engine.Devices;
using Engine.Maths;
using Engine.Objects;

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

    /// <summary>Parts of the screen, in pixels.</summary>
    public static (Vector2 Low, Vector2 Size) RelScreenRect((Vector2 Low, Vector2 Size) rect) =>
        (rect.Low * Device.Pixels, rect.Size * Device.Pixels);

    /// <summary>The second rectangle as parts of the first.</summary>
    public static (Vector2 Low, Vector2 Size) RelAddTwoRects((Vector2 Low, Vector2 Size) r1, (Vector2 Low, Vector2 Size) r2) =>
        (r1.Low + r1.Size * r2.Low, r1.Size * r2.Size);

    /// <summary>The pixels around a rectangle that lies straight on the screen.</summary>
    public static (Vector2 Low, Vector2 Size) GetScreenRect(UiRect uiRect)
    {
        Span<Vector3> corners = stackalloc Vector3[4];
        uiRect.WorldCorners(corners);
        var around = Bounds.Around(corners)!.Value;
        return (new(around.Min.X, around.Min.Y), new(around.Size.X, around.Size.Y));
    }

    /// <summary>A point measured from the top instead of the bottom.</summary>
    public static Vector2 InputToScreen(Vector2 input) => input with { Y = Device.Pixels.Y - input.Y };
}
