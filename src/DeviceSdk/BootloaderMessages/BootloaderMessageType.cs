namespace DeviceSdk.BootloaderMessages;

/// <summary>The command byte; a reply carries that of the command it answers.</summary>
public enum BootloaderMessageType
{
    ERASE_FLASH = 0x11,
    PROGRAM_FLASH = 0x22,
    START_APP = 0x33,
    INITIATE_LOADER = 0x44,
    GET_INFO = 0x55,
    GET_CHECKSUM = 0x66,
    GET_FLASH_STATE = 0x77,
    DISCONNECT = 0x88,
}
