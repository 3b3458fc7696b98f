using Engine.Storage;
using Foundation.Logging;

namespace App.Videos;

/// <summary>
/// The files of the training videos. A file with its final name is always complete, so no other list of loaded videos is
/// needed.
/// </summary>
internal sealed class VideoFolder
{
    public const string TrainingVideoFolderName = "trainingvideos", FileExtension = ".webm";

    private readonly IMoskLogger logger = new MoskLogger<DownloadManagementSystem>();
    private readonly string path = Path.Combine(Folders.Data, TrainingVideoFolderName);

    /// <summary>Deletes the incomplete files that a killed program has left.</summary>
    public VideoFolder()
    {
        Try(() => Directory.CreateDirectory(path));
        foreach (var file in Files().Where(static file => !file.Name.EndsWith(FileExtension, StringComparison.Ordinal))) Try(file.Delete);
    }

    public static string FileOf(string name) => name.ToLowerInvariant() + FileExtension;

    /// <summary>Returns null if <paramref name="name"/> is not the name of a video.</summary>
    public string? PersistentPath(string? name)
    {
        if (!string.IsNullOrEmpty(name) && Folders.Inside(path, Path.Combine("..", FileOf(name))) is { } file) return file;
        logger.Error(name is null ? "File name is null" : $"This is no video's name: {name}");
        return null;
    }

    public bool Has(string name) => PersistentPath(name) is { } file && File.Exists(file);

    /// <summary>Creates the file's folder, which may have been deleted together with all videos.</summary>
    public void MakeRoomFor(string file) => Try(() => Directory.CreateDirectory(Path.GetDirectoryName(file)!));

    /// <summary>Returns false if the file does not exist.</summary>
    public bool Delete(string name)
    {
        if (!Has(name)) return false;
        return Try(() => File.Delete(PersistentPath(name)!));
    }

    public void DeleteAll()
    {
        if (!Directory.Exists(path))
        {
            logger.Debug($"No Videos to delete. Path: {path}.");
            return;
        }
        logger.Verbose($"Deleting videos. Path: {path}.");
        Try(() => Directory.Delete(path, recursive: true));
    }

    public int Count() => Files().Count(static file => file.Name.EndsWith(FileExtension, StringComparison.Ordinal));

    public long Bytes(IReadOnlyCollection<string>? names)
    {
        var files = names?.Select(static name => FileOf(name[(name.IndexOf('/') + 1)..])).ToHashSet();
        return Files().Where(file => files?.Contains(file.Name.ToLowerInvariant()) ?? true).Sum(static file => file.Length);
    }

    private FileInfo[] Files() => Directory.Exists(path) ? new DirectoryInfo(path).GetFiles() : [];

    private bool Try(Action change)
    {
        try
        {
            change();
            return true;
        }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException)
        {
            logger.Error($"The videos could not be changed: {error.Message}");
            return false;
        }
    }
}
