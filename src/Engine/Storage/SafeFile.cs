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
        using (var file = new FileStream(beside, options)) file.Write(bytes);
        File.Move(beside, path, overwrite: true);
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
