using Engine.Storage;

namespace Engine.Content;

/// <summary>
/// Downloaded bundles on disk, each as folder / name / hash. The oldest are deleted when <see cref="Limit"/> is exceeded.
/// </summary>
public sealed class BundleCache
{
    private const string DataFile = "data";

    // Counted once and then kept up to date: a model stores hundreds of bundles beside thousands of existing ones. Replaced bundles are
    // counted twice until the next count.
    private long? size;

    public BundleCache(string folder) => Folder = Directory.CreateDirectory(folder).FullName;

    /// <summary>The cache that web requests use.</summary>
    public static BundleCache? Current { get; set; }

    static BundleCache() => StaticState.Cleared += static () => Current = null;

    public string Folder { get; }

    /// <summary>The most bytes that all bundles together may take up.</summary>
    public long Limit { get; set; } = long.MaxValue;

    /// <summary>
    /// Returns the version as a folder name: 32 lowercase hexadecimal digits. The text may contain hyphens; anything that is not such a
    /// number becomes 32 zeros.
    /// </summary>
    public static string Hash(string text) =>
        Guid.TryParseExact(text, "N", out var id) || Guid.TryParseExact(text, "D", out id) ? id.ToString("N") : new string('0', 32);

    /// <summary>Returns the file of exactly this version; null if it is not stored.</summary>
    public string? Find(string name, string hash) =>
        FileOf(name, Hash(hash)) is { } file && File.Exists(file) ? file : null;

    /// <summary>Returns the most recently stored version; null if there is none.</summary>
    public string? Newest(string name) => Folders.Inside(Folder, name) is { } home && Directory.Exists(home)
        ? new DirectoryInfo(home).EnumerateDirectories().OrderByDescending(version => version.LastWriteTimeUtc)
            .Select(version => Path.Combine(version.FullName, DataFile)).FirstOrDefault(File.Exists)
        : null;

    /// <summary>Stores the bundle and returns its file; null if the name cannot be a folder's, or the file cannot be written.</summary>
    public string? Store(string name, string hash, byte[] bytes)
    {
        if (FileOf(name, Hash(hash)) is not { } file || !SafeFile.TryWriteReplaceable(file, bytes)) return null;
        size += bytes.Length;
        if (Limit != long.MaxValue && (size is null || size > Limit)) MakeRoom(file);
        return file;
    }

    /// <summary>Removes this version of the bundle; other versions stay.</summary>
    public void Remove(string name, string hash)
    {
        size = null;
        if (Find(name, hash) is { } file) Directory.Delete(Path.GetDirectoryName(file)!, recursive: true);
    }

    public void Clear()
    {
        size = null;
        foreach (var name in Directory.GetDirectories(Folder)) Directory.Delete(name, recursive: true);
    }

    private string? FileOf(string name, string hash) =>
        Folders.Inside(Folder, name) is { } home ? Path.Combine(home, hash, DataFile) : null;

    private void MakeRoom(string kept)
    {
        var files = new DirectoryInfo(Folder).GetFiles(DataFile, SearchOption.AllDirectories)
            .OrderBy(file => file.LastWriteTimeUtc).ToList();
        size = files.Sum(file => file.Length);
        if (size <= Limit) return;
        foreach (var file in files)
        {
            // Frees a little more than is needed now, so that a full cache is not counted again for every bundle.
            if (size <= Limit - Limit / 16) return;
            if (file.FullName == kept) continue;
            size -= file.Length;
            file.Directory!.Delete(recursive: true);
        }
    }
}
