using System.Buffers.Binary;

namespace DeviceSdk.OverTheAir;

public interface IOADSection;

/// <summary>One segment of an image.</summary>
/// <param name="ImgData">Its bytes behind the segment information.</param>
public sealed record OADSection(OADImageHeader Header, OADSegmentInformation SegmentInfo, ReadOnlyMemory<byte> ImgData) : IOADSection
{
    private const int SignerLength = 8, SignatureLength = 64;

    public OADBoundaryInformation GetDataAsBoundaryInformation() => new(SegmentInfo, UInt32(0), UInt32(4), UInt32(8), UInt32(12));
    public OADContiguousImageInformation GetDataAsContiguousImageInformation() => new(SegmentInfo, UInt32(0));

    public OADSecureFWInformation GetDataAsSecurityImageInformation() =>
        new(SegmentInfo, Bytes(0, 1) is [var version] ? version : (byte)0, UInt32(1),
            new(Bytes(5, SignerLength).ToArray(), Bytes(5 + SignerLength, SignatureLength).ToArray()));

    public override string ToString() => OADImageText.Of(this);

    // A segment can be shorter than its kind should be; what is missing reads as zero.
    private uint UInt32(int at) => Bytes(at, 4) is { Length: 4 } bytes ? BinaryPrimitives.ReadUInt32LittleEndian(bytes) : 0;

    private ReadOnlySpan<byte> Bytes(int at, int length) =>
        ImgData.Span[Math.Min(at, ImgData.Length)..Math.Min(at + length, ImgData.Length)];
}

/// <summary>How every segment begins.</summary>
/// <param name="TOADReserved">In a security segment, how its check went.</param>
/// <param name="OADPayloadLength">Of the whole segment, these eight bytes included.</param>
public readonly record struct OADSegmentInformation(byte OADSegmentType, ushort OADWirelessTechnology, byte TOADReserved,
    uint OADPayloadLength)
{
    public const int Length = 8;

    public static OADSegmentInformation Read(ReadOnlySpan<byte> bytes) =>
        new(bytes[0], BinaryPrimitives.ReadUInt16LittleEndian(bytes[OADDefines.SEGMENT_TYPE_OFF_WIRELESS_STD..]), bytes[3],
            BinaryPrimitives.ReadUInt32LittleEndian(bytes[OADDefines.SEGMENT_TYPE_OFF_PAYLOAD_LEN..]));
}

public readonly record struct OADBoundaryInformation(
    OADSegmentInformation segmentInfo, uint OADBoundaryStackEntryAddress, uint OADBoundaryICALL_STACK0_ADDR,
    uint OADBoundaryRAM_START_ADDR, uint OADBoundaryRAM_END_ADDR)
{
    public const int Length = OADSegmentInformation.Length + 16;
}

/// <summary>The image itself follows it.</summary>
public readonly record struct OADContiguousImageInformation(OADSegmentInformation SegmentInfo, uint OADStackEntryAddress)
{
    public const int Length = OADSegmentInformation.Length + 4;
}

/// <param name="OADVersion">1: an ECDSA P-256 signature, 2: one of AES 128-CBC.</param>
public readonly record struct OADSecureFWInformation(
    OADSegmentInformation SegmentInfo, byte OADVersion, uint OADTimeStamp, OADSignPayload OADSignPayload);

public readonly record struct OADSignPayload(byte[] OADSignerInformation, byte[] OADSignature);
