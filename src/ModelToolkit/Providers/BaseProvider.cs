using System.Diagnostics.CodeAnalysis;
using System.Text;
using Engine.Content;
using Engine.Storage;
using Foundation.Logging;
using ModelToolkit.Assets;
using ModelToolkit.Ostrel;
using ModelToolkit.Utilities;

namespace ModelToolkit.Providers;

public record BaseProviderOptions(IZorvOstrelService ZorvOstrelService);

/// <summary>Knows where one kind of asset lives for each load method, and how it is asked for.</summary>
public abstract class BaseProvider
{
    private static readonly string[] ofSets = ["Skus/", "MiscData/", "ProductData/"];

    /// <summary>Null for an unknown method.</summary>
    public virtual Asset? GetAsset(LoadMethod loadMethod) => loadMethod switch
    {
        LoadMethod.FILESYSTEM => LoadFileAsset(new()),
        LoadMethod.RESOURCES => LoadResourceAsset(new()),
        LoadMethod.WEB => LoadWebAsset(new()),
        LoadMethod.STREAMING_ASSETS => LoadStreamingFileAsset(new()),
        _ => null,
    };

    public abstract Asset? LoadFileAsset(AssetArgs args);
    public abstract Asset? LoadResourceAsset(AssetArgs args);
    public abstract Asset? LoadWebAsset(AssetArgs args);
    public abstract Asset? LoadStreamingFileAsset(AssetArgs args);

    /// <summary>Null when there is no such file.</summary>
    protected static byte[]? LoadFileBytes(string absPath) => File.Exists(absPath) ? File.ReadAllBytes(absPath) : null;

    protected static byte[]? LoadStreamingFile(string relPath) => LoadFileBytes(StreamingPath(relPath));

    protected static Bundle? CreateResourceBundle(string path) => Utils.CreateResourceBundle(path);

    protected static Bundle? CreateFileSystemBundle(string absPath)
    {
        if (LoadFileBytes(absPath) is { } file) return Bundle.Open(file);
        ZEKOLogger.LogWarning("ModelSDK.Providers", $"Missing asset bundle at path -> {absPath}");
        return null;
    }

    protected static Bundle? CreateStreamingFileSystemBundle(string relPath) =>
        LoadStreamingFile(relPath) is { } file ? Bundle.Open(file) : null;

    /// <summary>
    /// The full path of a packaged file; null for what leads out of the packaged folder. The files of a set may also lie in
    /// its own folder, for their names tell the set.
    /// </summary>
    public static string? FindStreaming(string relPath)
    {
        if (Folders.Inside(Folders.Packaged, relPath) is not { } path) return null;
        return File.Exists(path) || !Array.Exists(ofSets, folder => relPath.StartsWith(folder, StringComparison.Ordinal)) ? path
            : Packaged.File(Path.GetFileName(relPath)) ?? path;
    }

    protected static string StreamingPath(string relPath) =>
        FindStreaming(relPath) ?? throw new ArgumentException($"\"{relPath}\" leads out of the packaged files.");

    [return: NotNullIfNotNull(nameof(bytes))]
    protected static string? TextOf(byte[]? bytes) => bytes is null ? null : Encoding.UTF8.GetString(bytes);
}
