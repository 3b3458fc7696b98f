namespace Engine.Storage;

/// <summary>
/// Where files belong. Everything of one user lies in one folder that only its owner may read. A run by the hand-driven
/// clock gets a folder of its own that ends with it, unless another is named.
/// </summary>
public static class Folders
{
    private const UnixFileMode OwnerOnly = UnixFileMode.UserRead | UnixFileMode.UserWrite | UnixFileMode.UserExecute;

    private static string? user;
    private static string? temporary;
    private static string? passing;

    static Folders() => EngineRun.Cleared += Forget;

    /// <summary>Where programs keep their files on this account; on a new one it has still to be made.</summary>
    public static string Home => Environment.GetFolderPath(Environment.SpecialFolder.LocalApplicationData, Environment.SpecialFolderOption.DoNotVerify);

    /// <summary>What the program keeps for its user. Set it before anything is read.</summary>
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
    public static string Data => Make(Path.Combine(User, "data"));

    /// <summary>Files that can be made or fetched again.</summary>
    public static string Cache => Make(Path.Combine(User, "cache"));

    /// <summary>Files that end with the run. What a killed program has left here goes at the first use after it.</summary>
    public static string Passing
    {
        get
        {
            if (passing is not null) return passing;
            var path = Path.Combine(Cache, "passing");
            if (Directory.Exists(path)) Time.Guard.Run(() => Directory.Delete(path, recursive: true));
            return passing = Make(path);
        }
    }

    /// <summary>Files that come with the program; never written.</summary>
    [OutlivesRun("it comes with the program")]
    public static string Packaged { get; set; } = Path.Combine(AppContext.BaseDirectory, "content");

    /// <summary>The full path of something below the root; none for a path that leads out of it or is no path at all.</summary>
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

    private static string Make(string path)
    {
        if (OperatingSystem.IsWindows()) Directory.CreateDirectory(path);
        else Directory.CreateDirectory(path, OwnerOnly);
        return path;
    }
}
