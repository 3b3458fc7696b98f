using System.Text;

namespace Engine.Storage;

/// <summary>
/// Reads and writes small files that are complete at any moment: they are written to a temporary file and renamed, and moved aside if they
/// are damaged. A file that cannot be opened is not considered damaged and is left alone. Use <see cref="KeptFile{T}"/> for files that the
/// program changes repeatedly.
/// </summary>
public static class SafeFile
{
    private const int Attempts = 25;
    private static readonly TimeSpan pause = TimeSpan.FromMilliseconds(20);

    public static void Write(string path, string text) => Write(path, Encoding.UTF8.GetBytes(text));

    public static void Write(string path, ReadOnlySpan<byte> bytes)
    {
        Directory.CreateDirectory(Path.GetDirectoryName(Path.GetFullPath(path))!);
        var beside = path + ".new";
        var options = new FileStreamOptions { Mode = FileMode.Create, Access = FileAccess.Write };
        if (!OperatingSystem.IsWindows()) options.UnixCreateMode = UnixFileMode.UserRead | UnixFileMode.UserWrite;
        try
        {
            using (var file = new FileStream(beside, options)) file.Write(bytes);
            File.Move(beside, path, overwrite: true);
        }
        catch (IOException)
        {
            // On a full disk the temporary file would take up the space that the next save needs.
            File.Delete(beside);
            throw;
        }
    }

    /// <summary>
    /// Writes a file that the program can do without until the next time: returns false if the disk is full or write access is denied.
    /// </summary>
    public static bool TryWrite(string path, ReadOnlySpan<byte> bytes)
    {
        try
        {
            Write(path, bytes);
            return true;
        }
        catch (Exception error) when (IsOutOfReach(error))
        {
            EngineLog.Warning($"{path} cannot be written: {error.Message}");
            return false;
        }
    }

    /// <summary>
    /// Reads a file and returns the result of <paramref name="parse"/>; null if the file is missing or damaged. Throws if the file exists
    /// but cannot be opened: a caller that took it for missing would overwrite it.
    /// </summary>
    public static T? Read<T>(string path, Func<byte[], T> parse) where T : class
    {
        try { return parse(Patiently(() => File.ReadAllBytes(path))); }
        catch (Exception error) when (error is FileNotFoundException or DirectoryNotFoundException) { return null; }
        catch (Exception error) when (!IsOutOfReach(error))
        {
            SetAside(path, error);
            return null;
        }
    }

    /// <summary>Reads a file that can be downloaded or created again: also returns null if the file cannot be opened.</summary>
    public static T? TryRead<T>(string path, Func<byte[], T> parse) where T : class
    {
        try { return Read(path, parse); }
        catch (Exception error) when (IsOutOfReach(error))
        {
            EngineLog.Warning($"{path} cannot be opened: {error.Message}");
            return null;
        }
    }

    /// <summary>Renames a damaged file or folder, so that a new one can be written and the old content can still be examined.</summary>
    public static void SetAside(string path, Exception reason)
    {
        EngineLog.Warning($"{path} cannot be read and is set aside: {reason.Message}");
        var place = Enumerable.Range(1, int.MaxValue).Select(number => $"{path}.unreadable{number}")
            .First(static place => !Path.Exists(place));
        Time.Guard.Run(() => Directory.Move(path, place));
    }

    /// <summary>Whether the error comes from the disk or the system and not from the file's content.</summary>
    public static bool IsOutOfReach(Exception error) => error is IOException and not EndOfStreamException or UnauthorizedAccessException;

    /// <summary>Retries for a moment: backup programs and virus scanners keep a small file open only briefly.</summary>
    internal static T Patiently<T>(Func<T> read)
    {
        for (var attempt = 1; ; attempt++)
        {
            try { return read(); }
            catch (IOException error) when (attempt < Attempts && error is not (FileNotFoundException or DirectoryNotFoundException))
            {
                Thread.Sleep(pause);
            }
        }
    }
}
