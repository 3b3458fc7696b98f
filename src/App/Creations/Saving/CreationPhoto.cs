using App.Data.UserCreations;
using Engine.Pictures;

namespace App.Creations.Saving;

/// <summary>Makes files of a camera picture: the photo, and a thumbnail with a quarter of its width and height.</summary>
internal static class CreationPhoto
{
    private const int ThumbnailLevel = 2;

    /// <param name="pixels">Row by row, from the bottom left.</param>
    /// <param name="rotation">The camera's rotation in degrees. Above 90 the picture is upside down.</param>
    public static (UserGeneratedPhoto Photo, UserGeneratedPhoto Thumbnail) Make(ReadOnlySpan<Pixel> pixels, int width, int height,
        int rotation)
    {
        using var photo = new Texture(width, height, hasLevels: true);
        photo.SetPixels(pixels);
        if (rotation > 90) photo.Edit(Array.Reverse);
        using var thumbnail = new Texture(width >> ThumbnailLevel, height >> ThumbnailLevel);
        thumbnail.SetPixels(photo.Pixels(ThumbnailLevel));
        return (new(photo.ToPng()), new(thumbnail.ToPng()));
    }
}
