using Engine.Content;
using Engine.Pictures;
using Foundation.Logging;

namespace App.Atlases;

/// <summary>
/// Pictures that come and go together. Each is a drawing of its own among the program's files and read when it is first
/// asked for; the atlas only keeps it until its release.
/// </summary>
internal sealed class AtlasBase(string id)
{
    private readonly IMoskLogger logger = new MoskLogger<AtlasManagementSystem>();
    private readonly Dictionary<string, Sprite?> sprites = new(StringComparer.Ordinal);

    public string ID => id;

    /// <summary>None, and an error, if there is no such picture.</summary>
    public Sprite? ExtractSprite(string spriteName)
    {
        if (sprites.TryGetValue(spriteName, out var known)) return known;
        return Keep(spriteName, spriteName.Length > 0 ? Packaged.Load<Sprite>(spriteName) : null);
    }

    /// <summary>The same, but it is read beside the main thread.</summary>
    public async Task<Sprite?> ExtractSpriteLater(string spriteName)
    {
        if (sprites.TryGetValue(spriteName, out var known)) return known;
        return Keep(spriteName, spriteName.Length > 0 ? await Packaged.LoadLater<Sprite>(spriteName) : null);
    }

    private Sprite? Keep(string spriteName, Sprite? sprite)
    {
        if (sprites.TryGetValue(spriteName, out var earlier)) return earlier; // two asked at once
        if (spriteName.Length == 0) logger.Error("Sprite name is null or empty!");
        else if (sprite is null) logger.Error($"{id} does not contain sprite {spriteName}");
        return sprites[spriteName] = sprite;
    }
}
