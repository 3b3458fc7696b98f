namespace AssetPacks;

/// <summary>Wraps a payload into an image that figures take over the air. The payload is written to the end of
/// <see cref="DataStream"/>.</summary>
public sealed class OadWriter
{
    private const int CrcOffset = 8, CrcBegins = 12, FigureOffset = 18, LengthOffset = 24, EndAddressOffset = 36;
    private const int SegmentLengthOffset = 4; // within a segment

    private readonly long _offsetContiguousSegment;

    public OadWriter(byte tovanId)
    {
        DataStream.Write(OadUtils.MainHeader.OadImageIdBytes);
        DataStream.Write(OadUtils.MainHeader.Rest);
        DataStream.Write(OadUtils.SecuritySegment);
        _offsetContiguousSegment = DataStream.Position;
        DataStream.Write(OadUtils.ContiguousSegmentHeader);
        DataStream.Position = FigureOffset;
        DataStream.WriteByte(tovanId);
        DataStream.Position = DataStream.Length;
    }

    public MemoryStream DataStream { get; } = new();

    /// <summary>Fills in what depends on the payload.</summary>
    public void FinalizeDataStream()
    {
        var length = (uint)DataStream.Length;
        WriteAt(LengthOffset, length);
        WriteAt(EndAddressOffset, length - 1);
        WriteAt(_offsetContiguousSegment + SegmentLengthOffset, length - (uint)_offsetContiguousSegment);
        WriteAt(CrcOffset, new Crc32().Get(DataStream.GetBuffer(), CrcBegins, (int)length));
        DataStream.Position = length;
    }

    private void WriteAt(long place, uint value)
    {
        DataStream.Position = place;
        DataStream.WriteUInt32(value);
    }
}
