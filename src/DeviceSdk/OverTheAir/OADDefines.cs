namespace DeviceSdk.OverTheAir;

/// <summary>Names and numbers of the radio chip's profile for image downloads over the air.</summary>
public static partial class OADDefines
{
    public const string OAD_SERVICE = "f000ffc0-0451-4000-b000-000000000000";

    /// <summary>Takes the image's header; answers whether the device wants the image.</summary>
    public const string OAD_IMAGE_NOTIFY_CHARACTERISTIC = "f000ffc1-0451-4000-b000-000000000000";

    /// <summary>Takes the blocks of the image.</summary>
    public const string OAD_IMAGE_BLOCK_REQUEST_CHARACTERISTIC = "f000ffc2-0451-4000-b000-000000000000";
    public const string OAD_COUNT_CHARACTERISTIC = "f000ffc3-0451-4000-b000-000000000000";
    public const string OAD_STATUS_CHARACTERISTIC = "f000ffc4-0451-4000-b000-000000000000";

    /// <summary>Takes commands of one byte; answers them and asks for blocks.</summary>
    public const string OAD_CONTROL_CHARACTERISTIC = "f000ffc5-0451-4000-b000-000000000000";

    public const byte TOAD_CONTROL_CMD_GET_BLOCK_SIZE = 0x01;
    public const byte TOAD_CONTROL_CMD_START_OAD_PROCESS = 0x03;
    public const byte TOAD_CONTROL_CMD_ENABLE_OAD_IMAGE_CMD = 0x04;
    public const byte TOAD_CONTROL_CMD_CANCEL_OAD = 0x05;
    public const byte TOAD_CONTROL_CMD_GET_DEVICE_TYPE_CMD = 0x10;

    /// <summary>Only from the device: what became of the last block, and which one it wants next.</summary>
    public const byte TOAD_CONTROL_CMD_IMAGE_BLOCK_WRITE_CHAR_RESPONSE = 0x12;

    public const byte EOAD_STATUS_CODE_SUCCESS = 0;
    public const byte EOAD_STATUS_CODE_CRC_ERR = 1;
    public const byte EOAD_STATUS_CODE_FLASH_ERR = 2;
    public const byte EOAD_STATUS_CODE_BUFFER_OFL = 3;
    public const byte EOAD_STATUS_CODE_ALREADY_STARTED = 4;
    public const byte EOAD_STATUS_CODE_NOT_STARTED = 5;
    public const byte EOAD_STATUS_CODE_DL_NOT_COMPLETE = 6;
    public const byte EOAD_STATUS_CODE_NO_RESOURCES = 7;
    public const byte EOAD_STATUS_CODE_IMAGE_TOO_BIG = 8;
    public const byte EOAD_STATUS_CODE_INCOMPATIBLE_IMAGE = 9;
    public const byte EOAD_STATUS_CODE_INVALID_FILE = 10;
    public const byte EOAD_STATUS_CODE_INCOMPATIBLE_FILE = 11;
    public const byte EOAD_STATUS_CODE_AUTH_FAIL = 12;
    public const byte EOAD_STATUS_CODE_EXT_NOT_SUPPORTED = 13;
    public const byte EOAD_STATUS_CODE_DL_COMPLETE = 14;
    public const byte EOAD_STATUS_CODE_CCCD_NOT_ENABLED = 15;
    public const byte EOAD_STATUS_CODE_IMG_ID_TIMEOUT = 16;

    /// <summary>By status; the last one stands for a cancel from this side, which has no code of its own.</summary>
    public static readonly IReadOnlyList<string> EOAD_STATUS_STRINGS =
    [
        "OAD Succeeded",
        "The downloaded image’s CRC doesn’t match the one expected from the metadata",
        "Flash function failure such as flashOpen/flashRead/flash write/flash erase",
        "The block number of the received packet doesn’t match the one requested, an overflow has occurred.",
        "OAD start command received, while OAD is already is progress",
        "OAD data block received with OAD start process",
        "OAD enable command received without complete OAD image download",
        "Memory allocation fails/ used only for backward compatibility",
        "Image is too big",
        "Stack and flash boundary mismatch, program entry mismatch",
        "Invalid image ID received",
        "BIM/image header/firmware version mismatch",
        "Start OAD process / Image Identify message/image payload authentication/validation fail",
        "Data length extension or OAD control point characteristic not supported",
        "OAD image payload download complete",
        "Internal (target side) error code used to halt the process if a CCCD has not been enabled",
        "OAD Image ID has been tried too many times and has timed out. Device will disconnect.",
        "OAD cancel message was sent from the application.",
    ];

    /// <summary>By <see cref="OADClientState"/>.</summary>
    public static readonly IReadOnlyList<string> EOAD_STATE_STRINGS =
    [
        "Initializing",
        "Peripheral not connected anymore",
        "OAD Service is missing on peripheral",
        "Ready",
        "Get device type command sent",
        "Got device type response received",
        "OAD block size request sent",
        "OAD block size response received",
        "Header sent",
        "Header OK received",
        "Header FAIL received",
        "OAD Start download process sent",
        "Image transfer in progress",
        "Image transfer failed",
        "Image transfer completed",
        "OAD enable new image command sent",
        "Feedback complete OK",
        "Feedback complete FAILED",
        "Disconnect during download !",
        "Device disconnect, OAD complete !",
        "RSSI getting too low to program !",
    ];

    internal static string StatusText(byte status) =>
        status < EOAD_STATUS_STRINGS.Count ? EOAD_STATUS_STRINGS[status] : $"Unknown status: {status}";

    internal static string StateText(OADClientState state) =>
        (int)state < EOAD_STATE_STRINGS.Count ? EOAD_STATE_STRINGS[(int)state] : $"Unknown state: {(int)state}";
}
