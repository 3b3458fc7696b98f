using System.Text;

namespace Engine.Content;

/// <summary>How files become assets, by the type that is asked for and the file's extension.</summary>
public static class AssetReaders
{
    private static readonly Dictionary<Type, (string[] Extensions, Func<byte[], string, object?> Read)> readers = new()
    {
        [typeof(string)] = ([".txt", ".json", ".xml", ".csv", ".md"], static (bytes, _) => new StreamReader(new MemoryStream(bytes), Encoding.UTF8).ReadToEnd()),
        [typeof(byte[])] = ([], static (bytes, _) => bytes),
    };

    /// <summary>Teaches a type. The reader gets the file's bytes and its name without extension, on any thread.</summary>
    public static void Add<T>(Func<byte[], string, T?> read, params string[] extensions) where T : class =>
        readers[typeof(T)] = (extensions, read);

    /// <summary>Whether a file of that name can be read as the type; raw bytes take any.</summary>
    internal static bool Fits(Type type, string file) =>
        readers.TryGetValue(type, out var reader) && (reader.Extensions.Length == 0 || reader.Extensions.Contains(Path.GetExtension(file).ToLowerInvariant()));

    internal static T? Read<T>(byte[] bytes, string file) where T : class =>
        (T?)readers[typeof(T)].Read(bytes, Path.GetFileNameWithoutExtension(file));
}
