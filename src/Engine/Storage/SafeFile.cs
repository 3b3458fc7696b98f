using System.Text;

namespace Engine.Storage;

/// <summary>
/// Reads and writes small files that are complete at any moment: they are written to a temporary file and renamed, and moved aside if they
/// are damaged. A file that cannot be opened is not considered damaged and is left alone. Use <see cref="KeptFile{T}"/> for files that the
/// program changes repeatedly.
/// </summary>
/// <remarks>
/// Files that the user would miss most have a copy beside them (<see cref="KeepCopy"/>), which replaces them if they are damaged or gone.
/// </remarks>
public static class SafeFile
{
    private const int Attempts = 25;
    private static readonly TimeSpan pause = TimeSpan.FromMilliseconds(20);

    public static void Write(string path, string text) => Write(path, Encoding.UTF8.GetBytes(text));

    /// <summary>
    /// Returns when the file is on the disk, not only in the system's memory: a power cut leaves the old file or the new one.
    /// </summary>
    public static void Write(string path, ReadOnlySpan<byte> bytes) => Write(path, bytes, ToDisk);

    /// <summary>
    /// Writes a file that can be created or downloaded again, without waiting for the disk. A power cut may damage it.
    /// </summary>
    public static void WriteReplaceable(string path, ReadOnlySpan<byte> bytes) => Write(path, bytes, ToSystem);

    /// <summary>Writes a file that the user would miss: returns false if the disk is full or write access is denied.</summary>
    public static bool TryWrite(string path, ReadOnlySpan<byte> bytes) => TryWrite(path, bytes, ToDisk);

    /// <summary>
    /// Writes a file that can be created or downloaded again: returns false if the disk is full or write access is denied.
    /// </summary>
    public static bool TryWriteReplaceable(string path, ReadOnlySpan<byte> bytes) => TryWrite(path, bytes, ToSystem);

    // The files of a hand-driven run are temporary.
    private static void ToDisk(FileStream file) => file.Flush(flushToDisk: !Time.Clock.IsHandDriven);

    private static void ToSystem(FileStream file) => file.Flush();

    private static void Write(string path, ReadOnlySpan<byte> bytes, Action<FileStream> finish)
    {
        Directory.CreateDirectory(Path.GetDirectoryName(Path.GetFullPath(path))!);
        var beside = path + ".new";
        var options = new FileStreamOptions { Mode = FileMode.Create, Access = FileAccess.Write };
        if (!OperatingSystem.IsWindows()) options.UnixCreateMode = UnixFileMode.UserRead | UnixFileMode.UserWrite;
        try
        {
            using (var file = new FileStream(beside, options))
            {
                file.Write(bytes);
                finish(file);
            }
            File.Move(beside, path, overwrite: true);
        }
        catch (IOException)
        {
            // On a full disk the temporary file would take up the space that the next save needs.
            File.Delete(beside);
            throw;
        }
    }

    private static bool TryWrite(string path, ReadOnlySpan<byte> bytes, Action<FileStream> finish)
    {
        try
        {
            Write(path, bytes, finish);
            return true;
        }
        catch (Exception error) when (IsOutOfReach(error))
        {
            EngineLog.Warning($"{path} cannot be written: {error.Message}");
            return false;
        }
    }

    /// <summary>
    /// Reads a file, or else its copy, and returns the result of <paramref name="parse"/>; null if both are missing or damaged. Throws if
    /// the file exists but cannot be opened: a caller that took it for missing would overwrite it.
    /// </summary>
    public static T? Read<T>(string path, Func<byte[], T?> parse) where T : class =>
        ReadItself(path, parse) ?? (TryRestore(path) ? ReadItself(path, parse) : null);

    private static T? ReadItself<T>(string path, Func<byte[], T?> parse) where T : class
    {
        try { return parse(Patiently(() => File.ReadAllBytes(path))); }
        catch (Exception error) when (IsMissing(error)) { return null; }
        catch (Exception error) when (!IsOutOfReach(error))
        {
            SetAside(path, error);
            return null;
        }
    }

    public static string CopyOf(string path) => path + ".copy";

    /// <summary>
    /// Copies a file that has just been written. If that fails, for example on a full disk, the copy of an earlier save stays.
    /// </summary>
    public static void KeepCopy(string path)
    {
        try
        {
            if (File.Exists(path)) WriteReplaceable(CopyOf(path), File.ReadAllBytes(path));
        }
        catch (Exception error) when (IsOutOfReach(error)) { EngineLog.Warning($"{path} cannot be copied: {error.Message}"); }
    }

    /// <summary>Puts the copy in the place of a damaged or missing file; false if there is none.</summary>
    public static bool TryRestore(string path)
    {
        var copy = CopyOf(path);
        if (!File.Exists(copy)) return false;
        try { File.Move(copy, path, overwrite: true); }
        catch (Exception error) when (IsOutOfReach(error))
        {
            EngineLog.Warning($"{copy} cannot replace the damaged file: {error.Message}");
            return false;
        }
        EngineLog.Warning($"{path} is restored from its copy.");
        return true;
    }

    /// <summary>Deletes a file and its copy, the copy first: it would bring the file back.</summary>
    public static void Delete(string path)
    {
        DeleteCopy(path);
        File.Delete(path);
    }

    internal static void DeleteCopy(string path) => File.Delete(CopyOf(path));

    /// <summary>Reads a file that can be downloaded or created again: also returns null if the file cannot be opened.</summary>
    public static T? TryRead<T>(string path, Func<byte[], T?> parse) where T : class
    {
        try { return Read(path, parse); }
        catch (Exception error) when (IsOutOfReach(error))
        {
            EngineLog.Warning($"{path} cannot be opened: {error.Message}");
            return null;
        }
    }

    /// <summary>
    /// Renames a damaged file or folder, so that a new one can be written and the old content can still be examined. Returns its path.
    /// </summary>
    public static string SetAside(string path, Exception reason)
    {
        EngineLog.Warning($"{path} cannot be read and is set aside: {reason.Message}");
        var place = Enumerable.Range(1, int.MaxValue).Select(number => $"{path}.unreadable{number}")
            .First(static place => !Path.Exists(place));
        Time.Guard.Run(() => Directory.Move(path, place));
        return Path.Exists(place) ? place : path;
    }

    /// <summary>Whether the error comes from the disk or the system and not from the file's content.</summary>
    public static bool IsOutOfReach(Exception error) => error is IOException and not EndOfStreamException or UnauthorizedAccessException;

    /// <summary>
    /// Whether another program has locked the file. The code is 32 on Windows; other systems report a refused lock as "resource temporarily
    /// unavailable".
    /// </summary>
    public static bool IsInUse(Exception error) => error is IOException && (error.HResult & 0xFFFF) is 32 or 11 or 35;

    internal static bool IsMissing(Exception error) => error is FileNotFoundException or DirectoryNotFoundException;

    /// <summary>Retries for a moment: backup programs and virus scanners keep a small file open only briefly.</summary>
    internal static T Patiently<T>(Func<T> read)
    {
        for (var attempt = 1; ; attempt++)
        {
            try { return read(); }
            catch (IOException error) when (attempt < Attempts && !IsMissing(error))
            {
                Thread.Sleep(pause);
            }
        }
    }
}
