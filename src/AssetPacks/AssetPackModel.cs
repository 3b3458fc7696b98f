namespace AssetPacks;

/// <summary>
/// Everything that a figure ever had in its asset pack, version by version. Makes the image that brings a figure to the
/// latest version, from nothing or from the version that it has.
/// </summary>
public sealed class AssetPackModel(OrderedDictionary<VersionModel, List<AssetUpdateEntry>> content, byte[] serializedContent)
{
    /// <summary>In the order of the file.</summary>
    public IReadOnlyDictionary<VersionModel, List<AssetUpdateEntry>> Content => content;

    /// <summary>The bytes of all files, one behind the other.</summary>
    public byte[] SerializedContent => serializedContent;

    public VersionModel? LatestVersion => content.Keys.Max();

    /// <summary>False for entries that cannot be valid; any other fault of the file throws.</summary>
    public static bool TryDeserialize(byte[] bytes, out AssetPackModel? assetPack)
    {
        assetPack = null;
        using var file = new BinaryReader(new MemoryStream(bytes), AssetPipelineConfig.Encoding);
        var tableSize = file.ReadInt32();
        var room = bytes.Length - sizeof(int);
        if (tableSize < 0 || tableSize > room)
            throw new InvalidDataException($"The version table has {tableSize} bytes, the file has room for {room}.");
        var versions = new OrderedDictionary<VersionModel, List<AssetUpdateEntry>>();
        var end = sizeof(int) + tableSize;
        while (file.BaseStream.Position < end)
        {
            var version = VersionModel.FromUInt32((uint)Int32(file, end));
            if (!TryReadEntries(file, end, out var entries)) return false;
            if (!versions.TryAdd(version, entries)) throw new InvalidDataException($"Version {version} comes twice.");
        }
        assetPack = new(versions, bytes[end..]);
        return true;
    }

    /// <summary>
    /// What came and went after one version up to another, without limits where none is given. Of several steps of one
    /// file the latest counts, in the place of the first.
    /// </summary>
    public List<AssetPackEntry> GetEntriesEx(VersionModel? from, VersionModel? to, bool onlyAddCmds)
    {
        var steps = new List<AssetPackEntry>();
        var places = new Dictionary<(uint, AssetType), int>();
        foreach (var (version, entries) in content)
        {
            if (from is not null && version <= from || to is not null && version > to) continue;
            foreach (var entry in entries)
            {
                if (onlyAddCmds && entry.Command != AssetUpdateCommand.Add) continue;
                var step = new AssetPackEntry(version, entry, this);
                if (places.TryAdd((entry.FileId, entry.AssetType), steps.Count)) steps.Add(step);
                else if (places[(entry.FileId, entry.AssetType)] is var place && version > steps[place].Version) steps[place] = step;
            }
        }
        return steps;
    }

    public IEnumerable<AssetUpdateEntry> GetAllExistingEntries() =>
        content.Values.SelectMany(entries => entries).Where(entry => entry.Command == AssetUpdateCommand.Add);

    /// <summary>The image that fills an empty figure. A file that came several times is in it as often; the last one stays.</summary>
    public byte[] GetFullOad(byte tovanId)
    {
        var pack = new StrippedAssetPack(LatestVersion ?? throw new InvalidOperationException("The asset pack holds no version."), tovanId,
            performFormat: true);
        pack.AddRange(GetAllExistingEntries().Select(Addition));
        return pack.ToOadPackage();
    }

    /// <summary>The image that leads on from the figure's version; null when there is nothing newer.</summary>
    public byte[]? GetOadUpdate(VersionModel? currentVersion, byte tovanId)
    {
        if (currentVersion is null || LatestVersion is not { } latest || currentVersion >= latest) return null;
        var pack = new StrippedAssetPack(latest, tovanId, performFormat: false);
        foreach (var (_, entry, _) in GetEntriesEx(currentVersion, null, onlyAddCmds: false))
            pack.Add(entry.Command switch
            {
                AssetUpdateCommand.Add => Addition(entry),
                AssetUpdateCommand.Delete => new AssetPackageDeleteEntry(entry.FileId, (ushort)entry.AssetType),
                _ => throw new ArgumentException($"Unexpected data type: {entry.AssetType}."),
            });
        return pack.ToOadPackage();
    }

    private AssetPackageEntryBase Addition(AssetUpdateEntry entry) =>
        new AssetPackageAddEntry(entry.FileId, (ushort)entry.AssetType, serializedContent, entry.FileStartOffset, entry.FileSize);

    private static bool TryReadEntries(BinaryReader file, int end, out List<AssetUpdateEntry> entries)
    {
        entries = [];
        Span<byte> bytes = stackalloc byte[AssetUpdateEntry.Length];
        for (var left = Int32(file, end); left > 0; left--)
        {
            var size = Int32(file, end);
            var next = file.BaseStream.Position + size;
            if (size < 0 || next > end) return false;
            if (size < AssetUpdateEntry.Length) throw new InvalidDataException($"An entry has only {size} bytes.");
            file.BaseStream.ReadExactly(bytes);
            entries.Add(AssetUpdateEntry.Read(bytes));
            file.BaseStream.Position = next; // later versions of the format may have longer entries
        }
        return true;
    }

    private static int Int32(BinaryReader file, int end) =>
        end - file.BaseStream.Position >= sizeof(int)
            ? file.ReadInt32()
            : throw new EndOfStreamException("The version table ends in the middle of a record.");
}
