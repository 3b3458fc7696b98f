using System.Text;

namespace DeviceSdk.OverTheAir;

/// <summary>Describes images in words, for the log and for developers.</summary>
internal static class OADImageText
{
    private static readonly string[] wirelessStandards =
    [
        " [Bluetooth Low Energy]", " [802.15.4 Sub-One]", " [802.15.4 2.4GHz]", " [ZigBee]", " [RF4CE]", " [Thread]", " [Easy Link]",
    ];

    private static readonly string[] imageTypes =
    [
        "Persistent Application (0x00)", "Application (0x01)", "Stack (0x02)", "App + Stack Merged (0x03)", "Network Processor (0x04)",
        "Bluetooth Low Energy Factory Image (0x05)", "Boot Loader Image (0x06)",
    ];

    public static string Of(OADImageHeader header)
    {
        var information = header.OADImageInformation.Span;
        var version = header.OADImageSoftwareVersion.Span;
        var text = new StringBuilder();
        text.Append($"Image info:\n");
        text.Append($"Image identification: {Encoding.Latin1.GetString(header.OADImageIdentificationValue.Span)}\n");
        text.Append($"Image CRC32: 0x{header.OADImageCRC32:X8}\n");
        text.Append($"Image BIM Version: {header.OADImageBIMVersion}\n");
        text.Append($"Image Header Version: {header.OADImageHeaderVersion}\n");
        text.Append($"Image Wireless Standard: {Wireless(header.OADImageWirelessTechnology)}\n");
        if (information.Length == 4)
        {
            text.Append($"Image Information:\n");
            text.Append($"  - Image Copy Status: {CopyStatus(information[0])}\n");
            text.Append($"  - Image CRC Status: {CrcStatus(information[1])}\n");
            text.Append($"  - Image Type: {(information[2] < imageTypes.Length ? imageTypes[information[2]] : Unknown(information[2]))}");
            text.Append($"\n  - Image Number: {information[3]:X2}\n");
        }
        text.Append($"Image Validation: 0x{header.OADImageValidation:X8}\n");
        text.Append($"Image Length: {header.OADImageLength}(0x{header.OADImageLength:X8}) Bytes\n");
        text.Append($"Image Program Entry Address: 0x{header.OADImageProgramEntryAddress:X8}\n");
        if (version.Length == 4)
            text.Append(
                $"Image Software Version: App:{Digits(version[3])}.{Digits(version[2])} " +
                $"Stack: {Digits(version[1])}.{Digits(version[0])}\n");
        text.Append($"Image End Address: 0x{header.OADImageEndAddress:X8}\n");
        text.Append($"Image Header Length: {header.OADImageHeaderLength}(0x{header.OADImageHeaderLength:X8})\n");
        return text.ToString();
    }

    public static string Of(OADSection section)
    {
        var info = section.SegmentInfo;
        var text = new StringBuilder();
        var kind = info.OADSegmentType switch
        {
            OADDefines.SEGMENT_TYPE_BOUNDARY_INFO => "Boundary information",
            OADDefines.SEGMENT_TYPE_CONTIGUOUS_INFO => "Contiguous information",
            _ => "Unknown",
        };
        text.Append($"Segment type: {kind} (0x{info.OADSegmentType:X2})\n");
        text.Append($"Wireless Standard:{Wireless(info.OADWirelessTechnology)} 0x{info.OADWirelessTechnology:X4}\n");
        text.Append($"Payload Length: {info.OADPayloadLength} (0x{info.OADPayloadLength:X8})\n");
        switch (info.OADSegmentType)
        {
            case OADDefines.SEGMENT_TYPE_BOUNDARY_INFO:
                var boundary = section.GetDataAsBoundaryInformation();
                text.Append($"Stack Entry Address: 0x{boundary.OADBoundaryStackEntryAddress:X8}\n");
                text.Append($"ICALL_STACK0_ADDR: 0x{boundary.OADBoundaryICALL_STACK0_ADDR:X8}\n");
                text.Append($"RAM_START_ADDR: 0x{boundary.OADBoundaryRAM_START_ADDR:X8}\n");
                text.Append($"RAM_END_ADDR: 0x{boundary.OADBoundaryRAM_END_ADDR:X8}\n");
                break;
            case OADDefines.SEGMENT_TYPE_CONTIGUOUS_INFO:
                text.Append($"Entry Address: 0x{section.GetDataAsContiguousImageInformation().OADStackEntryAddress:X8}\n");
                break;
            case OADDefines.SEGMENT_TYPE_SECURITY_INFO:
                Add(text, section.GetDataAsSecurityImageInformation());
                break;
        }
        text.Append($"\n");
        return text.ToString();
    }

    private static void Add(StringBuilder text, OADSecureFWInformation security)
    {
        var kind = security.OADVersion switch { 1 => "ECDSA P-256 Signature", 2 => "AES 128-CBC Signature", _ => "Reserved" };
        text.Append($"Security Version: {security.OADVersion} {kind}\n");
        text.Append($"Time-stamp: {security.OADTimeStamp} (0x{security.OADTimeStamp:X8})\n");
        text.Append($"Sign Payload: \n");
        var signer = security.OADSignPayload.OADSignerInformation.Select((part, place) => part.ToString(place == 0 ? "D" : "X2"));
        text.Append($"Signer Information : {string.Join(",", signer)}\n");
        text.Append($"Signature : ");
        foreach (var (place, part) in security.OADSignPayload.OADSignature.Index())
            text.Append($"0x{part:X2}{(place is 16 or 32 or 48 ? "\n" : "")}");
        text.Append($"\n");
    }

    /// <summary>The first standard whose bit is cleared.</summary>
    private static string Wireless(ushort bits)
    {
        for (var bit = 0; bit < wirelessStandards.Length; bit++)
            if ((bits >> bit & 1) == 0) return wirelessStandards[bit];
        return "";
    }

    private static string CopyStatus(byte status) => status switch
    {
        OADDefines.TOAD_IMAGE_COPY_STATUS_IMAGE_COPIED => "Image copied",
        OADDefines.TOAD_IMAGE_COPY_STATUS_IMAGE_TO_BE_COPIED =>
            "Image to be copied to on-chip flash at location indicated in the image header",
        OADDefines.TOAD_IMAGE_COPY_STATUS_NO_ACTION_NEEDED => "Default status, no action needed",
        _ => Unknown(status),
    };

    private static string CrcStatus(byte status) => status switch
    {
        OADDefines.TOAD_IMAGE_CRC_STATUS_INVALID => "CRC invalid",
        OADDefines.TOAD_IMAGE_CRC_STATUS_VALID => "CRC valid",
        OADDefines.TOAD_IMAGE_CRC_STATUS_NOT_CALCULATED_YET => "CRC not calculated yet",
        _ => Unknown(status),
    };

    private static string Unknown(byte value) => $"Unknown, byte value: {value}";

    /// <summary>The two digits of the byte are stored in reverse order.</summary>
    private static string Digits(byte value) => $"{value & 0x0F:X}{value >> 4:X}";
}
