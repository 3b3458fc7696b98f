using Engine.Pictures;

namespace App.Field.Scanning;

/// <summary>Cuts out the centre of a camera picture. The result is always written to the same texture.</summary>
public sealed class TextureCutter
{
    private readonly Texture nothing = White();
    private Texture? cutoutTexture;

    /// <summary>Returns a white texture if the source is smaller than the requested size.</summary>
    public Texture Cut(Texture? source, int width, int height)
    {
        if (!IsValid(source, width, height)) return nothing;
        if (cutoutTexture?.Width != width || cutoutTexture.Height != height)
        {
            cutoutTexture?.Dispose();
            cutoutTexture = new(width, height);
        }
        var (left, low) = ((source!.Width - width) / 2, (source.Height - height) / 2);
        cutoutTexture.Edit(cut =>
        {
            for (var y = 0; y < height; y++) source.Pixels().Slice((low + y) * source.Width + left, width).CopyTo(cut.AsSpan(y * width));
        });
        return cutoutTexture;
    }

    public static bool IsValid(Texture? source, int width, int height) =>
        source is not null && source.Width >= width && source.Height >= height;

    private static Texture White()
    {
        var white = new Texture(1, 1);
        white.SetPixels([new(255, 255, 255)]);
        return white;
    }
}
