using System.IO.Compression;

namespace Engine.Content;

/// <summary>Objects, pictures and texts in one zip file. Its contents come from servers, so their sizes are limited.</summary>
public sealed class Bundle
{
    public const int MostEntries = 10_000;
    public const long MostBytes = 512L << 20;

    private readonly Dictionary<(string File, Type Type), object> taken = [];
    private readonly ZipArchive archive;

    private Bundle(ZipArchive archive) => this.archive = archive;

    /// <summary>
    /// The bytes that may still be allocated for contents. Each has a limit of its own, but a few bytes can ask for that a thousand times.
    /// </summary>
    internal long Room { get; set; } = 1L << 30;

    public IEnumerable<string> Names => archive.Entries.Select(entry => entry.FullName);

    /// <summary>Opens a bundle; null if the bytes are not one, or unpack to more than a bundle may hold.</summary>
    public static Bundle? Open(byte[] bytes) => Open(new MemoryStream(bytes, writable: false));

    public static Bundle? Open(string path) => File.Exists(path) ? Open(File.OpenRead(path)) : null;

    /// <summary>Returns the first asset of this type with the name, given with or without extension; null if there is none.</summary>
    public T? Get<T>(string name) where T : class =>
        archive.Entries.FirstOrDefault(entry => AssetReaders.Fits(typeof(T), entry.Name)
            && (entry.Name.Equals(name, StringComparison.OrdinalIgnoreCase)
                || Path.GetFileNameWithoutExtension(entry.Name).Equals(name, StringComparison.OrdinalIgnoreCase))) is { } found
            ? Take<T>(found) : null;

    public IReadOnlyList<T> GetAll<T>() where T : class =>
        [.. archive.Entries.Where(entry => AssetReaders.Fits(typeof(T), entry.Name)).Select(Take<T>).OfType<T>()];

    /// <summary>Closes the file; assets that were taken from it stay usable.</summary>
    public void Close()
    {
        archive.Dispose();
        taken.Clear();
    }

    private static Bundle? Open(Stream stream)
    {
        try
        {
            var archive = new ZipArchive(stream, ZipArchiveMode.Read);
            if (archive.Entries.Count <= MostEntries && archive.Entries.Sum(entry => (double)entry.Length) <= MostBytes)
                return new(archive);
            EngineLog.Warning("A bundle is too large and stays closed.");
        }
        catch (InvalidDataException) { }
        stream.Dispose();
        return null;
    }

    private T? Take<T>(ZipArchiveEntry entry) where T : class
    {
        if (taken.TryGetValue((entry.FullName, typeof(T)), out var known) && known is not IMortal { IsGone: true }) return (T)known;
        var before = GC.GetAllocatedBytesForCurrentThread();
        try
        {
            if (Room <= 0) throw new InvalidDataException($"{entry.FullName} has no room in memory beside the others.");
            if (entry.Length > AssetReaders.LargestFile<T>()) throw new InvalidDataException($"{entry.FullName} is too large.");
            var bytes = new byte[entry.Length];
            using (var from = entry.Open())
            {
                from.ReadExactly(bytes);
                // An entry that is longer than its header claims is not to be trusted.
                if (from.ReadByte() >= 0) throw new InvalidDataException($"{entry.FullName} is longer than it says.");
            }
            var read = AssetReaders.Read<T>(bytes, entry.Name);
            if (read is not null) taken[(entry.FullName, typeof(T))] = read;
            return read;
        }
        catch (Exception error)
        {
            EngineLog.Error(error, entry.FullName);
            return null;
        }
        finally { Room -= GC.GetAllocatedBytesForCurrentThread() - before; }
    }
}
