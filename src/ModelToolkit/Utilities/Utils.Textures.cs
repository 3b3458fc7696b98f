using Engine.Maths;
using Engine.Pictures;
using Engine.ThreeD;
using Foundation.Logging;

namespace ModelToolkit.Utilities;

public static partial class Utils
{
    /// <summary>A picture file, under its own name. It has the file's size, or the given one if it is no picture.</summary>
    public static Texture LoadTextureFromImage(string imagePath, int textureWidth, int textureHeight)
    {
        var texture = new Texture(textureWidth, textureHeight) { Name = Path.GetFileName(imagePath) };
        texture.Load(File.ReadAllBytes(imagePath));
        return texture;
    }

    /// <summary>An independent copy; the source itself if its pixels are gone.</summary>
    public static Texture CopyTexture(Texture src)
    {
        if (!src.IsReadable)
        {
            ZEKOLogger.LogDebug(ModelSDKLogCategories.Utils,
                "Can't clone texture with raw data and can't clone unreadable texture. This is bad.");
            return src;
        }
        var copy = new Texture(src.Width, src.Height);
        copy.SetPixels(src.Pixels());
        return copy;
    }

    /// <summary>One opaque colour.</summary>
    public static Texture CreateTextureForColor(Color c, int sizeX, int sizeY)
    {
        var texture = new Texture(sizeX, sizeY);
        texture.Edit(pixels => pixels.AsSpan().Fill(Pixel.From(c.WithOpacity(1))));
        return texture;
    }

    /// <summary>The texture as the material shows it, without its opacity.</summary>
    public static Texture BlitTextureWithColor(Texture decoTex, Material colorBlitMat) => BlitTextures(decoTex, colorBlitMat);

    public static Texture BlitTextures(Texture t1, Material blitMat)
    {
        using var target = new RenderTarget(t1.Width, t1.Height);
        Painter.Copy(t1, target, blitMat);
        var blitted = target.ToTexture();
        blitted.Edit(pixels =>
        {
            foreach (ref var pixel in pixels.AsSpan()) pixel = pixel with { A = byte.MaxValue };
        });
        return blitted;
    }

    /// <summary>Cuts off the empty margins. The source is gone afterwards, unless it is all empty.</summary>
    public static Texture TrimImage(Texture src)
    {
        if (src.FindContent() is not { } content) return src;
        var trimmed = src.CopyPart(content);
        src.Dispose();
        return trimmed;
    }

    public static Sprite CreateSpriteFromTexture(Texture tex2D) => new(tex2D);

    public static Texture ScaleTexture(Texture source, int targetWidth, int targetHeight) =>
        source.Resample(targetWidth, targetHeight, hasLevels: false);
}
