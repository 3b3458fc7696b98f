using System.Collections;
using System.Text;
using Bridges.Bluetooth;
using DeviceSdk.Devices;
using DeviceSdk.Hubs.Interrogation;
using DeviceSdk.Messages;
using DeviceSdk.Services;
using Engine;
using Engine.Time;
using Foundation.Logging;

namespace DeviceSdk.Hubs;

/// <summary>
/// A hub or figure that speaks the hub protocol. It is interrogated after each connection and has services while it is
/// connected. A packet that it cannot use is logged and dropped; the link lives on.
/// </summary>
public sealed class ZEKODevice : AbstractZEKODevice, ZekoMessage_Visitor<Void>
{
    public const string V3_SERVICE = "00001623-1212-efde-1623-785feabcd123";
    public const string V3_CHARACTERISTIC = "00001624-1212-efde-1623-785feabcd123";

    private const int maxDeviceNameBytes = 14;

    private static readonly ILog log = LogManager.GetLogger<ZEKODevice>();

    private readonly Dictionary<HubAlertType, bool> alerts = [];
    private readonly List<ZEKOService> services = [];
    private DeviceInterrogationState? interrogationState;

    public ZEKODevice(IBleDevice bleDevice, IZEKODeviceConfig config) : base(bleDevice, config) =>
        OnDeviceStateUpdated += HandleDeviceStateUpdated; // first of all listeners

    public override event Action<IZEKODevice, HubAlertType, bool>? OnAlertStateUpdated;
    public override event Action<IZEKODevice>? OnDeviceWillSwitchOff;
    public override event Action<IZEKODevice>? OnDeviceWillDisconnect;
    public override event Action<IZEKODevice>? OnDeviceWillGoIntoBootMode;
    public override event Action<IZEKODevice, MessageErrorType, string, MessageType>? OnDidExperienceError;
    public override event Action<IZEKODevice, IZEKOService, bool>? OnServiceConnectionChanged;

    public override string BTServiceUUID => V3_SERVICE;
    public override string BTCharacteristicUUID => V3_CHARACTERISTIC;
    public override bool IsBootLoader => OADClient?.IsBootLoader ?? false;

    public override DeviceCompatibleProtocolSpecificationVersionType CompatibleProtocolSpecification =>
        DeviceCompatibleProtocolSpecificationVersionType.ZEDeviceCompatibleProtocolVersionV3x;

    public override IReadOnlyList<IZEKOService> Services => [.. services];
    public override IReadOnlyList<IZEKOService> InterternalServices => [.. services.Where(service => service.IsInternalService)];
    public override IReadOnlyList<IZEKOService> ExternalServices => [.. services.Where(service => !service.IsInternalService)];

    public override IZEKOService? FindService(IOType type, bool virtualConnection)
    {
        var found = services.Find(service => service.ioType == type && service.ConnectInfo.VirtualConnection == virtualConnection);
        if (found is null) log.Debug($"Could not find service for IOType: {type}");
        return found;
    }

    public override IZEKOService? FindService(int portID) => ServiceOn(portID);

    public override IZEKOService? FindVirtualService(int portID1, int portID2)
    {
        var found = services.Find(service =>
            service.ConnectInfo is { VirtualConnection: true, PortID1: var first, PortID2: var second } &&
            ((first, second) == (portID1, portID2) || (second, first) == (portID1, portID2)));
        if (found is null) log.Debug("Could not find any virtual services");
        return found;
    }

    public void SendMessage(ZekoMessage message, PacketDroppingInfo? packetDroppingInfo = null) =>
        SendPacket(message.unparse(), packetDroppingInfo);

    public void RequestToSwitchOff() => SendLast(new MessageHubAction(0, HubAction.SWITCH_OFF));
    public void RequestToDisconnect() => SendLast(new MessageHubAction(0, HubAction.DISCONNECT));
    public void RequestReboot() => SendLast(new MessageHubAction(0, HubAction.REBOOT));
    public void RequestToGoIntoFlashLoaderMode() => SendLast(new MessageFirmwareBootMode(0, Encoding.ASCII.GetBytes(Config.BootModeGuard)));

    public override void EnableBusyIndication(bool enable) =>
        SendMessage(new MessageHubAction(0, enable ? HubAction.ACTIVATE_BUSY_INDICATION : HubAction.DEACTIVATE_BUSY_INDICATION));

    public override void SetupVirtualMotorPair(uint portID1, uint portID2) =>
        SendMessage(new MessageVirtualPortSetupConnect(0, portID1, portID2));
    public override void DisconnectVirtualMotorPair(uint portID) => SendMessage(new MessageVirtualPortSetupDisconnect(0, portID));

    public override bool IsValidDeviceNameLength(string name) => Encoding.UTF8.GetByteCount(name) is >= 1 and <= maxDeviceNameBytes;

    public override void UpdateDeviceName(string name) => SendProperty(HubProperty.NAME, HubPropertyOperation.SET, Truncate(name));

    public override void SetConnectedNetworkID(int networkID)
    {
        if (networkID is < 0 or > 255) throw new ArgumentException($"Network ID out of range: {networkID}");
        SendProperty(HubProperty.HARDWARE_NETWORK_ID, HubPropertyOperation.SET, (byte)networkID);
    }

    public override void ResetValueForType(ValueResetType type)
    {
        if (type == ValueResetType.ZEDeviceResetTypeAdvName) SendProperty(HubProperty.NAME, HubPropertyOperation.RESET);
        else if (type == ValueResetType.ZEDeviceResetTypeHardwareNetworkID)
            SendProperty(HubProperty.HARDWARE_NETWORK_ID, HubPropertyOperation.RESET);
        else log.Error($"Invalid reset type: {type}");
    }

    public override void EnableValueUpdates(bool enable, ValueEnableUpdateType type)
    {
        if (enable) Ask(type, HubPropertyOperation.ENABLE_UPDATES, HubAlertOperation.ENABLE_UPDATES);
        else Ask(type, HubPropertyOperation.DISABLE_UPDATES, HubAlertOperation.DISABLE_UPDATES);
        if (enable) Ask(type, HubPropertyOperation.REQUEST_UPDATE, HubAlertOperation.REQUEST_UPDATE);
    }

    // Both enumerations have the same order. The name can be subscribed to, but not asked for.
    public override void UpdateValueForType(ValueUpdateType type) =>
        Ask((ValueEnableUpdateType)(type + 1), HubPropertyOperation.REQUEST_UPDATE, HubAlertOperation.REQUEST_UPDATE);

    public override bool IsAlertHigh(HubAlertType type) => alerts.GetValueOrDefault(type);

    internal void AddService(ZEKOService service)
    {
        services.Add(service);
        service.DidChangeState(ServiceState.Connected);
        VirtualServiceManger ??= new(this);
        OnServiceConnectionChanged?.Invoke(this, service, true);
    }

    internal void RemoveService(int portID)
    {
        if (ServiceOn(portID) is not { } service) return;
        service.DidChangeState(ServiceState.Disconnected);
        services.Remove(service);
        OnServiceConnectionChanged?.Invoke(this, service, false);
    }

    protected override void ManufacturerDataUpdated(byte[]? data)
    {
        if (data is null)
        {
            log.Debug($"Got ManufacturerData=null for device {DeviceID}");
            return;
        }
        ManufactureData ??= new();
        ManufactureData.Read(data);
        if (data.Length > 0) ButtonPressed = data[0] != 0;
        if (data.Length > 1) SetSystemTypeID(data[1]);
        if (data.Length > 2) SupportedFunctions = (DeviceFunction)data[2];
        if (data.Length > 3) LastConnectedNetworkId = data[3];
    }

    protected override void DidConnect() => interrogationState = new(this, Config, UpdateDeviceState);

    protected override void DidDisconnect()
    {
        var lost = services.ToArray();
        services.Clear();
        foreach (var service in lost) service.ResetQuaDisconnect();
        interrogationState?.DidDisconnect();
        interrogationState = null;
    }

    protected override DeviceState ComputeConnectedDeviceState()
    {
        if (interrogationState is not { CurrentStatus: var status }) return DeviceState.Connecting;
        log.Debug($"DeviceInterrogationState.Status.{status}");
        return status switch
        {
            DeviceInterrogationState.Status.Interrogating => DeviceState.Interrogating,
            DeviceInterrogationState.Status.Completed => DeviceState.InterrogationFinished,
            _ => DeviceState.InterrogationFailed,
        };
    }

    protected override void ReceivedPacket(byte[] data)
    {
        if (ConnectionState != DeviceConnectionState.Connected)
            log.Warn($" Got packet while in state:{ConnectionState}: data:{BitConverter.ToString(data)}");
        try { ZekoMessage.parse(data).visitWith(this, default(Void)); }
        catch (Exception error)
        {
            if (OADClient is not null) log.Warn("Let MOSK protocol attempt to handle this message first");
            else log.Error($"Invalid message from device: {error.Message}; message: {BitConverter.ToString(data)}");
            // The packet was valid: a listener has failed. That has to be reported even while this log is silent.
            if (error is not (ArgumentException or EndOfStreamException or FormatException)) EngineLog.Error(error, this);
        }
    }

    private void HandleDeviceStateUpdated(IZEKODevice device, DeviceState oldState, DeviceState newState)
    {
        if (newState == DeviceState.InterrogationFinished) OADClient?.HandleInterrogationCompleted();
        if (newState != DeviceState.InterrogationFailed) return;
        log.Warn($"Interrogation failed - disconnecting {DeviceName}:{DeviceID}");
        Disconnect();
    }

    /// <summary>The longest beginning of the name that fits, in whole characters.</summary>
    private static byte[] Truncate(string name)
    {
        var bytes = new List<byte>();
        if (string.IsNullOrWhiteSpace(name)) return [];
        Span<byte> one = stackalloc byte[4];
        foreach (var character in name.EnumerateRunes())
        {
            var length = character.EncodeToUtf8(one);
            if (bytes.Count + length > maxDeviceNameBytes) break;
            bytes.AddRange(one[..length]);
        }
        return [.. bytes];
    }

    private ZEKOService? ServiceOn(int portID)
    {
        foreach (var service in services)
            if (service.ConnectInfo.PortID == portID) return service;
        return null;
    }

    private ZEKOService? ReceiverOf(ZekoMessage message, int portID)
    {
        var service = ServiceOn(portID);
        if (service is null) log.Warn($"Received {message.GetType().Name} from unknown service on port {portID}");
        return service;
    }

    /// <summary>Sends a command after which the hub drops the link.</summary>
    private void SendLast(ZekoMessage message)
    {
        SendMessage(message);
        MarkAsExpectingConnectionToClose();
    }

    private void SendProperty(HubProperty property, HubPropertyOperation operation, params byte[] payload) =>
        SendMessage(new MessageHubProperty(0, property, operation, payload));

    private void Ask(ValueEnableUpdateType type, HubPropertyOperation operation, HubAlertOperation alertOperation)
    {
        switch (type)
        {
            case ValueEnableUpdateType.AdvName: SendProperty(HubProperty.NAME, operation); break;
            case ValueEnableUpdateType.ButtonState: SendProperty(HubProperty.BUTTON, operation); break;
            case ValueEnableUpdateType.UpdateRSSI: SendProperty(HubProperty.RSSI, operation); break;
            case ValueEnableUpdateType.BatteryVoltage: SendProperty(HubProperty.BATTERY_VOLTAGE, operation); break;
            case ValueEnableUpdateType.LowBatteryVoltageAlert: SendAlert(HubAlert.LOW_VOLTAGE); break;
            case ValueEnableUpdateType.HighCurrentAlert: SendAlert(HubAlert.HIGH_CURRENT); break;
            case ValueEnableUpdateType.LowSignalStrengthAlert: SendAlert(HubAlert.LOW_SIGNAL_STRENGTH); break;
            case ValueEnableUpdateType.HighPowerUseAlert: SendAlert(HubAlert.HIGH_POWER_USE); break;
            default: log.Error($"Invalid update type: {type}"); break;
        }

        void SendAlert(HubAlert alert) => SendMessage(new MessageHubAlert(0, alert, alertOperation, []));
    }

    void ZekoMessage_Visitor<Void>.handle_MessagePortConnectivityRelated(MessagePortConnectivityRelated message, Void arg) =>
        interrogationState?.HandleMessage(message);

    void ZekoMessage_Visitor<Void>.handle_MessagePortMetadataRelated(MessagePortMetadataRelated message, Void arg) =>
        interrogationState?.HandleMessage(message);

    void ZekoMessage_Visitor<Void>.handle_MessagePortDynamicsRelated(MessagePortDynamicsRelated message, Void arg) =>
        ReceiverOf(message, message.portID)?.HandleMessage(message);

    void ZekoMessage_Visitor<Void>.handle_MessageHubProperty(MessageHubProperty message, Void arg)
    {
        if (message.operation != HubPropertyOperation.UPDATE)
        {
            log.Warn($"Did not expect HubProperty message with operation={message.operation}");
            return;
        }
        // Applied first, so that listeners to the end of the interrogation find the last value. One that makes no sense counts as answered.
        try { Apply(message.property, message.payload); }
        finally { interrogationState?.HubPropertyReceived(message.property); }
    }

    private void Apply(HubProperty property, byte[] payload)
    {
        switch (property)
        {
            case HubProperty.NAME: DeviceName = Encoding.UTF8.GetString(payload); break;
            case HubProperty.MANUFACTURER_NAME: DeviceInfo?.ManufacturerName = Encoding.UTF8.GetString(payload); break;
            case HubProperty.RADIO_FIRMWARE_VERSION: DeviceInfo?.RadioFirmwareVersion = Encoding.UTF8.GetString(payload); break;
            case HubProperty.HARDWARE_VERSION: DeviceInfo?.HardwareRevision = ZEKORevision.parse(payload); break;
            case HubProperty.FIRMWARE_VERSION:
                DeviceInfo?.FirmwareRevision = ZEKORevision.parse(payload);
                if (!DevicePortMap.IsCapableOfVirtualPairing(this)) break;
                VirtualServiceManger?.Unsubscribe();
                VirtualServiceManger = new(this);
                break;
            case HubProperty.BUTTON when OneByte("button state") is { } state: ButtonPressed = state != 0; break;
            case HubProperty.RSSI when OneByte("RSSI value") is { } rssi: HubCalculatedRSSIValue = (sbyte)rssi; break;
            case HubProperty.BATTERY_VOLTAGE when OneByte("battery level") is { } level: BatteryLevel = level; break;
            case HubProperty.HARDWARE_NETWORK_ID when OneByte("network ID") is { } network: LastConnectedNetworkId = network; break;
            case HubProperty.SPEAKER_VOLUME when OneByte("Speaker Volume value") is { } volume: SpeakerVolumeValue = volume; break;
            case HubProperty.HARDWARE_NETWORK_FAMILY or < HubProperty.NAME or > HubProperty.SPEAKER_VOLUME:
                log.Warn($"Unhandled hub property: {property}");
                break;
        }

        byte? OneByte(string what)
        {
            if (payload.Length == 1) return payload[0];
            log.Error($"Received bad {what}: {BitConverter.ToString(payload)}");
            return null;
        }
    }

    void ZekoMessage_Visitor<Void>.handle_MessageHubAlert(MessageHubAlert message, Void arg)
    {
        if (message.operation != HubAlertOperation.UPDATE)
        {
            ProtocolError(message);
            return;
        }
        var alert = (HubAlertType)message.alert;
        var isHigh = message.payload is [not 0, ..];
        alerts[alert] = isHigh;
        interrogationState?.HubAlertReceived(message.alert);
        OnAlertStateUpdated?.Invoke(this, alert, isHigh);
    }

    void ZekoMessage_Visitor<Void>.handle_MessageHubAction(MessageHubAction message, Void arg)
    {
        switch (message.action)
        {
            case HubAction.WILL_SWITCH_OFF:
                Routine.Start(SwitchOff());
                break;
            case HubAction.WILL_DISCONNECT:
                Disconnect();
                OnDeviceWillDisconnect?.Invoke(this);
                break;
            case HubAction.WILL_GO_INTO_BOOT_MODE:
                if (!DeviceTypeGroup.OAD.Contains(DeviceType)) Disconnect();
                OnDeviceWillGoIntoBootMode?.Invoke(this);
                break;
            default:
                ProtocolError(message);
                break;
        }
    }

    /// <summary>Some hubs switch off slowly, and would connect again if the link were closed too early.</summary>
    private IEnumerator SwitchOff()
    {
        var seconds = DeviceType == DeviceType.Hub128 ? 0.85 : DeviceType == DeviceType.Hub66 ? 1.5 : 0;
        if (seconds > 0)
        {
            yield return Wait.Seconds(seconds);
            Disconnect();
        }
        OnDeviceWillSwitchOff?.Invoke(this);
    }

    void ZekoMessage_Visitor<Void>.handle_MessageError(MessageError message, Void arg)
    {
        if (OnDidExperienceError is not { } listeners) return;
        var error = (MessageErrorType)message.errorType;
        listeners(this, error,
            $"Received error message: Type: 0x{(int)message.commandID:X8} HubID: {message.hubID:X} ErrorType: {error} " +
            $"Payload: {BitConverter.ToString(message.payload)}",
            (MessageType)message.commandID);
    }

    void ZekoMessage_Visitor<Void>.handle_MessagePortValueSingle(MessagePortValueSingle message, Void arg)
    {
        ReadOnlyMemory<byte> rest = message.rawInputValue;
        if (rest.IsEmpty) return;
        int port = message.portID;
        while (true)
        {
            if (ReceiverOf(message, port)?.DidUpdateValueData(ref rest) != true)
            {
                log.Warn($"Service not found on port {port}. Cannot parse the rest of PortValueSingle message.");
                return;
            }
            if (rest.IsEmpty) return;
            port = rest.Span[0];
            rest = rest[1..];
        }
    }

    void ZekoMessage_Visitor<Void>.handle_MessagePortOutputCommandFeedback(MessagePortOutputCommandFeedback message, Void arg)
    {
        ReceiverOf(message, message.portID)?.DidReceiveFeedback(message.feedback);
        var more = message.optionalFeedback;
        for (var i = 0; i + 1 < more.Length; i += 2) ReceiverOf(message, more[i])?.DidReceiveFeedback(more[i + 1]);
    }

    // These messages are only sent to hubs, never received.
    void ZekoMessage_Visitor<Void>.handle_MessageFirmwareBootMode(MessageFirmwareBootMode message, Void arg) => ProtocolError(message);
    void ZekoMessage_Visitor<Void>.handle_MessageVirtualPortSetupDisconnect(MessageVirtualPortSetupDisconnect message, Void arg) =>
        ProtocolError(message);
    void ZekoMessage_Visitor<Void>.handle_MessageVirtualPortSetupConnect(MessageVirtualPortSetupConnect message, Void arg) =>
        ProtocolError(message);
}
