using App.Creations;
using Engine.Pictures;

namespace App.UI.Navigation.Screens.MyCreations;

/// <summary>Makes files of what a camera sees: the photo, and a copy a quarter as wide and high for lists.</summary>
internal static class CreationPhoto
{
    private const int ThumbnailLevel = 2;

    /// <param name="pixels">From the bottom left, row by row.</param>
    /// <param name="rotation">The camera's, in degrees; beyond a quarter the picture stands on its head.</param>
    public static (UserGeneratedPhoto Photo, UserGeneratedPhoto Thumbnail) Make(ReadOnlySpan<Pixel> pixels, int width, int height, int rotation)
    {
        using var photo = new Texture(width, height, hasLevels: true);
        photo.SetPixels(pixels);
        if (rotation > 90) photo.Edit(Array.Reverse);
        using var thumbnail = new Texture(width >> ThumbnailLevel, height >> ThumbnailLevel);
        thumbnail.SetPixels(photo.Pixels(ThumbnailLevel));
        return (new(photo.ToPng()), new(thumbnail.ToPng()));
    }
}
