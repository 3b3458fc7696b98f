/*
 * Derives colours from others by scaling their saturation or brightness; Button uses it for
 * progress colours that are not set.
 */
using Engine.Maths;

namespace DesignSystem.Tokens;

public static class ColorExtensions
{
    /// <summary>Scales the saturation of the colour and keeps its brightness. The result is opaque.</summary>
    public static Color AdjustSaturation(this Color color, float factor)
    {
        // The largest channel stays and the others move towards it: (1, 0.5, 0) at 0.6 becomes (1,
        // 0.7, 0.4).
        var value = MathF.Max(color.R, MathF.Max(color.G, color.B));
        var saturation = value == 0 ? 0 : 1 - MathF.Min(color.R, MathF.Min(color.G, color.B)) / value;
        // A grey has no saturation to scale, and the next step would divide by zero.
        if (saturation == 0) return color.WithOpacity(1);
        // The clamp stops the smallest channel at 0 when the factor is large.
        var part = Math.Clamp(saturation * factor, 0, 1) / saturation;
        return new(Adjusted(color.R), Adjusted(color.G), Adjusted(color.B));

        float Adjusted(float channel) => value - (value - channel) * part;
    }

    /// <summary>
    /// Channels are clamped one by one, so the hue can shift: (0.6, 0.3, 0.1) doubled gives (1,
    /// 0.6, 0.2).
    /// </summary>
    public static Color AdjustBrightness(this Color color, float factor) =>
        new(Math.Clamp(color.R * factor, 0, 1), Math.Clamp(color.G * factor, 0, 1), Math.Clamp(color.B * factor, 0, 1), color.A);
}
