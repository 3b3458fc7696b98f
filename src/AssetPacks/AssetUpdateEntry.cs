using System.Buffers.Binary;

namespace AssetPacks;

public enum AssetUpdateCommand : ushort
{
    Invalid = 0,
    Add = 1,
    Delete = 2,
    Version = 3,
    Format = 4,
}

/// <summary>What a file of a figure is. Files of one number but different types are different files.</summary>
public enum AssetType : ushort
{
    General = 0,
    RawSound16kHz = 1,
    CompressedImage = 2,
    RawSound8kHz = 3,
    ClassicImage = 4,
    PixelAtlas = 5,
    PaletteAtlas = 6,
    Game = 8,
    SoundDesc = 17,
    ImageDesc = 18,
    Animation = 19,
    MouthDesc = 21,
    BellyDesc = 22,
    EyeDesc = 23,
    Version = 32,
    Binary = 255,
    None = 255,
}

/// <summary>One step of a pack's history: a file that came or went.</summary>
/// <param name="FileStartOffset">Where its bytes begin in the pack's contents.</param>
public readonly record struct AssetUpdateEntry(uint FileId, int FileStartOffset, int FileSize, AssetUpdateCommand Command,
    AssetType AssetType)
{
    public const int Length = 16;

    public static AssetUpdateEntry Read(ReadOnlySpan<byte> bytes) =>
        new(BinaryPrimitives.ReadUInt32LittleEndian(bytes), BinaryPrimitives.ReadInt32LittleEndian(bytes[4..]),
            BinaryPrimitives.ReadInt32LittleEndian(bytes[8..]), (AssetUpdateCommand)BinaryPrimitives.ReadUInt16LittleEndian(bytes[12..]),
            (AssetType)BinaryPrimitives.ReadUInt16LittleEndian(bytes[14..]));
}

/// <summary>A step with the version that brought it and the pack that holds its bytes.</summary>
public readonly record struct AssetPackEntry(VersionModel Version, AssetUpdateEntry Data, AssetPackModel Model);
