namespace AssetPacks.Tests;

/// <summary>Writes asset-pack files in the format of those made at the factory.</summary>
internal sealed class PackFile
{
    private readonly MemoryStream table = new(), contents = new();

    public PackFile Version(VersionModel version,
        params ReadOnlySpan<(AssetUpdateCommand Command, uint Id, AssetType Type, byte[] Data)> steps) =>
        Version(version, AssetUpdateEntry.Length, steps);

    /// <param name="entryLength">Length of an entry in the table; entries longer than those of the current format must be readable.</param>
    public PackFile Version(VersionModel version, int entryLength,
        params ReadOnlySpan<(AssetUpdateCommand Command, uint Id, AssetType Type, byte[] Data)> steps)
    {
        table.WriteUInt32(version.ToUInt32());
        table.WriteUInt32((uint)steps.Length);
        foreach (var (command, id, type, data) in steps)
        {
            table.WriteUInt32((uint)entryLength);
            table.WriteUInt32(id);
            table.WriteUInt32((uint)contents.Length);
            table.WriteUInt32((uint)data.Length);
            table.WriteUInt16((ushort)command);
            table.WriteUInt16((ushort)type);
            table.Write(new byte[entryLength - AssetUpdateEntry.Length]);
            contents.Write(data);
        }
        return this;
    }

    public byte[] ToBytes() => [.. BitConverter.GetBytes((int)table.Length), .. table.ToArray(), .. contents.ToArray()];
}
