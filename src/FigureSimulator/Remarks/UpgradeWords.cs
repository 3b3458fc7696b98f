using System.Buffers.Binary;
using DeviceSdk.BootloaderMessages;
using DeviceSdk.FirmwareUpgrade;
using static DeviceSdk.OverTheAir.OADDefines;

namespace FigureSimulator.Remarks;

/// <summary>What app and toys say about new software, in words for people; nothing for the thousands of packets that carry it.</summary>
internal static class UpgradeWords
{
    public const string ImageBlocks = OAD_IMAGE_BLOCK_REQUEST_CHARACTERISTIC;

    public static string? Of(bool fromApp, string service, string characteristic, byte[] data) => service switch
    {
        V3BootloaderDevice.V3_BOOTLOADER_SERVICE => fromApp ? Of(DownstreamMessage.parse(data)) : Of(UpstreamMessage.parse(data)),
        OAD_SERVICE when characteristic == OAD_IMAGE_NOTIFY_CHARACTERISTIC =>
            fromApp ? OfHeader(data) : data is [0] ? "wants the image" : "refuses the image",
        OAD_SERVICE when fromApp => OfCommand(data),
        OAD_SERVICE => OfAnswer(data),
        _ => "packet",
    };

    private static string? Of(DownstreamMessage message) => message switch
    {
        ProgramFlashData => null,
        EraseFlashReq => "erase your firmware",
        InitiateLoaderReq announced => $"take {announced.byteCount:N0} bytes",
        StartAppReq => "start your firmware",
        GetInfoReq => "who are you?",
        Disconnect => "switch off",
        _ => "packet",
    };

    private static string Of(UpstreamMessage message) => message switch
    {
        EraseFlashResp { errorCode: 0 } => "is erased",
        InitiateLoaderResp { errorCode: 0 } => "is ready for it",
        EraseFlashResp or InitiateLoaderResp => "refuses",
        ProgramFlashDone done => $"has {done.byteCount:N0} bytes",
        GetInfoResp info => $"is a flash loader {info.flashLoaderVersion}",
        _ => "packet",
    };

    private static string OfHeader(byte[] header) =>
        header.Length == EOAD_IMAGE_IDENTIFY_PACKAGE_LEN
            ? $"want {BinaryPrimitives.ReadUInt32LittleEndian(header.AsSpan(14)):N0} bytes?"
            : "packet";

    private static string OfCommand(byte[] data) => data switch
    {
        [TOAD_CONTROL_CMD_GET_DEVICE_TYPE_CMD] => "who are you?",
        [TOAD_CONTROL_CMD_GET_BLOCK_SIZE] => "how long a block?",
        [TOAD_CONTROL_CMD_START_OAD_PROCESS] => "ask for blocks",
        [TOAD_CONTROL_CMD_ENABLE_OAD_IMAGE_CMD] => "use the image",
        [TOAD_CONTROL_CMD_CANCEL_OAD] => "end the download",
        _ => "packet",
    };

    private static string? OfAnswer(byte[] data) => data switch
    {
        [TOAD_CONTROL_CMD_IMAGE_BLOCK_WRITE_CHAR_RESPONSE, EOAD_STATUS_CODE_SUCCESS, ..] => null,
        [TOAD_CONTROL_CMD_IMAGE_BLOCK_WRITE_CHAR_RESPONSE, EOAD_STATUS_CODE_DL_COMPLETE, ..] => "has the image",
        [TOAD_CONTROL_CMD_IMAGE_BLOCK_WRITE_CHAR_RESPONSE, ..] => "finds it damaged",
        [TOAD_CONTROL_CMD_GET_DEVICE_TYPE_CMD, ..] => "says who it is",
        [TOAD_CONTROL_CMD_GET_BLOCK_SIZE, var low, var high] => $"blocks of {low | high << 8} bytes",
        [TOAD_CONTROL_CMD_ENABLE_OAD_IMAGE_CMD, var status] => status == 0 ? "uses the image" : "cannot use it",
        _ => "packet",
    };
}
