using Engine;
using Foundation.Logging;

namespace Bridges.Bluetooth;

internal sealed class BleDevice(string id, IPlovoToNative plovoToNative) : IBleDevice
{
    private static readonly ILog log = LogManager.GetLogger<BleDevice>();

    private int changedProperties; // one bit for each DeviceProperty whose change has not been reported yet

    private enum DeviceProperty { Visibility, Name, ServiceGuid, ManufacturerData, Rssi }

    public event Action? Disappeared;
    public event Action? VisibilityStateChanged;
    public event Action? ConnectionStateChanged;
    public event Action? NameChanged;
    public event Action? ServiceGuidChanged;
    public event Action? ManufacturerDataChanged;
    public event Action? RssiChanged;
    public event Action<PacketReceivedEventArgs>? PacketReceived;
    public event Action<PacketTransmittedEventArgs>? PacketTransmitted;
    public event Action<PacketDroppedEventArgs>? PacketDropped;
    public event Action<WriteMTUSizeEventArgs>? WriteMTUSize;
    public event Action<PacketTransmittedEventArgs>? PacketSent;
    public event Action<MtuSizeChangedEventArgs>? MTUSizeChanged;

    public string ID { get; } = id;
    public DeviceVisibilityState Visibility { get; private set; }
    public DeviceConnectionState Connectivity { get; private set; }
    public string? Name { get; private set; }
    public Guid? ServiceGuid { get; private set; }
    public byte[]? ManufacturerData { get; private set; }
    public int RSSI { get; private set; }
    public int MtuSize { get; private set; }

    public void Connect(SendStrategy? sendStrategy) => plovoToNative.ConnectToDevice(ID, sendStrategy);

    public void Disconnect() => plovoToNative.DisconnectFromDevice(ID);

    public void WillShutDown() => SetConnectivity(DeviceConnectionState.Disconnected);

    public void SetNoAckParameters(int packetCount, int windowLengthMs)
    {
        log.Debug($"SetNoAckParameters({packetCount}, {windowLengthMs})");
        plovoToNative.SetNoAckParameters(ID, packetCount, windowLengthMs);
    }

    public void GetWriteMTUSize(string service, string gattChar)
    {
        log.Debug("GetWriteMTUSize()");
        plovoToNative.GetWriteMTUSize(ID, service, gattChar);
    }

    public void RequestMTUSize(int mtuSize)
    {
        log.Debug($"RequestMTUSize({mtuSize})");
        plovoToNative.RequestMtuSize(ID, mtuSize);
    }

    public void SendPacket(string service, string gattChar, byte[] data, int group, SendFlags sendFlags, int packetID) =>
        plovoToNative.SendPacket(ID, service, gattChar, data, group, sendFlags, packetID);

    public void SendPacketNotifyOnDataTransmitted(string service, string gattChar, byte[] data, int SeqNr, bool softAck) =>
        plovoToNative.SendPacketNotifyOnDataTransmitted(ID, service, gattChar, data, SeqNr, softAck);

    internal void Apply(DeviceStateChangedEventArgs state)
    {
        Mark(DeviceProperty.ManufacturerData, !AreEqual(ManufacturerData, state.ManufaturerData));
        ManufacturerData = state.ManufaturerData;
        Mark(DeviceProperty.ServiceGuid, ServiceGuid != state.ServiceGuid);
        ServiceGuid = state.ServiceGuid;
        Mark(DeviceProperty.Visibility, Visibility != state.DeviceVisibilityState);
        Visibility = state.DeviceVisibilityState;
        Mark(DeviceProperty.Rssi, RSSI != state.Rssi);
        RSSI = state.Rssi;
        Mark(DeviceProperty.Name, Name != state.DeviceName);
        Name = state.DeviceName;
    }

    /// <summary>
    /// Reports all changed properties. If a subscriber throws, the remaining ones are reported with the device's next state.
    /// </summary>
    internal void RaisePropertyEvents()
    {
        try
        {
            if (Take(DeviceProperty.Visibility)) VisibilityStateChanged?.Invoke();
            if (Take(DeviceProperty.Name)) NameChanged?.Invoke();
            if (Take(DeviceProperty.ServiceGuid)) ServiceGuidChanged?.Invoke();
            if (Take(DeviceProperty.ManufacturerData)) ManufacturerDataChanged?.Invoke();
            if (Take(DeviceProperty.Rssi)) RssiChanged?.Invoke();
        }
        catch (Exception error)
        {
            log.Error("Exception occurred during callback: ", error);
            EngineLog.Error(error, this);
        }
    }

    internal void SetConnectivity(DeviceConnectionState state)
    {
        Connectivity = state;
        ConnectionStateChanged?.Invoke();
    }

    internal void OnDisappeared() => Disappeared?.Invoke();
    internal void OnPacketSent(PacketTransmittedEventArgs packet) => PacketSent?.Invoke(packet);
    internal void OnPacketReceived(PacketReceivedEventArgs packet) => PacketReceived?.Invoke(packet);
    internal void OnPacketTransmitted(PacketTransmittedEventArgs packet) => PacketTransmitted?.Invoke(packet);
    internal void OnPacketDropped(PacketDroppedEventArgs packet) => PacketDropped?.Invoke(packet);
    internal void OnWriteMTUSize(WriteMTUSizeEventArgs size) => WriteMTUSize?.Invoke(size);

    internal void OnMtuSizeChanged(MtuSizeChangedEventArgs size)
    {
        log.Debug($"BleDevice {ID} MTUSizeChanged: {size.MtuSize}");
        MtuSize = size.MtuSize;
        MTUSizeChanged?.Invoke(size);
    }

    private void Mark(DeviceProperty property, bool changed)
    {
        if (changed) changedProperties |= 1 << (int)property;
    }

    private bool Take(DeviceProperty property)
    {
        var bit = 1 << (int)property;
        var wasSet = (changedProperties & bit) != 0;
        changedProperties &= ~bit;
        return wasSet;
    }

    private static bool AreEqual(byte[]? a, byte[]? b) => a is null || b is null ? a == b : a.AsSpan().SequenceEqual(b);
}
