using Engine.Content;
using Engine.Pictures;
using Foundation.Logging;

namespace App.Atlases;

/// <summary>
/// A group of pictures that are released together. Each picture is a file of its own that is read when it is first requested
/// and kept until the atlas is released.
/// </summary>
internal sealed class AtlasBase(string id)
{
    private readonly IMoskLogger logger = new MoskLogger<AtlasManagementSystem>();
    private readonly Dictionary<string, Sprite?> sprites = new(StringComparer.Ordinal);

    public string ID => id;

    /// <summary>Returns null and logs an error if there is no such picture.</summary>
    public Sprite? ExtractSprite(string spriteName)
    {
        if (sprites.TryGetValue(spriteName, out var known)) return known;
        return Keep(spriteName, spriteName.Length > 0 ? Packaged.Load<Sprite>(spriteName) : null);
    }

    /// <summary>Like <see cref="ExtractSprite"/>, but reads the picture on a background thread.</summary>
    public async Task<Sprite?> ExtractSpriteLater(string spriteName)
    {
        if (sprites.TryGetValue(spriteName, out var known)) return known;
        return Keep(spriteName, spriteName.Length > 0 ? await Packaged.LoadLater<Sprite>(spriteName) : null);
    }

    private Sprite? Keep(string spriteName, Sprite? sprite)
    {
        if (sprites.TryGetValue(spriteName, out var earlier)) return earlier; // two requests at once
        if (spriteName.Length == 0) logger.Error("Sprite name is null or empty!");
        else if (sprite is null) logger.Error($"{id} does not contain sprite {spriteName}");
        return sprites[spriteName] = sprite;
    }
}
