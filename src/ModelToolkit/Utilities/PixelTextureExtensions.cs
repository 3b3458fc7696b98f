using System.Numerics;
using Engine.Pictures;

namespace ModelToolkit.Utilities;

/// <summary>A rectangle of pixels, from the lower left corner.</summary>
public readonly record struct PixelArea(int Left, int Low, int Width, int Height);

public static class PixelTextureExtensions
{
    private const int KeptMargin = 3;

    /// <summary>Very long and thin pictures lose too much.</summary>
    public static bool IsFitForCompression(this Texture tex) => tex.Width < 10 * tex.Height && tex.Height < 10 * tex.Width;

    /// <summary>Whether anything shows through it.</summary>
    public static bool HasAlpha(this Texture tex)
    {
        foreach (var pixel in tex.Pixels())
            if (pixel.A < byte.MaxValue) return true;
        return false;
    }

    public static Texture ScaleTexture(this Texture source, int targetWidth, int targetHeight) =>
        source.Resample(targetWidth, targetHeight, hasLevels: true);

    /// <summary>The empty margins left, below, right and above, each smaller by the offset.</summary>
    public static Vector4 GetPadding(this Texture texture, int offset)
    {
        var (width, height) = (texture.Width, texture.Height);
        var padding = texture.FindContent() is { } content
            ? new Vector4(content.Left, content.Low, width - content.Left - content.Width, height - content.Low - content.Height)
            : new Vector4(width, height, width - 1, height - 1);
        return Vector4.Max(Vector4.Zero, padding - new Vector4(offset));
    }

    /// <summary>The content with a narrow margin; null if there is no content.</summary>
    public static Texture? CreateCroppedTexture(this Texture texture)
    {
        var area = Within(texture, texture.GetPadding(KeptMargin));
        return area is { Width: > 0, Height: > 0 } ? texture.CopyPart(area) : null;
    }

    /// <summary>A sprite of the content alone; with how far its middle lies from the texture's, and its size.</summary>
    public static Sprite CreateSpriteAndBoundsData(this Texture texture, out (Vector2 Offset, Vector2 Size) imageInfo)
    {
        var padding = texture.GetPadding(0);
        var area = Within(texture, padding);
        imageInfo = (new Vector2(padding.X - padding.Z, padding.Y - padding.W) / 2, new(area.Width, area.Height));
        return new(texture, new(area.Left, area.Low), imageInfo.Size);
    }

    /// <summary>The smallest part that holds every pixel that can be seen.</summary>
    internal static PixelArea? FindContent(this Texture texture)
    {
        var width = texture.Width;
        var pixels = texture.Pixels();
        var left = int.MaxValue;
        var right = -1;
        var low = int.MaxValue;
        var high = -1;
        for (var i = 0; i < pixels.Length; i++)
        {
            if (pixels[i].A == 0) continue;
            var (y, x) = Math.DivRem(i, width);
            left = Math.Min(left, x);
            right = Math.Max(right, x);
            low = Math.Min(low, y);
            high = Math.Max(high, y);
        }
        return right < 0 ? null : new(left, low, right - left + 1, high - low + 1);
    }

    internal static Texture CopyPart(this Texture texture, PixelArea area)
    {
        var pixels = new Pixel[area.Width * area.Height];
        for (var y = 0; y < area.Height; y++)
            texture.Pixels().Slice((area.Low + y) * texture.Width + area.Left, area.Width).CopyTo(pixels.AsSpan(y * area.Width));
        var part = new Texture(area.Width, area.Height);
        part.SetPixels(pixels);
        return part;
    }

    internal static Texture Resample(this Texture source, int width, int height, bool hasLevels)
    {
        var scaled = new Texture(width, height, hasLevels);
        scaled.Edit(pixels =>
        {
            for (var i = 0; i < pixels.Length; i++)
                pixels[i] = Pixel.From(source.Sample(i % width / (float)width, i / width / (float)height));
        });
        return scaled;
    }

    private static PixelArea Within(Texture texture, Vector4 padding) => new((int)padding.X, (int)padding.Y,
        texture.Width - (int)(padding.X + padding.Z), texture.Height - (int)(padding.Y + padding.W));
}
