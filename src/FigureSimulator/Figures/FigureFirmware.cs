using System.Buffers.Binary;
using AssetPacks;
using DeviceSdk.FirmwareUpgrade;
using DeviceSdk.Messages;
using DeviceSdk.OverTheAir;

namespace FigureSimulator.Figures;

/// <summary>Firmware for simulated figures: an image like those of real ones, with nothing behind its header that runs.</summary>
public static class FigureFirmware
{
    public const int SmallestSize = 256;

    /// <summary>The version of the game engine in all firmware.</summary>
    internal const ushort GameEngine = 7;
    private const int ChecksumOffset = 8, ChecksumBegins = 12, VersionOffset = 32, VersionLength = 4;

    public static byte[] Image(ZEKORevision version, int size)
    {
        ArgumentOutOfRangeException.ThrowIfLessThan(size, SmallestSize);
        var image = new byte[size];
        new Random(version.BuildNumber + 100 * version.BugFixVersion + 10_000 * version.MinorVersion).NextBytes(image);
        var stream = new MemoryStream(image);
        stream.Write(OadUtils.MainHeader.OadImageIdBytes);
        stream.WriteUInt32(0); // checksum
        stream.Write([0x03, 0x01, 0xFE, 0xFF]);
        stream.Write([OADDefines.TOAD_IMAGE_COPY_STATUS_NO_ACTION_NEEDED, 0xFF, OADDefines.TOAD_IMAGE_TYPE_APP_STACK_MERGED, 0]);
        stream.WriteUInt32(uint.MaxValue);
        stream.WriteUInt32((uint)size);
        stream.WriteUInt32(0x90);
        stream.Write(version.unparse());
        stream.WriteUInt32((uint)size - 1);
        stream.WriteUInt16(OADImageHeader.Length);
        stream.WriteUInt16(ushort.MaxValue);

        stream.Write([OADDefines.SEGMENT_TYPE_BOUNDARY_INFO, 0xFE, 0xFF, 0xFF]);
        stream.WriteUInt32(OADBoundaryInformation.Length);
        foreach (var address in (uint[])[0x90, 0x20000100, 0x20000000, 0x20013FFF]) stream.WriteUInt32(address);
        var contiguous = (uint)stream.Position;
        stream.Write([OADDefines.SEGMENT_TYPE_CONTIGUOUS_INFO, 0xFE, 0xFF, 0xFF]);
        stream.WriteUInt32((uint)size - contiguous);
        stream.WriteUInt32(0x90);

        OADFirmwareUpgradeProcess.FirmwarePattern.CopyTo(image.AsMemory(OADFirmwareUpgradeProcess.PatternOffset));
        BinaryPrimitives.WriteUInt32LittleEndian(image.AsSpan(ChecksumOffset), OadUtils.ComputeCRC(image, ChecksumBegins));
        return image;
    }

    /// <summary>Null for images that do not come from here.</summary>
    internal static ZEKORevision? VersionOf(byte[] image)
    {
        try { return ZEKORevision.parse(image.AsSpan(VersionOffset, VersionLength)); }
        catch (FormatException) { return null; }
    }
}
