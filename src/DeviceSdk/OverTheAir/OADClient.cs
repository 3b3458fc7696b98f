using System.Buffers.Binary;
using Bridges.Bluetooth;
using Engine.Time;
using Foundation.Logging;
using static DeviceSdk.OverTheAir.OADClientState;
using static DeviceSdk.OverTheAir.OADDefines;

namespace DeviceSdk.OverTheAir;

/// <summary>
/// Sends an image to a device block by block, as the device asks for them. An answer that is not expected changes nothing,
/// so that a late one cannot revive a cancelled transfer.
/// </summary>
public sealed class OADClient : IOADClient
{
    private const uint None = uint.MaxValue;
    private const int BlockNumberLength = sizeof(uint);
    private const uint ByteRateWindow = 10, RepeatRateWindow = 1000;

    private static readonly ILog log = LogManager.GetLogger<OADClient>();

    private readonly IBleDevice bleDevice;
    private readonly HashSet<uint> transmittedBlocks = [];
    private uint blockWaitingForTransmission = None;
    private IOADImageReader? imgData;
    private ImageDataType currentTransferingImageDataType;
    private OADClientProgressValues progress;
    private byte[] blockPacket = [];
    private bool awaitsEnableResponse, progressIsQueued;

    public OADClient(IBleDevice bleDevice)
    {
        this.bleDevice = bleDevice;
        Subscribe();
    }

    public event Action<IOADClient, OADClientProgressValues>? OnProgressUpdated;
    public event Action<IOADClient, OADClientState>? OnProcessStateChanged;
    public event Action? RequestMTUSizeForTransfer;

    public OADClientState State { get; private set; } = Initializing;
    public OADTransferStats TransferStats { get; } = new();
    public OADTransferStats.StatsMode StatsMode { get; set; } = OADTransferStats.StatsMode.WindowCaptureOnly;
    public uint OADDeviceID { get; private set; }
    public bool IsBootLoader { get; set; }
    public bool ToggleReducedTransmissionOfDuplicatePackages { get; set; }

    /// <summary>How often a block was asked for again.</summary>
    public int RepeatCounter { get; private set; }

    /// <summary>Why the device refused an image or a block.</summary>
    public byte lastErrorCode { get; private set; }

    private bool IsTransferring =>
        awaitsEnableResponse || State is (>= GetDeviceTypeCommandSent and <= HeaderOK) or OADProcessStartCommandSent or ImageTransfer;

    public void Subscribe()
    {
        bleDevice.ConnectionStateChanged += HandleConnectionState;
        bleDevice.PacketReceived += HandlePacketReceived;
        bleDevice.PacketTransmitted += HandlePacketTransmitted;
    }

    public void Unsubscribe()
    {
        bleDevice.ConnectionStateChanged -= HandleConnectionState;
        bleDevice.PacketReceived -= HandlePacketReceived;
        bleDevice.PacketTransmitted -= HandlePacketTransmitted;
    }

    public void HandleInterrogationCompleted() => State = Ready;

    public void StartOAD(IOADImageReader imageData, ImageDataType imgDataType)
    {
        log.Info($"Starting OAD image transfer with data type {imgDataType}");
        currentTransferingImageDataType = imgDataType;
        if (State != Ready) log.Error($"Device is not ready OADClientState:{State}");
        imgData = imageData ?? throw new NullReferenceException("ITOADImageReader argument to StartOAD cannot be null");
        progress = new()
        {
            TotalBytes = (uint)imageData.GetRAWData().Length,
            StartDownloadTime = Clock.LocalNow.ToOADate(),
            LastBlockSent = None,
        };
        // The blocks that were sent of an earlier image say nothing about this one.
        transmittedBlocks.Clear();
        (blockWaitingForTransmission, awaitsEnableResponse) = (None, false);
        log.Debug($"SendGetDeviceTypeCommand: OADClient: OAD Control TX: {TOAD_CONTROL_CMD_GET_DEVICE_TYPE_CMD:X2}");
        Write(OAD_CONTROL_CHARACTERISTIC, [TOAD_CONTROL_CMD_GET_DEVICE_TYPE_CMD]);
        State = GetDeviceTypeCommandSent;
        RequestMTUSizeForTransfer?.Invoke();
    }

    public void CancelOAD()
    {
        Command(TOAD_CONTROL_CMD_CANCEL_OAD, ImageTransferCancelled);
        awaitsEnableResponse = false;
        SendStateChangedWithErrorBasedOnState((byte)(EOAD_STATUS_STRINGS.Count - 1));
    }

    private void HandlePacketReceived(PacketReceivedEventArgs packet)
    {
        if (!IsSame(packet.Service, OAD_SERVICE)) return;
        if (IsSame(packet.GattCharacteristic, OAD_CONTROL_CHARACTERISTIC))
        {
            log.Debug($"OADClient: OAD Control RX: {Text(packet.Data)} {packet.GattCharacteristic}");
            if (HasContents(packet.Data)) HandleControl(packet.Data!);
        }
        else if (IsSame(packet.GattCharacteristic, OAD_IMAGE_NOTIFY_CHARACTERISTIC))
        {
            log.Debug($"OADClient: OAD Identify RX: {Text(packet.Data)} {packet.GattCharacteristic}");
            if (HasContents(packet.Data)) HandleIdentifyStatus(packet.Data![0]);
        }
        else if (IsSame(packet.GattCharacteristic, OAD_IMAGE_BLOCK_REQUEST_CHARACTERISTIC))
            log.Debug($"OADClient: OAD Block RX: {Text(packet.Data)} {packet.GattCharacteristic}");
    }

    private void HandleControl(ReadOnlySpan<byte> data)
    {
        if (data.Length < LengthOf(data[0]))
        {
            log.Warn($"A control packet of {data.Length} bytes has been cut off");
            return;
        }
        switch (data[0])
        {
            case TOAD_CONTROL_CMD_IMAGE_BLOCK_WRITE_CHAR_RESPONSE:
                HandleBlockRequest(data[1], BinaryPrimitives.ReadUInt32LittleEndian(data[2..]));
                break;
            case TOAD_CONTROL_CMD_GET_DEVICE_TYPE_CMD when State == GetDeviceTypeCommandSent:
                OADDeviceID = BinaryPrimitives.ReadUInt32BigEndian(data[1..]);
                Enter(GetDeviceTypeResponseReceived);
                break;
            case TOAD_CONTROL_CMD_GET_BLOCK_SIZE when State == BlockSizeRequestSent:
                HandleBlockSize(BinaryPrimitives.ReadUInt16LittleEndian(data[1..]));
                break;
            case TOAD_CONTROL_CMD_ENABLE_OAD_IMAGE_CMD when awaitsEnableResponse:
                progress.TotalDownloadTime = Clock.LocalNow.ToOADate() - progress.StartDownloadTime;
                var status = data[1];
                awaitsEnableResponse = false;
                if (status == EOAD_STATUS_CODE_SUCCESS) Enter(CompleteFeedbackOK);
                else Fail(CompleteFeedbackFailed, status);
                break;
        }
    }

    private void HandleBlockSize(ushort announced)
    {
        if (announced <= BlockNumberLength)
        {
            log.Error($"A block of {announced} bytes has no room for any of the image");
            lastErrorCode = EOAD_STATUS_CODE_NO_RESOURCES;
            Fail(ImageTransferFailed, lastErrorCode);
            return;
        }
        progress.CurrentBlockSize = announced - (uint)BlockNumberLength;
        progress.TotalBlocks = progress.TotalBytes / progress.CurrentBlockSize;
        log.Debug($"OADClient: OAD block size response: {progress.CurrentBlockSize}");
        Enter(GotBlockSizeResponse);
    }

    private void HandleIdentifyStatus(byte status)
    {
        if (State != HeaderSent) return;
        if (status != EOAD_STATUS_CODE_SUCCESS)
        {
            log.Debug("Failed, we have to stop");
            lastErrorCode = status;
            Fail(HeaderFailed, status);
            return;
        }
        log.Debug("Success, we can start the OAD process !");
        State = HeaderOK;
        OadStatMachineIterate();
    }

    private void HandleBlockRequest(byte status, uint number)
    {
        if (State is not (OADProcessStartCommandSent or ImageTransfer)) return;
        progress.CurrentBlock = number;
        if (progress.LastBlockSent != None && number <= progress.LastBlockSent)
        {
            RepeatCounter++;
            TransferStats.RepeatRequest(number, progress.CurrentBlockSize);
            log.Debug($"Repeat Requested - LastBlockSent({progress.LastBlockSent}) >= CurrentBlock({number})");
        }
        progress.LastBlockSent = number;
        log.Debug($"OADClient: OAD Image Block write char response: {number} last status {status}");
        switch (status)
        {
            case EOAD_STATUS_CODE_SUCCESS:
                if (State != ImageTransfer)
                {
                    State = ImageTransfer;
                    SendStateChanged();
                }
                OadStatMachineIterate();
                break;
            case EOAD_STATUS_CODE_DL_COMPLETE:
                State = ImageTransferOK;
                OadStatMachineIterate();
                TransferStats.EndSession();
                break;
            default:
                FailTransfer(status);
                break;
        }
    }

    private void HandleConnectionState()
    {
        if (bleDevice.Connectivity != DeviceConnectionState.Disconnected) return;
        log.Debug($"Connection state is Disconnected, OADClient state is {State}");
        IsBootLoader = false; // a device that comes back runs its firmware again
        if (State is EnableOADImageCommandSent or CompleteFeedbackOK) Enter(OADCompleteIncludingDisconnect);
        else if (IsTransferring) Fail(DisconnectedDuringDownload, EOAD_STATUS_CODE_DL_NOT_COMPLETE);
        else Enter(DisconnectedDuringDownload); // no download: nothing to complain about
        awaitsEnableResponse = false;
        log.Debug($"Connection state modified, new state: {State}");
    }

    private void HandlePacketTransmitted(PacketTransmittedEventArgs packet)
    {
        if (blockWaitingForTransmission == None || !IsSame(packet.Service, OAD_SERVICE)) return;
        transmittedBlocks.Add(blockWaitingForTransmission);
        blockWaitingForTransmission = None;
    }

    /// <summary>Tells the listeners, then does what comes next.</summary>
    private void Enter(OADClientState state)
    {
        State = state;
        SendStateChanged();
        OadStatMachineIterate();
    }

    private void OadStatMachineIterate()
    {
        log.Debug($"OadStatMachineIterate, state: {State}");
        switch (State)
        {
            case GetDeviceTypeResponseReceived:
                Command(TOAD_CONTROL_CMD_GET_BLOCK_SIZE, BlockSizeRequestSent);
                SendStateChanged();
                break;
            case GotBlockSizeResponse:
                SendHeader();
                break;
            case HeaderOK:
                Command(TOAD_CONTROL_CMD_START_OAD_PROCESS, OADProcessStartCommandSent);
                progress.LastBlockSent = None;
                TransferStats.StartSession(progress.CurrentBlockSize, progress.TotalBytes, ByteRateWindow, RepeatRateWindow, StatsMode);
                SendStateChanged();
                break;
            case ImageTransfer:
                SendOadNextImageBlock();
                break;
            case ImageTransferOK:
                (progress.CurrentBlock, progress.CurrentByte) = (progress.TotalBlocks, progress.TotalBytes);
                SendProgress();
                SendStateChanged();
                awaitsEnableResponse = true;
                Command(TOAD_CONTROL_CMD_ENABLE_OAD_IMAGE_CMD, EnableOADImageCommandSent);
                // A device that has a new asset pack does not restart: it is let out of the download.
                if (currentTransferingImageDataType == ImageDataType.Assetpack)
                    Command(TOAD_CONTROL_CMD_CANCEL_OAD, ImageTransferCancelled);
                break;
        }
    }

    private void SendHeader()
    {
        if (imgData is null)
        {
            log.Error("Cannot send OAD image header, image data is NULL!");
            return;
        }
        var packet = imgData.GetHeader().ToIdentifyPacket();
        log.Debug($"OADClient: OAD Image Identify TX: {Text(packet)}");
        Write(OAD_IMAGE_NOTIFY_CHARACTERISTIC, packet);
        State = HeaderSent;
        SendStateChanged();
    }

    private void SendOadNextImageBlock()
    {
        var number = progress.CurrentBlock;
        var image = imgData!.GetRAWData();
        var start = (long)number * progress.CurrentBlockSize;
        if (start >= image.Length)
        {
            log.Error($"The device asks for block {number}, which lies outside the image");
            Write(OAD_CONTROL_CHARACTERISTIC, [TOAD_CONTROL_CMD_CANCEL_OAD]); // otherwise the device goes on asking
            FailTransfer(EOAD_STATUS_CODE_BUFFER_OFL);
            return;
        }
        if (!transmittedBlocks.Remove(number) && number != blockWaitingForTransmission) SendBlock(number, image.AsSpan((int)start));
        SendProgress();
    }

    private void SendBlock(uint number, ReadOnlySpan<byte> rest)
    {
        progress.CurrentByte = number * progress.CurrentBlockSize;
        progress.PercentProgress = progress.CurrentByte * 100f / progress.TotalBytes;
        var data = rest[..(int)Math.Min(progress.CurrentBlockSize, rest.Length)];
        // One packet serves all blocks of the same length: the radio has read it when the call returns.
        if (blockPacket.Length != BlockNumberLength + data.Length) blockPacket = new byte[BlockNumberLength + data.Length];
        BinaryPrimitives.WriteUInt32LittleEndian(blockPacket, number);
        data.CopyTo(blockPacket.AsSpan(BlockNumberLength));
        log.Debug($"OADClient: OAD Block TX: {Text(blockPacket)}, length {blockPacket.Length}");
        if (ToggleReducedTransmissionOfDuplicatePackages)
        {
            blockWaitingForTransmission = number;
            bleDevice.SendPacketNotifyOnDataTransmitted(OAD_SERVICE, OAD_IMAGE_BLOCK_REQUEST_CHARACTERISTIC, blockPacket, (int)number,
                softAck: false);
        }
        else Write(OAD_IMAGE_BLOCK_REQUEST_CHARACTERISTIC, blockPacket);
        TransferStats.SentBlock(number, progress.CurrentBlockSize);
    }

    private void Command(byte opcode, OADClientState next)
    {
        log.Debug($"OADClient: OAD Control TX: {opcode:X2}");
        Write(OAD_CONTROL_CHARACTERISTIC, [opcode]);
        State = next;
    }

    private void Write(string characteristic, byte[] data) =>
        bleDevice.SendPacket(OAD_SERVICE, characteristic, data, group: 0, SendFlags.None, packetID: -1);

    private void SendStateChanged()
    {
        var state = State;
        log.Info($"State changed to: {StateText(state)}({(int)state})");
        progressIsQueued = false; // later progress is reported after this change
        Loop.Next(Phase.EachFrame, () => OnProcessStateChanged?.Invoke(this, state));
    }

    /// <summary>
    /// Reports the progress once a frame. Hundreds of blocks can leave in that time, and the values are read when the report
    /// runs.
    /// </summary>
    private void SendProgress()
    {
        if (progressIsQueued) return;
        progressIsQueued = true;
        Loop.Next(Phase.EachFrame, () =>
        {
            progressIsQueued = false;
            OnProgressUpdated?.Invoke(this, progress);
        });
    }

    private void FailTransfer(byte status)
    {
        lastErrorCode = status;
        Fail(ImageTransferFailed, status);
        TransferStats.EndSession();
    }

    private void Fail(OADClientState state, byte status)
    {
        State = state;
        SendStateChangedWithErrorBasedOnState(status);
    }

    private void SendStateChangedWithErrorBasedOnState(byte status)
    {
        var received = $"\nReceived status byte: {status}\n{StatusText(status)}";
        switch (State)
        {
            case HeaderFailed:
                log.Error("Peripheral received header but would not accept, try another image and initialize again ... " +
                    $"Peripheral status : {StatusText(status)}");
                break;
            case ImageTransferFailed:
                log.Error("Image transfer failed during programming ...");
                break;
            case CompleteFeedbackFailed:
                log.Error("Download to peripheral went OK, but peripheral would not start, " +
                    "please initialize a new OADClient and run the process again !");
                break;
            case DisconnectedDuringDownload:
                log.Error($"Peripheral disconnected during download .. Please try and reconnect.{received}");
                break;
            case ImageTransferCancelled:
                log.Error($"Image transfer cancelled from application during download .. Start a new transfer whenever.{received}");
                break;
            default:
                log.Error($"Unknown error code during programming ...{received}");
                log.Error($"Unknown error code during programming ... State received: {State}");
                break;
        }
        SendStateChanged();
    }

    /// <summary>How many bytes of an answer are read.</summary>
    private static int LengthOf(byte command) => command switch
    {
        TOAD_CONTROL_CMD_IMAGE_BLOCK_WRITE_CHAR_RESPONSE => 2 + BlockNumberLength,
        TOAD_CONTROL_CMD_GET_DEVICE_TYPE_CMD => 5,
        TOAD_CONTROL_CMD_GET_BLOCK_SIZE => 3,
        TOAD_CONTROL_CMD_ENABLE_OAD_IMAGE_CMD => 2,
        _ => 1,
    };

    private static bool HasContents(byte[]? data)
    {
        if (data is { Length: > 0 }) return true;
        log.Error("Contents of received packet is null/empty!");
        return false;
    }

    private static bool IsSame(string a, string b) => a.Equals(b, StringComparison.OrdinalIgnoreCase);

    /// <summary>Lists the bytes in angle brackets, with a space after every eight characters.</summary>
    private static string Text(byte[]? data) =>
        data is null ? "NULL" : string.Join(' ', $"<{Convert.ToHexString(data)}>".Chunk(8).Select(part => new string(part)));
}
