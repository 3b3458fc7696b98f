namespace AssetPacks;

/// <summary>The orders that bring a figure's pack to one version, and the image that carries them.</summary>
/// <param name="performFormat">The figure forgets its old files first, so that none need be deleted.</param>
public sealed class StrippedAssetPack(VersionModel version, byte tovanId, bool performFormat)
{
    private readonly List<AssetPackageEntryBase> _entries = [];

    /// <summary>Which kind of figure it is for.</summary>
    public byte TovanId { get; } = tovanId;

    public void Add(AssetPackageEntryBase entry) => _entries.Add(entry);
    public void AddRange(IEnumerable<AssetPackageEntryBase> entries) => _entries.AddRange(entries);

    public void Process(Stream stream)
    {
        using var writer = new BinaryWriter(stream, AssetPipelineConfig.Encoding, leaveOpen: true);
        if (performFormat) new AssetPackageFormatEntry().WriteTo(writer);
        new AssetPackageVersionEntry(version).WriteTo(writer);
        if (!performFormat)
        {
            foreach (var deleted in _entries.OfType<AssetPackageDeleteEntry>()) deleted.WriteTo(writer);
            // The figure may have an older file of the same name.
            foreach (var added in _entries.OfType<AssetPackageAddEntry>())
                new AssetPackageDeleteEntry(added.Id, added.AssetType).WriteTo(writer);
        }
        foreach (var added in _entries.OfType<AssetPackageAddEntry>()) added.WriteTo(writer);
    }

    public byte[] ToOadPackage()
    {
        var image = new OadWriter(TovanId);
        Process(image.DataStream);
        image.FinalizeDataStream();
        return image.DataStream.ToArray();
    }
}
