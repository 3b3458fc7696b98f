using System.Text;
using Foundation.Logging;

namespace DeviceSdk.OverTheAir;

/// <summary>An image for a download over the air. One with faults can be used all the same: the device decides.</summary>
public interface IOADImageReader
{
    bool ValidateImage();

    /// <summary>Empty when the image is too short for one.</summary>
    OADImageHeader GetHeader();
    OADSection[] GetSections();

    /// <summary>Null behind the last.</summary>
    IOADSection? GetSection(int sectionIndex);

    /// <summary>The whole image, not copied.</summary>
    byte[] GetRAWData();

    /// <summary>Which chip the image is for.</summary>
    string GetCircuitString();
}

public sealed class OADImageReader : IOADImageReader
{
    private static readonly ILog log = LogManager.GetLogger<OADImageReader>();

    private readonly byte[]? imgData;
    private readonly List<OADSection> sections = [];
    private OADImageHeader fileHeader;

    public OADImageReader(byte[]? image)
    {
        imgData = image;
        if (!ValidateImage()) log.Error("Invalid image");
    }

    public OADImageHeader GetHeader() => fileHeader;
    public OADSection[] GetSections() => [.. sections];
    public IOADSection? GetSection(int sectionIndex) => sections.ElementAtOrDefault(sectionIndex);
    public byte[] GetRAWData() => imgData ?? [];
    public string GetCircuitString() => Encoding.UTF8.GetString(fileHeader.OADImageIdentificationValue.Span);
    public override string ToString() => OADImageText.Of(fileHeader);

    /// <summary>Whether every segment fits into the image.</summary>
    public bool ValidateImage()
    {
        sections.Clear();
        if (imgData is not { Length: >= OADImageHeader.Length + OADSegmentInformation.Length }) return false;
        fileHeader = OADImageHeader.Read(imgData);
        var position = OADImageHeader.Length;
        while (position < imgData.Length)
        {
            if (imgData.Length - position < OADSegmentInformation.Length)
            {
                log.Error($"Trying to get bytes of range {position} to {position + OADSegmentInformation.Length} of {imgData.Length}");
                break; // too short for another segment
            }
            var info = OADSegmentInformation.Read(imgData.AsSpan(position));
            if (info.OADSegmentType is not (OADDefines.SEGMENT_TYPE_BOUNDARY_INFO or OADDefines.SEGMENT_TYPE_CONTIGUOUS_INFO
                or OADDefines.SEGMENT_TYPE_SECURITY_INFO))
            {
                log.Warn($"Unknown OAD segment type ! Got {info.OADSegmentType} but expected value in range 0-2");
                position += OADSegmentInformation.Length;
                continue;
            }
            if (!Fits(info, imgData.Length - position)) return false;
            var end = position + (int)info.OADPayloadLength;
            sections.Add(new(fileHeader, info, imgData.AsMemory()[(position + OADSegmentInformation.Length)..end]));
            position = end;
        }
        LogSections();
        return true;
    }

    private static bool Fits(OADSegmentInformation info, int room)
    {
        var length = info.OADPayloadLength;
        if (length < OADSegmentInformation.Length)
        {
            log.Warn($"A segment of {length} bytes is shorter than its own information");
            return false;
        }
        switch (info.OADSegmentType)
        {
            case OADDefines.SEGMENT_TYPE_BOUNDARY_INFO when length != OADBoundaryInformation.Length:
                log.Warn("Boundary info segment not of right size");
                break;
            case OADDefines.SEGMENT_TYPE_CONTIGUOUS_INFO when length != OADContiguousImageInformation.Length: // as in every real image
                log.Info($"Contiguous info segment not of right size. Payload length: {length} " +
                    $"sizeOf OADContiguousImageInformation: {OADContiguousImageInformation.Length}");
                break;
        }
        if (length <= room) return true;
        log.Warn(info.OADSegmentType switch
        {
            OADDefines.SEGMENT_TYPE_BOUNDARY_INFO => "The segment length field was longer than the actual data !",
            OADDefines.SEGMENT_TYPE_CONTIGUOUS_INFO => "Not contiguous image info, length too long !",
            _ => "Security info out of bounds, length too long !",
        });
        return false;
    }

    private void LogSections()
    {
        if (!log.IsDebugEnabled) return;
        log.Debug(ToString());
        log.Debug($"Total Sections in file : {sections.Count}");
        foreach (var (index, section) in sections.Index()) log.Debug($"Section {index}\n{section}");
    }
}
