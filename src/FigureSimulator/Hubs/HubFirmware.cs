using System.Buffers.Binary;
using AssetPacks;
using DeviceSdk.Devices;
using DeviceSdk.Messages;

namespace FigureSimulator.Hubs;

/// <summary>
/// Firmware for simulated hubs: length, checksum of all that follows, version, kind of hub, and nothing that runs. Bytes
/// behind the length do not count.
/// </summary>
public static class HubFirmware
{
    private const int ChecksumOffset = 4, VersionOffset = 8, TypeOffset = 12, SmallestSize = 16;

    public static byte[] Image(DeviceType type, ZEKORevision version, int size)
    {
        ArgumentOutOfRangeException.ThrowIfLessThan(size, SmallestSize);
        var image = new byte[size];
        new Random(version.BuildNumber).NextBytes(image);
        BinaryPrimitives.WriteInt32LittleEndian(image, size);
        version.unparse().CopyTo(image, VersionOffset);
        image[TypeOffset] = (byte)((int)type.DeviceSystemType << 5 | type.SystemDeviceNumber);
        BinaryPrimitives.WriteUInt32LittleEndian(image.AsSpan(ChecksumOffset), OadUtils.ComputeCRC(image, VersionOffset));
        return image;
    }

    /// <summary>Null when nothing in the memory can be started.</summary>
    internal static ZEKORevision? VersionOf(byte[] memory)
    {
        var size = BinaryPrimitives.ReadInt32LittleEndian(memory);
        if (size < SmallestSize || size > memory.Length) return null;
        var isWhole = new Crc32().Get(memory, VersionOffset,
            size) == BinaryPrimitives.ReadUInt32LittleEndian(memory.AsSpan(ChecksumOffset));
        return isWhole ? ZEKORevision.parse(memory.AsSpan(VersionOffset, 4)) : null;
    }
}
