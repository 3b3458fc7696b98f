using System.Buffers.Binary;

namespace DeviceSdk.OverTheAir;

/// <summary>The first 44 bytes of an image.</summary>
public readonly record struct OADImageHeader
{
    public const int Length = 44;

    /// <summary>Eight characters that name the chip.</summary>
    public ReadOnlyMemory<byte> OADImageIdentificationValue { get; private init; }

    /// <summary>Over everything behind it.</summary>
    public uint OADImageCRC32 { get; private init; }
    public byte OADImageBIMVersion { get; private init; }
    public byte OADImageHeaderVersion { get; private init; }
    public ushort OADImageWirelessTechnology { get; private init; }

    /// <summary>Copy status, CRC status, image type and image number.</summary>
    public ReadOnlyMemory<byte> OADImageInformation { get; private init; }
    public uint OADImageValidation { get; private init; }
    public uint OADImageLength { get; private init; }
    public uint OADImageProgramEntryAddress { get; private init; }
    public ReadOnlyMemory<byte> OADImageSoftwareVersion { get; private init; }
    public uint OADImageEndAddress { get; private init; }
    public ushort OADImageHeaderLength { get; private init; }
    public ushort OADImageReservedLongField { get; private init; }

    /// <param name="image">Kept, not copied.</param>
    public static OADImageHeader Read(ReadOnlyMemory<byte> image)
    {
        var bytes = image.Span[..Length];
        return new()
        {
            OADImageIdentificationValue = image[..8],
            OADImageCRC32 = BinaryPrimitives.ReadUInt32LittleEndian(bytes[8..]),
            OADImageBIMVersion = bytes[12],
            OADImageHeaderVersion = bytes[13],
            OADImageWirelessTechnology = BinaryPrimitives.ReadUInt16LittleEndian(bytes[14..]),
            OADImageInformation = image[16..20],
            OADImageValidation = BinaryPrimitives.ReadUInt32LittleEndian(bytes[20..]),
            OADImageLength = BinaryPrimitives.ReadUInt32LittleEndian(bytes[24..]),
            OADImageProgramEntryAddress = BinaryPrimitives.ReadUInt32LittleEndian(bytes[28..]),
            OADImageSoftwareVersion = image[32..36],
            OADImageEndAddress = BinaryPrimitives.ReadUInt32LittleEndian(bytes[36..]),
            OADImageHeaderLength = BinaryPrimitives.ReadUInt16LittleEndian(bytes[40..]),
            OADImageReservedLongField = BinaryPrimitives.ReadUInt16LittleEndian(bytes[42..]),
        };
    }

    /// <summary>What the device wants to see before it takes the image; all zero without one.</summary>
    public byte[] ToIdentifyPacket()
    {
        var packet = new byte[OADDefines.EOAD_IMAGE_IDENTIFY_PACKAGE_LEN];
        OADImageIdentificationValue.CopyTo(packet);
        packet[8] = OADImageBIMVersion;
        packet[9] = OADImageHeaderVersion;
        OADImageInformation.CopyTo(packet.AsMemory(10));
        BinaryPrimitives.WriteUInt32LittleEndian(packet.AsSpan(14), OADImageLength);
        OADImageSoftwareVersion.CopyTo(packet.AsMemory(18));
        return packet;
    }
}
