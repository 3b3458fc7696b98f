using Engine.Pictures;

namespace App.Creations.SocialContent;

/// <summary>
/// Keeps the most recently used pictures up to a total size. Removed pictures are not destroyed, so they can still be
/// displayed.
/// </summary>
internal sealed class PictureCache(long mostPixels = 12_000_000)
{
    private readonly OrderedDictionary<string, Sprite> pictures = new(StringComparer.Ordinal);
    private long pixels;

    public Sprite? Find(string key)
    {
        if (!pictures.Remove(key, out var found)) return null;
        pictures.Add(key, found); // moves the picture to the end, as the most recent one
        return found;
    }

    /// <summary>Adds a picture and returns it.</summary>
    public Sprite? Keep(string key, Sprite? picture)
    {
        if (picture is null) return null;
        Remove(key);
        pictures.Add(key, picture);
        pixels += SizeOf(picture);
        while (pixels > mostPixels && pictures.Count > 1) Remove(pictures.GetAt(0).Key);
        return picture;
    }

    public void Remove(string key)
    {
        if (pictures.Remove(key, out var gone)) pixels -= SizeOf(gone);
    }

    public void Clear()
    {
        pictures.Clear();
        pixels = 0;
    }

    private static long SizeOf(Sprite picture) => (long)(picture.Size.X * picture.Size.Y);
}
