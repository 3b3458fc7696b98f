using Engine.Content;
using Foundation.Logging;
using Newtonsoft.Json;

namespace ModelToolkit.Assets;

/// <summary>Knows which version of each bundle is the current one.</summary>
public interface ICacheManifest
{
    /// <summary>Under which name and version the bundle cache keeps it.</summary>
    (string Name, string Hash) GetCacheEntry(BundleAsset asset);

    /// <summary>Adds what one instruction needs.</summary>
    void LoadSessionAdditive(JsonAsset manifest);
    void ClearManifestMap();
}

public sealed class BundleManifest : ICacheManifest
{
    private const string LogName = "ModelSDK.Storage", Latest = "latest";

    /// <summary>By id, then revision.</summary>
    private readonly Dictionary<string, Dictionary<string, string>> _brickBundleHashes = [], _compoundDecoBundleHashes = [],
        _stickerSheetBundleHashes = [];

    public void LoadSessionAdditive(JsonAsset manifest)
    {
        if (JsonConvert.DeserializeObject<BundleManifestSession>(manifest.JsonText ?? "") is not { } session) return;
        Add(session.Bricks, _brickBundleHashes);
        Add(session.Decorations, _compoundDecoBundleHashes);
        Add(session.StickerSheets, _stickerSheetBundleHashes);
    }

    public void ClearManifestMap()
    {
        _brickBundleHashes.Clear();
        _compoundDecoBundleHashes.Clear();
        _stickerSheetBundleHashes.Clear();
    }

    public (string Name, string Hash) GetCacheEntry(BundleAsset asset)
    {
        var (name, id, revision) = (NameOf(asset), asset.Args.ID, asset.Args.Revision);
        var (fresh, type) = (Guid.NewGuid().ToString("N"), asset.GetType().FullName);
        if (string.IsNullOrEmpty(revision)) return (name, fresh);
        var hashes = asset switch
        {
            BrickGeometryAsset => _brickBundleHashes,
            CompoundDecorationAsset => _compoundDecoBundleHashes,
            StickerSheetAsset => _stickerSheetBundleHashes,
            _ => null,
        };
        if (hashes is null)
        {
            ZEKOLogger.LogInfo(LogName, $"No checksum map exists for BundleAsset type '{type}'");
            return (name, fresh);
        }
        if (hashes.Count == 0) return (name, fresh);
        if (hashes.TryGetValue(id, out var revisions))
        {
            if (revisions.TryGetValue(revision, out var checksum)) return (name, BundleCache.Hash(checksum));
            ZEKOLogger.LogInfo(LogName, $"{type} Bundle with ID '{id}' not found in manifest for revision '{revision}'");
        }
        else ZEKOLogger.LogInfo(LogName, $"{type} Bundle with ID '{id}' does not exist in the manifest at all");
        return (name, TryGetCacheEntryChecksum(name, out var cached) ? cached : fresh);
    }

    /// <summary>The newest version on this device.</summary>
    public static bool TryGetCacheEntryChecksum(string fullId, out string checksum)
    {
        checksum = BundleCache.Current?.Newest(fullId) is { } file ? Path.GetFileName(Path.GetDirectoryName(file))! : "";
        return checksum != "";
    }

    internal static string NameOf(BundleAsset asset) => NameOf(asset.GetType(), asset.Args.ID, asset.Args.Revision);

    private static string NameOf(Type kind, string id, string? revision) =>
        $"{kind.Name}_{id}_{(string.IsNullOrEmpty(revision) ? Latest : revision)}";

    /// <summary>Under which name and version the bundle cache keeps each bundle that a manifest lists; nothing for no manifest.</summary>
    public static IEnumerable<(string Name, string Hash)> ReadEntries(string manifest)
    {
        BundleManifestSession? session;
        try { session = JsonConvert.DeserializeObject<BundleManifestSession>(manifest); }
        catch (JsonException) { return []; }
        return [.. Of<BrickGeometryAsset>(session?.Bricks), .. Of<CompoundDecorationAsset>(session?.Decorations),
            .. Of<StickerSheetAsset>(session?.StickerSheets)];

        static IEnumerable<(string, string)> Of<T>(BundleEntry?[]? entries) =>
            (entries ?? []).Where(static entry => !string.IsNullOrEmpty(entry?.Id))
                .Select(static entry => (NameOf(typeof(T), entry!.Id!, entry.Revision), BundleCache.Hash(entry.Platform?.Checksum ?? "")));
    }

    private static void Add(BundleEntry?[]? entries, Dictionary<string, Dictionary<string, string>> hashes)
    {
        foreach (var entry in entries ?? [])
        {
            if (string.IsNullOrEmpty(entry?.Id)) continue;
            var checksum = entry.Platform?.Checksum;
            if (string.IsNullOrEmpty(checksum))
            {
                ZEKOLogger.LogInfo(LogName, $"Couldn't find checksum for brick '{entry.Id}' in manifest");
                checksum = "nonce";
            }
            if (!hashes.TryGetValue(entry.Id, out var revisions)) hashes[entry.Id] = revisions = [];
            revisions[string.IsNullOrEmpty(entry.Revision) ? Latest : entry.Revision] = checksum;
        }
    }

    private sealed record BundleManifestSession(BundleEntry?[]? Bricks, BundleEntry?[]? Decorations, BundleEntry?[]? StickerSheets);
    private sealed record BundleEntry(string? Id, string? Revision, ChecksumEntry? Platform);
    private sealed record ChecksumEntry(string? Name, string? Checksum);
}
