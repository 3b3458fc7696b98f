namespace DiskCache.Store;

public static class FileInfoExtensions
{
    /// <summary>Whether the file is open elsewhere. A missing file counts as locked.</summary>
    public static bool IsFileLocked(this FileInfo file)
    {
        try
        {
            File.OpenHandle(file.FullName, FileMode.Open, FileAccess.Read, FileShare.None).Dispose();
            return false;
        }
        catch (IOException) { return true; }
    }
}
