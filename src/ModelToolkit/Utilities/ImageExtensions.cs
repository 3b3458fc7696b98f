/*
 * Swaps an element's tint for the same colour at another opacity.
 */
using Engine.Layout;

namespace ModelToolkit.Utilities;

public static class ImageExtensions
{
    public static void UpdateAlpha(this Element image, float alpha) => image.Tint = image.Tint.WithOpacity(alpha);
}
