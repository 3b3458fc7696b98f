using Engine.Pictures;

namespace App.Creations.Tiles;

/// <summary>Finds the photo in the picture of a post: creations are shared as a white card that also has their title and coins.</summary>
internal static class SharedCard
{
    private const float PhotoRatio = 16f / 9;

    /// <summary>The darkest white; the service compresses pictures.</summary>
    private const byte White = 250;

    /// <summary>Returns the photo alone, or the whole picture if it is no card.</summary>
    public static Sprite PhotoIn(Sprite picture)
    {
        if (picture.Texture is not Texture { IsReadable: true } texture) return picture;
        var (width, height, inset) = (texture.Width, texture.Height, 0);
        while (inset < width / 8 && (IsFree(inset) || IsFree(width - 1 - inset))) inset++;
        if (inset == 0 || inset == width / 8) return picture;
        var across = width - 2 * inset;
        var up = (int)MathF.Round(across / PhotoRatio);
        // The photo is the part of that height between two white gaps. Its outermost pixels are mixed with them.
        for (var low = 1; low < height - up; low++)
            if (IsGap(low - 1) && !IsGap(low) && IsGap(low + up + inset / 2))
                return new(texture, new(inset + 1, low + 1), new(across - 2, up - 2));
        return picture;

        // Only the upper half counts: on some cards the coins extend to the edge.
        bool IsFree(int x)
        {
            var pixels = texture.Pixels();
            for (var y = height / 2; y < height; y++)
                if (!IsWhite(pixels[y * width + x])) return false;
            return true;
        }

        bool IsGap(int y)
        {
            if (y >= height) return false;
            foreach (var pixel in texture.Pixels().Slice(y * width + inset, across))
                if (!IsWhite(pixel)) return false;
            return true;
        }
    }

    private static bool IsWhite(Pixel pixel) => pixel is { R: >= White, G: >= White, B: >= White };
}
