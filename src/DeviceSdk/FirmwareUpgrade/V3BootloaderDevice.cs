using Bridges.Bluetooth;
using DeviceSdk.BootloaderMessages;
using DeviceSdk.Devices;
using DeviceSdk.Messages;
using Foundation.Logging;

namespace DeviceSdk.FirmwareUpgrade;

/// <summary>What an upgrade needs of a hub in its flash loader.</summary>
public interface IFlashLoaderDevice
{
    /// <param name="sequenceNumber">Comes back in <see cref="OnPacketSent"/>.</param>
    void SendMessage(DownstreamMessage message, int? sequenceNumber = null, bool useSoftAck = false);
    event Action<UpstreamMessage>? OnReceivedMessage;
    event Action<int>? OnPacketSent;
    void Disconnect();
}

/// <summary>A hub that runs its flash loader: it has no services and takes nothing but a new image.</summary>
public sealed class V3BootloaderDevice : AbstractZEKODevice, IFlashLoaderDevice
{
    public const string V3_BOOTLOADER_SERVICE = "00001625-1212-efde-1623-785feabcd123";
    public const string V3_BOOTLOADER_CHARACTERISTIC = "00001626-1212-efde-1623-785feabcd123";

    private static readonly ILog log = LogManager.GetLogger<V3BootloaderDevice>();

    private V3BootloaderDeviceInterrogationState? interrogationState;

    public V3BootloaderDevice(IBleDevice bleDevice, IZEKODeviceConfig config) : base(bleDevice, config) => DeviceInfo = new();

    public event Action<UpstreamMessage>? OnReceivedMessage;
    public event Action<int>? OnPacketSent;

    // Only hubs that run their firmware report these.
    public override event Action<IZEKODevice, HubAlertType, bool>? OnAlertStateUpdated { add { } remove { } }
    public override event Action<IZEKODevice>? OnDeviceWillSwitchOff { add { } remove { } }
    public override event Action<IZEKODevice>? OnDeviceWillDisconnect { add { } remove { } }
    public override event Action<IZEKODevice>? OnDeviceWillGoIntoBootMode { add { } remove { } }
    public override event Action<IZEKODevice, MessageErrorType, string, MessageType>? OnDidExperienceError { add { } remove { } }
    public override event Action<IZEKODevice, IZEKOService, bool>? OnServiceConnectionChanged { add { } remove { } }

    public override string BTServiceUUID => V3_BOOTLOADER_SERVICE;
    public override string BTCharacteristicUUID => V3_BOOTLOADER_CHARACTERISTIC;
    public override bool IsBootLoader => true;

    public override DeviceCompatibleProtocolSpecificationVersionType CompatibleProtocolSpecification =>
        DeviceCompatibleProtocolSpecificationVersionType.ZEDeviceCompatibleProtocolVersionBootLoaderV3x;

    public override IReadOnlyList<IZEKOService> Services => [];
    public override IReadOnlyList<IZEKOService> InterternalServices => [];
    public override IReadOnlyList<IZEKOService> ExternalServices => [];
    public override IZEKOService? FindService(IOType type, bool virtualConnection) => null;
    public override IZEKOService? FindService(int portID) => null;
    public override IZEKOService? FindVirtualService(int portID1, int portID2) => null;
    public override bool IsAlertHigh(HubAlertType type) => false;

    public override bool IsValidDeviceNameLength(string name) => throw Refused();
    public override void UpdateDeviceName(string name) => throw Refused();
    public override void SetConnectedNetworkID(int networkID) => throw Refused();
    public override void EnableBusyIndication(bool enable) => throw Refused();
    public override void EnableValueUpdates(bool enable, ValueEnableUpdateType type) => throw Refused();
    public override void UpdateValueForType(ValueUpdateType type) => throw Refused();
    public override void ResetValueForType(ValueResetType type) => throw Refused();
    public override void SetupVirtualMotorPair(uint portID1, uint portID2) => throw Refused();
    public override void DisconnectVirtualMotorPair(uint portID) => throw Refused();

    public void SendMessage(DownstreamMessage message, int? sequenceNumber = null, bool useSoftAck = false)
    {
        try
        {
            if (sequenceNumber is { } number) SendPacketWithFeedback(message.unparse(), number, useSoftAck);
            else SendPacket(message.unparse());
        }
        catch (ArgumentException error) { log.Error($"Failed to serialize message {message}", error); }
        if (message is StartAppReq or BootloaderMessages.Disconnect) MarkAsExpectingConnectionToClose();
    }

    protected override void ManufacturerDataUpdated(byte[]? data)
    {
        if (data is null) log.Debug($"Got ManufacturerData=null for device {DeviceID}");
        if (data is not { Length: >= 4 }) return;
        try { DeviceInfo?.FirmwareRevision = ZEKORevision.parse(data); }
        catch (FormatException) { log.Warn($"{DeviceID} advertises no revision: {BitConverter.ToString(data)}"); }
        if (data.Length > 4) SetSystemTypeID(data[4]);
        if (data.Length > 5) SupportedFunctions = (DeviceFunction)data[5];
    }

    protected override void DidConnect() => interrogationState = new(this, Config, UpdateDeviceState);

    protected override void DidDisconnect()
    {
        interrogationState?.DidDisconnect();
        interrogationState = null;
    }

    protected override DeviceState ComputeConnectedDeviceState() => interrogationState switch
    {
        null => DeviceState.Connecting,
        { IsOver: false } => DeviceState.Interrogating,
        _ => DeviceState.InterrogationFinished,
    };

    protected override void ReceivedPacket(byte[] data)
    {
        UpstreamMessage message;
        try { message = UpstreamMessage.parse(data); }
        catch (Exception error) when (error is ArgumentException or EndOfStreamException or FormatException)
        {
            log.Error($"Received invalid message: {BitConverter.ToString(data)}");
            return;
        }
        if (message is GetInfoResp info)
        {
            DeviceInfo?.FirmwareRevision = info.flashLoaderVersion;
            SetSystemTypeID(info.systemTypeID);
            interrogationState?.HandleMessage(info);
        }
        try { OnReceivedMessage?.Invoke(message); }
        catch (Exception error)
        {
            log.Error($"Exception occurred when handling upstream message: {error.Message}\nTrace: {error.StackTrace}");
        }
    }

    protected override void PacketTransmitted(int seqNr)
    {
        log.Debug($"PacketTransmitted: {seqNr}");
        OnPacketSent?.Invoke(seqNr);
    }

    private static NotImplementedException Refused() => new("A hub in its flash loader cannot do this.");
}
