using Bridges.Bluetooth;
using DeviceSdk.Messages;
using DeviceSdk.OverTheAir;
using Engine.Time;
using Foundation.Logging;

namespace DeviceSdk.Devices;

/// <summary>
/// What every device shares: it mirrors one Bluetooth device, works out its own state from it, and sends and receives
/// the packets of one characteristic.
/// </summary>
public abstract class AbstractZEKODevice(IBleDevice bleDevice, IZEKODeviceConfig config) : IZEKODevice
{
    private static readonly ILog log = LogManager.GetLogger<AbstractZEKODevice>();

    private readonly PacketDroppedMap packetDroppedMap = new();
    private int packetID = 1;
    private DeviceVisibilityState visibilityState = DeviceVisibilityState.Invisible;
    private bool expectingConnectionToClose;

    public event Action<IZEKODevice, DeviceState, DeviceState>? OnDeviceStateUpdated;
    public event Action<IZEKODevice, DeviceDisconnectReason>? OnDisconnected;
    public event Action<IZEKODevice, ZEKODeviceInfo>? OnDeviceInfoUpdated;
    public event Action<IZEKODevice, ZEKOManufacturerData, ZEKOManufacturerData?>? OnManufacturerDataUpdated;
    public event Action<IZEKODevice, string>? OnNameUpdated;
    public event Action<IZEKODevice, bool>? OnButtonStateUpdated;
    public event Action<IZEKODevice, int>? OnBatteryLevelPercentageUpdated;
    public event Action<IZEKODevice, int>? OnRSSIValueUpdated;
    public event Action<IZEKODevice, int>? OnHubCalculatedRSSIValueUpdated;
    public event Action<IZEKODevice, int>? OnSpeakerOnVolumeUpdated;
    public event Action<IZEKODevice, int>? OnWriteMTUSizeReceived;

    public abstract event Action<IZEKODevice, HubAlertType, bool>? OnAlertStateUpdated;
    public abstract event Action<IZEKODevice>? OnDeviceWillSwitchOff;
    public abstract event Action<IZEKODevice>? OnDeviceWillDisconnect;
    public abstract event Action<IZEKODevice>? OnDeviceWillGoIntoBootMode;
    public abstract event Action<IZEKODevice, MessageErrorType, string, MessageType>? OnDidExperienceError;
    public abstract event Action<IZEKODevice, IZEKOService, bool>? OnServiceConnectionChanged;

    /// <summary>Kept for subscribers; no device raises it.</summary>
    public event Action<IZEKODevice, string>? OnFailToAddServiceWithError { add { } remove { } }

    /// <summary>Reports state changes to the device manager, after the device's own events.</summary>
    internal Action<IZEKODevice, DeviceState, DeviceState>? StateReport { get; set; }
    internal Action<IZEKODevice, DeviceDisconnectReason>? DisconnectReport { get; set; }

    protected IZEKODeviceConfig Config { get; } = config;

    public string DeviceID { get; } = bleDevice.ID;
    public int SortingKey { get; set; }
    public DeviceSystemType SystemType { get; private set; } = DeviceSystemType.Unknown;
    public int SystemDeviceNumber { get; private set; } = -1;
    public DeviceType DeviceType => new(SystemType, SystemDeviceNumber);
    public DeviceState State { get; private set; } = DeviceState.DisconnectedNotAdvertising;
    public DeviceConnectionState ConnectionState { get; private set; } = DeviceConnectionState.Disconnected;
    public ZEKODeviceInfo? DeviceInfo { get; protected set; }
    public ZEKOManufacturerData? ManufactureData { get; protected set; }
    public DeviceFunction SupportedFunctions { get; protected set; } = DeviceFunction.Unknown;
    public int LastConnectedNetworkId { get; protected set; } = -1;

    /// <summary>Null for devices that are not updated over the air.</summary>
    public IOADClient? OADClient { get; private set; }
    public ZEKOVirtualServiceManager? VirtualServiceManger { get; protected set; }

    public IReadOnlyList<BehaviourType> DeviceBehaviours { get; private set; } = [];
    public void SetDeviceBehaviours(IReadOnlyList<BehaviourType> behaviours) => DeviceBehaviours = behaviours;

    /// <summary>The name that the device sends, without control characters: any radio nearby may have sent it.</summary>
    public string? DeviceName
    {
        get;
        protected set
        {
            var name = string.Concat((value ?? "").Where(character => !char.IsControl(character)));
            if (name == "" || name == field) return;
            field = name;
            OnNameUpdated?.Invoke(this, name);
        }
    }

    public bool ButtonPressed
    {
        get;
        protected set
        {
            if (value == field) return;
            field = value;
            OnButtonStateUpdated?.Invoke(this, value);
        }
    }

    // The following events report every value, also an unchanged one.

    public int BatteryLevel
    {
        get;
        protected set
        {
            field = value;
            OnBatteryLevelPercentageUpdated?.Invoke(this, value);
        }
    }

    public int RSSIValue
    {
        get;
        private set
        {
            field = value;
            OnRSSIValueUpdated?.Invoke(this, value);
        }
    }

    public int HubCalculatedRSSIValue
    {
        get;
        protected set
        {
            field = value;
            OnHubCalculatedRSSIValueUpdated?.Invoke(this, value);
        }
    }

    public int SpeakerVolumeValue
    {
        get;
        protected set
        {
            field = value;
            OnSpeakerOnVolumeUpdated?.Invoke(this, value);
        }
    }

    public int WriteMTUSize
    {
        get;
        private set
        {
            field = value;
            OnWriteMTUSizeReceived?.Invoke(this, value);
        }
    } = -1;

    public bool WillShutdown
    {
        get;
        set
        {
            field = value;
            if (!value) return;
            bleDevice.WillShutDown();
            UpdateConnection();
        }
    }

    public abstract string BTServiceUUID { get; }
    public abstract string BTCharacteristicUUID { get; }
    public abstract bool IsBootLoader { get; }
    public abstract DeviceCompatibleProtocolSpecificationVersionType CompatibleProtocolSpecification { get; }

    public abstract IReadOnlyList<IZEKOService> Services { get; }
    public abstract IReadOnlyList<IZEKOService> InterternalServices { get; }
    public abstract IReadOnlyList<IZEKOService> ExternalServices { get; }
    public abstract IZEKOService? FindService(IOType type, bool virtualConnection);
    public abstract IZEKOService? FindService(int portID);
    public abstract IZEKOService? FindVirtualService(int portID1, int portID2);

    public abstract bool IsValidDeviceNameLength(string name);
    public abstract void UpdateDeviceName(string name);
    public abstract bool IsAlertHigh(HubAlertType type);
    public abstract void SetConnectedNetworkID(int networkID);
    public abstract void EnableBusyIndication(bool enable);
    public abstract void EnableValueUpdates(bool enable, ValueEnableUpdateType type);
    public abstract void UpdateValueForType(ValueUpdateType type);
    public abstract void ResetValueForType(ValueResetType type);
    public abstract void SetupVirtualMotorPair(uint portID1, uint portID2);
    public abstract void DisconnectVirtualMotorPair(uint portID);

    /// <summary>Takes over what the device advertises.</summary>
    protected abstract void ManufacturerDataUpdated(byte[]? data);
    protected abstract void ReceivedPacket(byte[] data);
    protected virtual void PacketTransmitted(int seqNr) { }
    protected abstract void DidConnect();
    protected abstract void DidDisconnect();
    protected abstract DeviceState ComputeConnectedDeviceState();

    /// <summary>Begins to mirror the Bluetooth device, with all that it already knows.</summary>
    internal void Subscribe()
    {
        bleDevice.NameChanged += UpdateName;
        bleDevice.RssiChanged += UpdateRssi;
        bleDevice.ManufacturerDataChanged += UpdateManufacturerData;
        bleDevice.VisibilityStateChanged += UpdateVisibility;
        bleDevice.ConnectionStateChanged += UpdateConnection;
        bleDevice.PacketReceived += HandlePacketReceived;
        bleDevice.PacketTransmitted += HandlePacketTransmitted;
        bleDevice.PacketDropped += HandlePacketDropped;
        bleDevice.WriteMTUSize += WriteMTUSizeReceived;
        UpdateName();
        UpdateRssi();
        UpdateManufacturerData();
        UpdateVisibility();
    }

    internal void Unsubscribe()
    {
        bleDevice.NameChanged -= UpdateName;
        bleDevice.RssiChanged -= UpdateRssi;
        bleDevice.ManufacturerDataChanged -= UpdateManufacturerData;
        bleDevice.VisibilityStateChanged -= UpdateVisibility;
        bleDevice.ConnectionStateChanged -= UpdateConnection;
        bleDevice.PacketReceived -= HandlePacketReceived;
        bleDevice.PacketTransmitted -= HandlePacketTransmitted;
        bleDevice.PacketDropped -= HandlePacketDropped;
        bleDevice.WriteMTUSize -= WriteMTUSizeReceived;
        VirtualServiceManger?.Unsubscribe();
        VirtualServiceManger = null;
        (OADClient as OADClient)?.Unsubscribe();
    }

    public void Connect()
    {
        // An attempt to disconnect that had no effect must not explain the next loss of the link.
        expectingConnectionToClose = false;
        log.Debug($"Connecting using send strategy {SendStrategyForDevice}");
        bleDevice.Connect(SendStrategyForDevice);
    }

    public void Disconnect()
    {
        log.Info("Device was disconnected");
        bleDevice.Disconnect();
        MarkAsExpectingConnectionToClose();
    }

    /// <summary>Marks the next disconnection as requested.</summary>
    public void MarkAsExpectingConnectionToClose() => expectingConnectionToClose = true;

    /// <summary>How this kind of device acknowledges packets; it holds for a whole connection.</summary>
    public SendStrategy SendStrategyForDevice
    {
        get
        {
            var type = DeviceType;
            if (type == DeviceType.Hub65 || type == DeviceType.Hub66) return IsBootLoader ? SendStrategy.NoAck : SendStrategy.HardAck;
            if (type == DeviceType.Hub32 || type == DeviceType.Hub33) return SendStrategy.HardAck;
            if (DeviceTypeGroup.OAD.Contains(type)) return SendStrategy.NoAck;
            if (type == DeviceType.Hub64) return IsBootLoader ? SendStrategy.SoftAck : SendStrategy.HardAck;
            return SendStrategy.SoftAck;
        }
    }

    public void SetNoAckParameters(int packetCount, int windowLengthMs) => bleDevice.SetNoAckParameters(packetCount, windowLengthMs);
    public void GetWriteMTUSize() => bleDevice.GetWriteMTUSize(BTServiceUUID, BTCharacteristicUUID);
    public void RequestMTUSize(int mtuSize) => bleDevice.RequestMTUSize(mtuSize);

    public void SendPacket(byte[] data, PacketDroppingInfo? packetDroppingInfo = null)
    {
        if (DeviceBehaviours.Contains(BehaviourType.PacketLoss)) return;
        var (group, id) = packetDroppingInfo is { } info ? (info.Group, AllocatePacketID(info.Feedback)) : (0, -1);
        try { bleDevice.SendPacket(BTServiceUUID, BTCharacteristicUUID, data, group, SendFlags.None, id); }
        catch (Exception error)
        {
            // The packet counts as lost on the air; code that waits for an answer asks again.
            log.Warn($"The radio refused a packet: {error.Message}");
            if (id >= 0) Loop.Post(() => packetDroppedMap.TryGetAndRemoveValue(id)?.OnDropped());
        }
    }

    /// <summary>Sends a packet whose departure comes back to <see cref="PacketTransmitted"/>.</summary>
    public void SendPacketWithFeedback(byte[] data, int seqNr, bool useSoftAck) =>
        bleDevice.SendPacketNotifyOnDataTransmitted(BTServiceUUID, BTCharacteristicUUID, data, seqNr, useSoftAck);

    /// <summary>Called when an image transfer begins.</summary>
    public void FirmwareTransferStarted()
    {
        if (DeviceBehaviours.Contains(BehaviourType.TransferDisconnect)) Disconnect();
    }

    /// <summary>Called when everything that was asked about the hub is known.</summary>
    internal void DidGetAllHubProperties()
    {
        if (DeviceInfo is { } info) OnDeviceInfoUpdated?.Invoke(this, info);
    }

    internal static void ProtocolError(ZekoMessage message) =>
        log.Error($"Protocol error: Received message of type {message.GetType().Name}");

    protected void SetSystemTypeID(byte systemTypeID) => (SystemType, SystemDeviceNumber) = DeviceType.Of(systemTypeID);

    private int AllocatePacketID(IPacketDropFeedback feedback)
    {
        do packetID = packetID == int.MaxValue ? 1 : packetID + 1;
        while (packetDroppedMap.ContainsKey(packetID));
        packetDroppedMap.Add(packetID, feedback);
        return packetID;
    }

    private void UpdateName() => DeviceName = bleDevice.Name;
    private void UpdateRssi() => RSSIValue = bleDevice.RSSI;

    private void UpdateManufacturerData()
    {
        var previous = ManufactureData is { } known ? known with { } : new ZEKOManufacturerData();
        ManufacturerDataUpdated(bleDevice.ManufacturerData);
        UpdateOADClient();
        OnManufacturerDataUpdated?.Invoke(this, previous, ManufactureData);
    }

    private void UpdateOADClient()
    {
        var needsOne = DeviceTypeGroup.OAD.Contains(DeviceType);
        if (needsOne && OADClient is null)
        {
            OADClient = new OADClient(bleDevice);
            log.Debug("TIOADClient created");
        }
        else if (!needsOne)
        {
            (OADClient as OADClient)?.Unsubscribe();
            OADClient = null;
        }
    }

    internal void UpdateVisibility()
    {
        visibilityState = bleDevice.Visibility;
        UpdateDeviceState();
    }

    private void UpdateConnection()
    {
        if (bleDevice.Connectivity == ConnectionState) return;
        ConnectionState = bleDevice.Connectivity;
        switch (ConnectionState)
        {
            case DeviceConnectionState.Disconnected:
                var reason = expectingConnectionToClose ? DeviceDisconnectReason.Closed : DeviceDisconnectReason.ConnectionLost;
                log.Debug($"HandleDisconnected: {DeviceID} Disconnected reason: {reason}");
                DidDisconnect();
                UpdateDeviceState();
                OnDisconnected?.Invoke(this, reason);
                DisconnectReport?.Invoke(this, reason);
                expectingConnectionToClose = false;
                break;
            case DeviceConnectionState.Connected:
                if (DeviceTypeGroup.OAD.Contains(DeviceType))
                {
                    var (packets, window) = DeviceTypeGroup.RegularParameters;
                    Guard.Run(() => SetNoAckParameters(packets, window)); // if this fails, the radio keeps its own pace
                }
                log.Debug($"HandleConnected: {DeviceID}");
                DeviceInfo = new();
                DidConnect();
                UpdateDeviceState();
                break;
            default:
                UpdateDeviceState();
                break;
        }
    }

    /// <summary>Works out the state anew and reports it when it has changed.</summary>
    protected void UpdateDeviceState()
    {
        var old = State;
        State = ConnectionState switch
        {
            DeviceConnectionState.Connected => ComputeConnectedDeviceState(),
            DeviceConnectionState.Connecting => DeviceState.Connecting,
            _ when visibilityState == DeviceVisibilityState.Visible => DeviceState.DisconnectedAdvertising,
            _ => DeviceState.DisconnectedNotAdvertising,
        };
        var now = State;
        if (now == old) return;
        OnDeviceStateUpdated?.Invoke(this, old, now);
        StateReport?.Invoke(this, old, now);
    }

    private bool IsMine(PacketEventArgs packet) =>
        packet.Service == BTServiceUUID && packet.GattCharacteristic == BTCharacteristicUUID;

    private void HandlePacketReceived(PacketReceivedEventArgs packet)
    {
        if (IsMine(packet)) ReceivedPacket(packet.Data ?? []);
    }

    private void HandlePacketTransmitted(PacketTransmittedEventArgs packet)
    {
        if (IsMine(packet)) PacketTransmitted(packet.SequenceNumber);
        else if (packet.Service != OADDefines.OAD_SERVICE)
            log.Error(
                $"Received packet on unknown service/characteristic: {packet.Service}/{packet.GattCharacteristic} from device {DeviceID}");
    }

    private void HandlePacketDropped(PacketDroppedEventArgs packet) => packetDroppedMap.TryGetAndRemoveValue(packet.PacketID)?.OnDropped();
    private void WriteMTUSizeReceived(WriteMTUSizeEventArgs size) => WriteMTUSize = size.WriteMTUSize;
}
