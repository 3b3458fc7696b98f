using System.Text;
using Analytics.Payloads;
using Engine;
using Engine.Storage;

namespace Analytics.Storage;

public enum FileSort { None = 0, Date = 1, DateDescending = 2, Size = 3, SizeDescending = 4 }

public readonly record struct FileData(string name, DateTime creationTime, DateTime creationTimeUtc, string data)
{
    public static readonly FileData Empty = new("", default, default, "");
}

/// <summary>
/// A folder of named texts below the app's data. A text is written beside and then moved to its name, so that a listing
/// never shows half of one.
/// </summary>
public sealed class PersistentAppData
{
    private const string FileType = ".dat", FileSearchPattern = "*.dat", NewFileType = ".new";

    private readonly string basePath;
    private readonly AesEncryption? aesEncryption;

    public PersistentAppData(string? basePath)
    {
        Utils.CheckArgument(!string.IsNullOrWhiteSpace(basePath), "PersistentAppData: The value of 'basePath' must be a valid path.");
        this.basePath = Folders.Inside(Folders.Data, basePath!)
            ?? throw new ArgumentException("PersistentAppData: The value of 'basePath' must be a valid path.");
        Directory.CreateDirectory(this.basePath);
    }

    public PersistentAppData(string? basePath, string? iv, string? encryptionKey) : this(basePath) =>
        aesEncryption = AesEncryption.Create(iv, encryptionKey);

    public void Save(string fileName, string? data)
    {
        if (string.IsNullOrEmpty(data)) return;
        var file = GetFilePath(fileName);
        var fresh = GetNewPath(file);
        // An earlier save was interrupted between writing and moving.
        if (File.Exists(fresh) && !File.Exists(file)) File.Move(fresh, file);
        try
        {
            File.WriteAllBytes(fresh, aesEncryption?.Encrypt(data) ?? Encoding.UTF8.GetBytes(data));
            File.Move(fresh, file, overwrite: true);
        }
        catch (IOException)
        {
            File.Delete(fresh); // half a text is of no use, least of all on a full disk
            throw;
        }
    }

    public FileData Load(string fileName)
    {
        if (GetValidFilePath(fileName) is not { } path) return FileData.Empty;
        var bytes = File.ReadAllBytes(path);
        return new(Path.GetFileName(path)[..^FileType.Length], File.GetCreationTime(path), File.GetCreationTimeUtc(path), Decode(bytes));
    }

    public bool Delete(string fileName)
    {
        var file = GetFilePath(fileName);
        var fresh = GetNewPath(file);
        var existed = File.Exists(file) || File.Exists(fresh);
        File.Delete(file);
        File.Delete(fresh);
        return existed;
    }

    public void DeleteAll()
    {
        if (!Directory.Exists(basePath)) return;
        Directory.Delete(basePath, recursive: true);
        Directory.CreateDirectory(basePath);
    }

    public int GetFilesCount() => Directory.EnumerateFiles(basePath, FileSearchPattern).Count();

    public IEnumerable<string> GetFileNames(FileSort sort)
    {
        var files = new DirectoryInfo(basePath).GetFiles(FileSearchPattern);
        var sorted = sort switch
        {
            FileSort.Date => files.OrderBy(file => file.CreationTimeUtc),
            FileSort.DateDescending => files.OrderByDescending(file => file.CreationTimeUtc),
            FileSort.Size => files.OrderBy(file => file.Length),
            FileSort.SizeDescending => files.OrderByDescending(file => file.Length),
            _ => throw new ArgumentOutOfRangeException(nameof(sort), sort, null),
        };
        return sorted.Select(file => file.Name[..^FileType.Length]);
    }

    public string GetFilePath(string fileName) => Path.Combine(basePath, fileName + FileType);

    public string GetNewPath(string path) => path + NewFileType;

    public string? GetValidFilePath(string fileName)
    {
        var file = GetFilePath(fileName);
        return File.Exists(file) ? file : File.Exists(GetNewPath(file)) ? GetNewPath(file) : null;
    }

    private string Decode(byte[] bytes)
    {
        if (aesEncryption is null) return Encoding.UTF8.GetString(bytes);
        try { return aesEncryption.Decrypt(bytes); }
        catch (System.Security.Cryptography.CryptographicException error)
        {
            EngineLog.Error(error, this);
            return "";
        }
    }
}
