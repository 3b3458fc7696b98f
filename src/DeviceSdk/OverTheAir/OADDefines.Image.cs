namespace DeviceSdk.OverTheAir;

// What the bytes of an image's header and segments mean.
public static partial class OADDefines
{
    /// <summary>Length of the extract of the header with which a download begins.</summary>
    public const int EOAD_IMAGE_IDENTIFY_PACKAGE_LEN = 22;

    public const string EOAD_IMAGE_INFO_CC2640R2 = "OAD IMG ";
    public const string EOAD_IMAGE_INFO_CC26x2R1 = "CC26x2R1";
    public const string EOAD_IMAGE_INFO_CC13x2R1 = "CC13x2R1";

    // Radio standards, one bit each; in an image the bit of a supported one is cleared.
    public const ushort TOAD_WIRELESS_STD_BLE = 1;
    public const ushort TOAD_WIRELESS_STD_802_15_4_SUB_ONE = 2;
    public const ushort TOAD_WIRELESS_STD_802_15_4_2_POINT_4 = 4;
    public const ushort TOAD_WIRELESS_STD_ZIGBEE = 8;
    public const ushort TOAD_WIRELESS_STD_RF4CE = 16;
    public const ushort TOAD_WIRELESS_STD_THREAD = 32;
    public const ushort TOAD_WIRELESS_STD_EASY_LINK = 64;

    public const byte TOAD_IMAGE_COPY_STATUS_NO_ACTION_NEEDED = 0xFF;
    public const byte TOAD_IMAGE_COPY_STATUS_IMAGE_TO_BE_COPIED = 0xFE;
    public const byte TOAD_IMAGE_COPY_STATUS_IMAGE_COPIED = 0xFC;

    public const byte TOAD_IMAGE_VERIFICATION_STATUS_STD = 0xFF;
    public const byte TOAD_IMAGE_VERIFICATION_STATUS_SUCCESS = 0xFE;
    public const byte TOAD_IMAGE_VERIFICATION_STATUS_FAILED = 0xFC;

    public const byte TOAD_IMAGE_CRC_STATUS_INVALID = 0;
    public const byte TOAD_IMAGE_CRC_STATUS_VALID = 2;
    public const byte TOAD_IMAGE_CRC_STATUS_NOT_CALCULATED_YET = 3;

    public const byte TOAD_IMAGE_TYPE_PERSISTENT_APP = 0;
    public const byte TOAD_IMAGE_TYPE_APP = 1;
    public const byte TOAD_IMAGE_TYPE_STACK = 2;
    public const byte TOAD_IMAGE_TYPE_APP_STACK_MERGED = 3;
    public const byte TOAD_IMAGE_TYPE_NETWORK_PROC = 4;
    public const byte TOAD_IMAGE_TYPE_BLE_FACTORY_IMAGE = 5;
    public const byte TOAD_IMAGE_TYPE_BIM = 6;

    public const byte SEGMENT_TYPE_BOUNDARY_INFO = 0;
    public const byte SEGMENT_TYPE_CONTIGUOUS_INFO = 1;
    public const byte SEGMENT_TYPE_SECURITY_INFO = 3;

    // Places within a segment.
    public const int SEGMENT_TYPE_OFF_WIRELESS_STD = 1;
    public const int SEGMENT_TYPE_OFF_PAYLOAD_LEN = 4;

    public enum HwRevision
    {
        HWREV_Unknown = -1,
        HWREV_1_0 = 10,
        HWREV_1_1 = 11,
        HWREV_2_0 = 20,
        HWREV_2_1 = 21,
        HWREV_2_2 = 22,
        HWREV_2_3 = 23,
        HWREV_2_4 = 24,
    }

    public enum ChipFamily
    {
        FAMILY_Unknown = -1,
        FAMILY_CC26x0 = 0,
        FAMILY_CC13x0 = 1,
        FAMILY_CC26x1 = 2,
        FAMILY_CC26x0R2 = 3,
        FAMILY_CC13x2_CC26x2 = 4,
    }

    public enum ChipType
    {
        CHIP_TYPE_Unknown = -1,
        CHIP_TYPE_CC1310 = 0,
        CHIP_TYPE_CC1350 = 1,
        CHIP_TYPE_CC2620 = 2,
        CHIP_TYPE_CC2630 = 3,
        CHIP_TYPE_CC2640 = 4,
        CHIP_TYPE_CC2650 = 5,
        CHIP_TYPE_CUSTOM_0 = 6,
        CHIP_TYPE_CUSTOM_1 = 7,
        CHIP_TYPE_CC2640R2 = 8,
        CHIP_TYPE_CC2642 = 9,
        CHIP_TYPE_CC2644 = 10,
        CHIP_TYPE_CC2652 = 11,
        CHIP_TYPE_CC1312 = 12,
        CHIP_TYPE_CC1352 = 13,
        CHIP_TYPE_CC1352P = 14,
    }
}
