using System.Text;

namespace Engine.Storage;

/// <summary>Small files that are whole at any moment: written beside and renamed, set aside when they cannot be read.</summary>
public static class SafeFile
{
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
        catch (Exception error) when (error is IOException or UnauthorizedAccessException)
        {
            EngineLog.Warning($"{path} cannot be written: {error.Message}");
            return false;
        }
    }

    /// <summary>What <paramref name="parse"/> makes of the bytes; none if there is no file, or none that can be read.</summary>
    public static T? Read<T>(string path, Func<byte[], T> parse) where T : class
    {
        try { return parse(File.ReadAllBytes(path)); }
        catch (Exception error) when (error is FileNotFoundException or DirectoryNotFoundException) { return null; }
        catch (Exception error)
        {
            SetAside(path, error);
            return null;
        }
    }

    /// <summary>Makes room for a new file, and keeps the bad one for whoever wants to know what was in it.</summary>
    public static void SetAside(string path, Exception reason)
    {
        EngineLog.Warning($"{path} cannot be read and is set aside: {reason.Message}");
        Time.Guard.Run(() => File.Move(path, path + ".unreadable", overwrite: true));
    }
}
