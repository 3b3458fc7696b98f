namespace Engine.Storage;

/// <summary>What the program keeps for its user. It begins only when it can use all of that.</summary>
public static class UserFiles
{
    private static TimeSpan Patience => TimeSpan.FromSeconds(Time.Clock.IsHandDriven ? 0.5 : 5);

    /// <summary>
    /// Waits some seconds until another program has released the files that have a copy, which are those that the user would miss.
    /// </summary>
    /// <exception cref="HeldFileException">One of them still cannot be read, or no file can be written beside them.</exception>
    /// <exception cref="IOException">A folder is there, but not its disk: its files would be taken for missing, and replaced.</exception>
    public static void Await()
    {
        foreach (var folder in (string[])[Folders.User, Folders.Data])
        {
            Need(folder, () =>
            {
                var trial = Path.Combine(folder, "trial");
                new FileStream(trial, FileMode.Create, FileAccess.Write, FileShare.None, 1, FileOptions.DeleteOnClose).Dispose();
            });
            string[] copies;
            try { copies = Directory.GetFiles(folder, SafeFile.CopyOf("*")); }
            catch (DirectoryNotFoundException) when (!Path.Exists(folder)) { continue; } // a full disk has no room for it
            foreach (var copy in copies)
            {
                var file = Path.ChangeExtension(copy, null);
                if (File.Exists(file)) Need(file, () => SafeFile.Patiently(() => File.ReadAllBytes(file), Patience));
            }
        }
    }

    private static void Need(string place, Action use)
    {
        try { use(); }
        catch (Exception error) when (error is UnauthorizedAccessException || SafeFile.IsInUse(error))
        {
            throw new HeldFileException(place, error);
        }
        catch (IOException) { } // the disk may be full, or damaged, and the file's copy help
    }
}
