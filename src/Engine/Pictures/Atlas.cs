using Engine.Time;

namespace Engine.Pictures;

/// <summary>The pictures of one folder, found by name. A picture that is still shown outlives its atlas.</summary>
public sealed class Atlas
{
    private readonly Dictionary<string, Sprite> sprites = new(StringComparer.Ordinal);
    private readonly string[] files;
    private Task? loading;
    private int done;

    private Atlas(string name, string[] files) => (Name, this.files) = (name, files);

    public string Name { get; }
    public bool IsLoaded => done == files.Length;

    /// <summary>The loaded part, from 0 to 1.</summary>
    public float Progress => files.Length == 0 ? 1 : (float)Volatile.Read(ref done) / files.Length;

    public IReadOnlyCollection<string> Names => sprites.Keys;

    /// <summary>The picture of that name; null until it has been loaded.</summary>
    public Sprite? this[string name] => sprites.GetValueOrDefault(name);

    /// <summary>Loads all pictures before it returns; a missing folder gives an atlas without pictures.</summary>
    public static Atlas Load(string folder)
    {
        var atlas = Of(folder);
        foreach (var file in atlas.files) atlas.Keep(Read(file));
        return atlas;
    }

    /// <summary>Loads the pictures off the main thread.</summary>
    public static Atlas LoadLater(string folder)
    {
        var atlas = Of(folder);
        atlas.loading = atlas.LoadAll();
        return atlas;
    }

    /// <summary>Waits until the atlas has been loaded, and returns the picture of that name.</summary>
    public async Task<Sprite?> Find(string name)
    {
        if (!IsLoaded && loading is { } running) await running;
        return this[name];
    }

    /// <summary>Releases the pictures; those that are still loading are dropped when they arrive.</summary>
    public void Release()
    {
        IsReleased = true;
        sprites.Clear();
    }

    public bool IsReleased { get; private set; }

    public override string ToString() => Name;

    private static Atlas Of(string folder) => new(Path.GetFileName(folder), Directory.Exists(folder)
        ? [.. Directory.EnumerateFiles(folder).Where(IsPicture).Order(StringComparer.Ordinal)]
        : []);

    private static bool IsPicture(string file) => Path.GetExtension(file) is ".svg" or ".png" or ".jpg";

    private async Task LoadAll()
    {
        foreach (var file in files)
        {
            Sprite? sprite;
            using (RealWork.Begin()) sprite = await Task.Run(() => Read(file));
            Keep(sprite);
        }
    }

    private void Keep(Sprite? sprite)
    {
        if (sprite is not null && !IsReleased) sprites[sprite.Name] = sprite;
        done++;
    }

    private static Sprite? Read(string file)
    {
        var name = Path.GetFileNameWithoutExtension(file);
        try
        {
            var sprite = Path.GetExtension(file) == ".svg" ? Sprite.FromSvg(File.ReadAllText(file))
                : Texture.FromFile(File.ReadAllBytes(file)) is { } texture ? new(texture)
                : null;
            if (sprite is null) throw new InvalidDataException("It is no picture.");
            sprite.Name = name;
            return sprite;
        }
        catch (Exception error) // one damaged picture must not cost the others
        {
            EngineLog.Error($"The picture {file} is damaged: {error.Message}");
            return null;
        }
    }
}
