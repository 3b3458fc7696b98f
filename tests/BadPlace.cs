/// <summary>A bad place on the disk: the system reports one for some of its own files, too, and a link can lead there.</summary>
internal static class BadPlace
{
    private const string Unreadable = "/proc/self/mem";

    /// <summary>False on a system without such files.</summary>
    public static bool Exists => File.Exists(Unreadable);

    /// <summary>Puts a file there, whose content is lost.</summary>
    public static void Put(string file)
    {
        File.Delete(file);
        File.CreateSymbolicLink(file, Unreadable);
    }
}
