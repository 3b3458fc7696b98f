using System.Text;

namespace Engine.Storage;

/// <summary>
/// Reads and writes small files that are complete at any moment: they are written to a temporary file and renamed, and moved aside if they
/// are damaged. A file that cannot be opened is not considered damaged and is left alone. Use <see cref="KeptFile{T}"/> for files that the
/// program changes repeatedly.
/// </summary>
/// <remarks>
/// Files that the user would miss most have a copy beside them (<see cref="KeepCopy"/>), which replaces them if they are damaged. A missing
/// file has been deleted on purpose and stays so.
/// </remarks>
public static class SafeFile
{
    private static readonly TimeSpan pause = TimeSpan.FromMilliseconds(20), patience = TimeSpan.FromSeconds(0.5);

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
    /// Reads a file and returns the result of <paramref name="parse"/>; null if the file is missing, or damaged like its copy. Throws if
    /// the file exists but cannot be opened: a caller that took it for missing would overwrite it.
    /// </summary>
    public static T? Read<T>(string path, Func<byte[], T> parse) where T : class => Read(path, parse, isNeeded: true);

    /// <param name="isNeeded">Whether a file that lies on a bad place of the disk has to make room for a new one.</param>
    private static T? Read<T>(string path, Func<byte[], T> parse, bool isNeeded) where T : class
    {
        try { return parse(Patiently(() => File.ReadAllBytes(path))); }
        catch (Exception error) when (IsMissing(error)) { return null; }
        catch (Exception error) when (!IsOutOfReach(error) || isNeeded && IsBroken(error) || Directory.Exists(path))
        {
            var found = TryRestore(path, error, out _) ? Read(path, parse, isNeeded) : null;
            if (found is not null) KeepCopy(path); // the next damage must cost nothing either
            return found;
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

    /// <summary>
    /// Sets a damaged file aside and puts its copy in its place; false if there is none. At no moment is the file missing, so that a kill
    /// cannot make the next start begin anew. Throws if the file cannot be moved.
    /// </summary>
    /// <param name="damaged">Where the damaged file is now.</param>
    public static bool TryRestore(string path, Exception reason, out string damaged)
    {
        if (!File.Exists(CopyOf(path)))
        {
            damaged = SetAside(path, reason);
            // The whole disk may be out of reach for a while. A new file would later replace this one, which is then undamaged.
            if (damaged == path) throw new IOException($"{path} cannot be set aside.", reason);
            return false;
        }
        damaged = PlaceAside(path);
        if (Directory.Exists(path))
        {
            Directory.Move(path, damaged);
            File.Move(CopyOf(path), path);
        }
        else File.Replace(CopyOf(path), path, damaged);
        EngineLog.Warning($"{path} cannot be read and is replaced by its copy: {reason.Message}");
        return true;
    }

    /// <summary>Deletes a file and its copy.</summary>
    public static void Delete(string path)
    {
        File.Delete(path);
        File.Delete(CopyOf(path));
    }

    /// <summary>
    /// Reads a file that can be missing for a while: also returns null if the file cannot be opened, and leaves it alone. A later try may
    /// find it.
    /// </summary>
    public static T? TryRead<T>(string path, Func<byte[], T> parse) where T : class
    {
        try { return Read(path, parse, isNeeded: false); }
        catch (Exception error) when (IsOutOfReach(error))
        {
            EngineLog.Warning($"{path} cannot be opened: {error.Message}");
            return null;
        }
    }

    /// <summary>
    /// Renames a damaged file or folder, so that a new one can be written and the old content can still be examined. Returns its path,
    /// which is the old one if that fails.
    /// </summary>
    public static string SetAside(string path, Exception reason)
    {
        EngineLog.Warning($"{path} cannot be read and is set aside: {reason.Message}");
        var place = PlaceAside(path);
        Time.Guard.Run(() => Directory.Move(path, place));
        return Path.Exists(place) ? place : path;
    }

    private static string PlaceAside(string path) => Enumerable.Range(1, int.MaxValue).Select(number => $"{path}.unreadable{number}")
        .First(static place => !Path.Exists(place));

    /// <summary>Whether the error comes from the disk or the system and not from the file's content.</summary>
    public static bool IsOutOfReach(Exception error) => error is IOException and not EndOfStreamException or UnauthorizedAccessException;

    /// <summary>
    /// Whether another program has locked the file. The code is 32 on Windows; other systems report a refused lock as "resource temporarily
    /// unavailable".
    /// </summary>
    public static bool IsInUse(Exception error) => error is IOException && (error.HResult & 0xFFFF) is 32 or 11 or 35;

    /// <summary>Whether the disk itself is damaged where the file lies, which no waiting mends.</summary>
    public static bool IsBroken(Exception error) =>
        error is IOException && (error.HResult & 0xFFFF) is var code && (OperatingSystem.IsWindows() ? code == 23 : code == 5);

    public static bool IsMissing(Exception error) => error is FileNotFoundException or DirectoryNotFoundException;

    /// <summary>Retries for a moment: backup programs and virus scanners keep a small file open only briefly.</summary>
    internal static T Patiently<T>(Func<T> read) => Patiently(read, patience);

    internal static T Patiently<T>(Func<T> read, TimeSpan patience)
    {
        var end = Environment.TickCount64 + (long)patience.TotalMilliseconds;
        while (true)
        {
            try { return read(); }
            catch (IOException error) when (Environment.TickCount64 < end && !IsMissing(error) && !IsBroken(error))
            {
                Thread.Sleep(pause);
            }
        }
    }
}
