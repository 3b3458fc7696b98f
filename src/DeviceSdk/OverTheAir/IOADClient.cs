namespace DeviceSdk.OverTheAir;

/// <summary>The app's side of image downloads over the air, for one device. The device's answers drive it.</summary>
public interface IOADClient
{
    /// <summary>Comes in the frame after the block; the values are those of that moment.</summary>
    event Action<IOADClient, OADClientProgressValues>? OnProgressUpdated;

    /// <summary>Comes in the frame after the change, with the state as it was then.</summary>
    event Action<IOADClient, OADClientState>? OnProcessStateChanged;

    /// <summary>A transfer has begun and wants long packets.</summary>
    event Action? RequestMTUSizeForTransfer;

    OADClientState State { get; }
    OADTransferStats TransferStats { get; }
    OADTransferStats.StatsMode StatsMode { get; set; }

    /// <summary>What the device said of itself when the last transfer began.</summary>
    uint OADDeviceID { get; }

    /// <summary>Whether the device runs its boot loader instead of its firmware.</summary>
    bool IsBootLoader { get; set; }

    /// <summary>Some firmware asks twice for one block: the second request of a block that has left is not answered.</summary>
    bool ToggleReducedTransmissionOfDuplicatePackages { get; set; }

    /// <summary>The device has answered everything and can take an image.</summary>
    void HandleInterrogationCompleted();

    void StartOAD(IOADImageReader imageData, ImageDataType imgDataType);
    void CancelOAD();
}

public enum ImageDataType
{
    Firmware = 0,
    Assetpack = 1,
}

public enum OADClientState
{
    Initializing = 0,
    PeripheralNotConnected = 1,
    OADServiceMissingOnPeripheral = 2,
    Ready = 3,
    GetDeviceTypeCommandSent = 4,
    GetDeviceTypeResponseReceived = 5,
    BlockSizeRequestSent = 6,
    GotBlockSizeResponse = 7,
    HeaderSent = 8,
    HeaderOK = 9,
    HeaderFailed = 10,
    OADProcessStartCommandSent = 11,
    ImageTransfer = 12,
    ImageTransferFailed = 13,
    ImageTransferOK = 14,
    EnableOADImageCommandSent = 15,
    CompleteFeedbackOK = 16,
    CompleteFeedbackFailed = 17,
    DisconnectedDuringDownload = 18,
    OADCompleteIncludingDisconnect = 19,
    RSSIGettingLow = 20,
    ImageTransferCancelled = 21,
}

public record struct OADClientProgressValues
{
    /// <summary>Bytes of the image in one block.</summary>
    public uint CurrentBlockSize { get; set; }

    /// <summary>The block that the device wants now, and the one before; all ones before the first.</summary>
    public uint CurrentBlock { get; set; }
    public uint LastBlockSent { get; set; }

    /// <summary>Where the current block begins in the image.</summary>
    public uint CurrentByte { get; set; }

    /// <summary>Whole blocks; what is left of the image makes one more.</summary>
    public uint TotalBlocks { get; set; }
    public uint TotalBytes { get; set; }
    public float PercentProgress { get; set; }

    /// <summary>Not measured here: see <see cref="OADTransferStats"/>.</summary>
    public float CurrentBytesPerSecond { get; set; }

    /// <summary>Local time in days since the end of 1899.</summary>
    public double StartDownloadTime { get; set; }

    /// <summary>In days.</summary>
    public double TotalDownloadTime { get; set; }
}
