using System.Text;

namespace Engine.Storage;

/// <summary>
/// Small files that are whole at any moment: written beside and renamed, set aside when they hold no sense. One that cannot
/// be opened is not damaged: it is left alone. What the program changes again and again is a <see cref="KeptFile{T}"/>.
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
            // On a full disk it would take the room that the next save needs.
            File.Delete(beside);
            throw;
        }
    }

    /// <summary>For what the program can do without until the next time: false if there is no room, or no right to write.</summary>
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
    /// What <paramref name="parse"/> makes of the bytes; none if there is no file, or only a damaged one. Fails when the file
    /// is there but cannot be opened: who took that for none would write over it.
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

    /// <summary>For what can be fetched or made again: none if the file cannot be opened either.</summary>
    public static T? TryRead<T>(string path, Func<byte[], T> parse) where T : class
    {
        try { return Read(path, parse); }
        catch (Exception error) when (IsOutOfReach(error))
        {
            EngineLog.Warning($"{path} cannot be opened: {error.Message}");
            return null;
        }
    }

    /// <summary>Makes room for a new file, and keeps the bad one, or the bad folder, for whoever wants to know what was in it.</summary>
    public static void SetAside(string path, Exception reason)
    {
        EngineLog.Warning($"{path} cannot be read and is set aside: {reason.Message}");
        var place = Enumerable.Range(1, int.MaxValue).Select(number => $"{path}.unreadable{number}").First(static place => !Path.Exists(place));
        Time.Guard.Run(() => Directory.Move(path, place));
    }

    /// <summary>Whether the disk or the system is to blame, and not what stands in the file.</summary>
    public static bool IsOutOfReach(Exception error) => error is IOException and not EndOfStreamException or UnauthorizedAccessException;

    /// <summary>Whoever looks through all files, to copy or to check them, lets go of a small one within a moment.</summary>
    internal static T Patiently<T>(Func<T> read)
    {
        for (var attempt = 1; ; attempt++)
        {
            try { return read(); }
            catch (IOException error) when (attempt < Attempts && error is not (FileNotFoundException or DirectoryNotFoundException)) { Thread.Sleep(pause); }
        }
    }
}
