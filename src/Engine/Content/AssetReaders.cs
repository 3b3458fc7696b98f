using System.Collections.Concurrent;
using System.Text;
using System.Xml.Linq;
using Engine.Media;
using Engine.Pictures;

namespace Engine.Content;

/// <summary>Turns files into assets, by the requested type and the file's extension.</summary>
public static class AssetReaders
{
    [OutlivesRun("types are taught once")]
    private static readonly ConcurrentDictionary<Type, (string[] Extensions, Func<byte[], string, object?> Read)> readers = new()
    {
        [typeof(string)] = ([".txt", ".json", ".xml", ".csv", ".md"],
            static (bytes, _) => new StreamReader(new MemoryStream(bytes), Encoding.UTF8).ReadToEnd()),
        [typeof(Texture)] = ([".png", ".jpg", ".jpeg"], ReadTexture),
        [typeof(Sprite)] = ([".svg", ".png", ".jpg", ".jpeg"], ReadSprite),
        [typeof(Sound)] = ([".wav", ".ogg", ".mp3"], Sound.FromFile),
        [typeof(XElement)] = ([".svg"], static (bytes, _) => XElement.Load(new MemoryStream(bytes))),
        [typeof(byte[])] = ([], static (bytes, _) => bytes),
    };

    /// <summary>Registers the reader for a type. It gets the file's bytes and its name without extension, on any thread.</summary>
    public static void Add<T>(Func<byte[], string, T?> read, params string[] extensions) where T : class =>
        readers[typeof(T)] = (extensions, read);

    /// <summary>Whether a file of that name can be read as the type; raw bytes can be read from any file.</summary>
    internal static bool Fits(Type type, string file) =>
        readers.TryGetValue(type, out var reader)
            && (reader.Extensions.Length == 0 || reader.Extensions.Contains(Path.GetExtension(file).ToLowerInvariant()));

    /// <summary>Only raw bytes, such as those of a film, may take up a whole bundle.</summary>
    internal static long LargestFile<T>() => typeof(T) == typeof(byte[]) ? Bundle.MostBytes : Texture.LargestFile;

    internal static T? Read<T>(byte[] bytes, string file) where T : class =>
        (T?)readers[typeof(T)].Read(bytes, Path.GetFileNameWithoutExtension(file));

    private static Texture? ReadTexture(byte[] bytes, string name)
    {
        var texture = Texture.FromFile(bytes);
        if (texture is not null) texture.Name = name;
        return texture;
    }

    private static Sprite? ReadSprite(byte[] bytes, string name)
    {
        var sprite = ReadTexture(bytes, name) is { } texture ? new Sprite(texture) : Sprite.FromSvg(Encoding.UTF8.GetString(bytes));
        if (sprite is not null) sprite.Name = name;
        return sprite;
    }
}
