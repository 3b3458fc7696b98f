namespace AssetPacks;

/// <summary>An instruction to a figure: what to do with which file, and the bytes for it.</summary>
public abstract class AssetPackageEntryBase(AssetUpdateCommand command, ushort assetType, uint id)
{
    public uint Id { get; } = id;
    public ushort AssetType { get; } = assetType;

    protected virtual ReadOnlySpan<byte> Data => default;

    public virtual void WriteTo(BinaryWriter writer)
    {
        writer.WriteUInt16((ushort)command);
        writer.WriteUInt16(AssetType);
        writer.WriteUInt32(Id);
        writer.WriteUInt32((uint)Data.Length);
        writer.Write(Data);
    }
}

/// <summary>Deletes all files.</summary>
public sealed class AssetPackageFormatEntry() : AssetPackageEntryBase(AssetUpdateCommand.Format, (ushort)AssetPacks.AssetType.None, 0);

/// <summary>Sets the version of the pack.</summary>
public sealed class AssetPackageVersionEntry(VersionModel version)
    : AssetPackageEntryBase(AssetUpdateCommand.Version, (ushort)AssetPacks.AssetType.Version, 0)
{
    private readonly byte[] packed = BitConverter.GetBytes(version.ToUInt32());

    public VersionModel Version { get; } = version;
    protected override ReadOnlySpan<byte> Data => packed;
}

public sealed class AssetPackageDeleteEntry(uint id, ushort assetType) : AssetPackageEntryBase(AssetUpdateCommand.Delete, assetType, id);

public sealed class AssetPackageAddEntry : AssetPackageEntryBase
{
    private readonly byte[] buffer;
    private readonly int offset;

    /// <param name="buffer">Kept, not copied.</param>
    public AssetPackageAddEntry(uint id, ushort assetType, byte[] buffer, int offset, int size)
        : base(AssetUpdateCommand.Add, assetType, id)
    {
        if (offset < 0 || size < 0 || (long)offset + size > buffer.Length)
            throw new ArgumentException(
                $"Offset and size are too big compared to actual data. Offset: {offset}. Size: {size}. Actual data: {buffer.Length}");
        (this.buffer, this.offset, Length) = (buffer, offset, size);
    }

    public int Length { get; }
    protected override ReadOnlySpan<byte> Data => buffer.AsSpan(offset, Length);
}
