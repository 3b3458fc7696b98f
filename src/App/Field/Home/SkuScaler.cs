using System.Numerics;
using Engine.Devices;
using Engine.Objects;
using Engine.Pictures;

namespace App.Field.Home;

/// <summary>Converts a set's size in percent into sizes on the home field.</summary>
public static class SkuScaler
{
    private const float BoxHeight = 250, ModelHeight = 265;

    /// <summary>The scale of all sizes, which are defined for tablets; on phones everything is smaller.</summary>
    public static float Unit => Device.IsTablet ? 1 : 0.56f;

    public static void ScaleBox(Sprite sprite, float percentage, UiRect image) => image.ExtraSize = SizeOf(sprite, percentage, BoxHeight);
    public static void ScaleModelRender(Sprite sprite, float percentage, UiRect image) =>
        image.ExtraSize = SizeOf(sprite, percentage, ModelHeight);

    /// <summary>Returns the width that a set takes in its row.</summary>
    public static float WidthOf(float percentage) => Unit * percentage switch { <= 45 => 180, <= 55 => 220, <= 80 => 320, _ => 400 };

    private static Vector2 SizeOf(Sprite sprite, float percentage, float height) =>
        new Vector2(sprite.Size.X / sprite.Size.Y, 1) * (percentage / 100 * height * Unit);
}
