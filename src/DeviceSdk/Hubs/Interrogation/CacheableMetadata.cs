using Foundation.Logging;

namespace DeviceSdk.Hubs.Interrogation;

/// <summary>Facts about an IO that are kept in a file of their own. If the file fails, the hub is simply asked again.</summary>
internal abstract class CacheableMetadata(string filePath)
{
    private static readonly ILog log = LogManager.GetLogger<CacheableMetadata>();

    private readonly string filePath = filePath ?? throw new ArgumentException("filePath may not be null");
    private bool contentChanged;

    /// <summary>Replaces the content; with nothing when there is no text.</summary>
    protected abstract void PopulateFromFileData(string? text);
    protected abstract string ToFileData();

    public void Initialize() => PopulateFromFileData(ReadFile());

    protected void MarkAsChanged() => contentChanged = true;

    /// <summary>Writes the file if the hub told anything new.</summary>
    public void CompletedPopulating()
    {
        if (contentChanged) WriteCacheFile();
    }

    private void WriteCacheFile()
    {
        log.Debug($"Writing cache file {filePath}");
        try
        {
            InterrogationCacheManager.EnsureCacheDirectoryExists();
            // Written to another file and renamed, so that a reader never gets half of it.
            File.WriteAllText(filePath + ".new", ToFileData());
            File.Move(filePath + ".new", filePath, overwrite: true);
            contentChanged = false;
        }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException)
        {
            log.Error($"Writing cache file {filePath} failed: {error.Message}");
        }
    }

    private string? ReadFile()
    {
        try { return File.ReadAllText(filePath); }
        catch (Exception error) when (error is FileNotFoundException or DirectoryNotFoundException) { }
        catch (IOException error) { log.Error($"Reading cache file {filePath} failed: {error.Message}"); }
        catch (Exception error) { log.Error($"Reading cache file {filePath} failed in an obscure way: {error.Message}"); }
        return null;
    }
}
