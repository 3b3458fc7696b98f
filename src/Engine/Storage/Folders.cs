namespace Engine.Storage;

/// <summary>
/// The folders for files. Everything that belongs to one user is in one folder that only that user may read. A hand-driven run gets a
/// temporary folder of its own, unless another one is set.
/// </summary>
public static class Folders
{
    private const UnixFileMode OwnerOnly = UnixFileMode.UserRead | UnixFileMode.UserWrite | UnixFileMode.UserExecute;

    private static string? user;
    private static string? temporary;
    private static string? passing;

    static Folders() => StaticState.Cleared += Forget;

    /// <summary>The folder for application data of the current account; on a new account it may not exist yet.</summary>
    public static string Home =>
        Environment.GetFolderPath(Environment.SpecialFolder.LocalApplicationData, Environment.SpecialFolderOption.DoNotVerify);

    /// <summary>The folder for everything that the program stores for its user. Set it before any file is read.</summary>
    public static string User
    {
        get => user ??= Make(Time.Clock.IsHandDriven
            ? temporary = Directory.CreateTempSubdirectory("companion-").FullName
            : Path.Combine(Home, "companion"));
        set
        {
            (user, passing) = (Make(Path.GetFullPath(value)), null);
            SavedValues.Forget();
        }
    }

    /// <summary>Files that the user would miss.</summary>
    public static string Data => TryMake(Path.Combine(User, "data"));

    /// <summary>Files that can be created or downloaded again.</summary>
    public static string Cache => TryMake(Path.Combine(User, "cache"));

    /// <summary>
    /// Files that are deleted at the end of the run. Files left behind by a killed program are deleted at the first use after it.
    /// </summary>
    public static string Passing
    {
        get
        {
            if (passing is not null) return passing;
            var path = Path.Combine(Cache, "passing");
            if (Directory.Exists(path)) Time.Guard.Run(() => Directory.Delete(path, recursive: true));
            return passing = TryMake(path);
        }
    }

    /// <summary>Files that come with the program; never written.</summary>
    [OutlivesRun("it comes with the program")]
    public static string Packaged { get; set; } = Path.Combine(AppContext.BaseDirectory, "content");

    /// <summary>
    /// Returns the full path of a file or folder below the root; null for an invalid path or one that leads out of the root.
    /// </summary>
    public static string? Inside(string root, string path)
    {
        if (path.AsSpan().ContainsAnyInRange('\0', '\x1F')) return null;
        root = Path.TrimEndingDirectorySeparator(Path.GetFullPath(root)) + Path.DirectorySeparatorChar;
        var full = Path.GetFullPath(Path.Combine(root, path));
        return full.Length > root.Length && full.StartsWith(root, StringComparison.Ordinal) ? full : null;
    }

    private static void Forget()
    {
        if (temporary is not null) Time.Guard.Run(() => Directory.Delete(temporary, recursive: true));
        (user, temporary, passing) = (null, null, null);
    }

    /// <summary>On a full disk the folder may be missing; its files then cannot be written either, which their owners expect.</summary>
    private static string TryMake(string path)
    {
        try { return Make(path); }
        catch (IOException) { return path; }
    }

    private static string Make(string path)
    {
        if (OperatingSystem.IsWindows()) Directory.CreateDirectory(path);
        else Directory.CreateDirectory(path, OwnerOnly);
        return path;
    }
}
