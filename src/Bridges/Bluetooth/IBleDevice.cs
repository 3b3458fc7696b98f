namespace Bridges.Bluetooth;

/// <summary>One remote device. Commands only ask: what they achieve is learnt from later events.</summary>
public interface IBleDevice
{
    event Action? Disappeared;
    event Action? VisibilityStateChanged;
    event Action? ConnectionStateChanged;
    event Action? NameChanged;
    event Action? ServiceGuidChanged;
    event Action? ManufacturerDataChanged;
    event Action? RssiChanged;

    string ID { get; }
    DeviceVisibilityState Visibility { get; }
    DeviceConnectionState Connectivity { get; }
    string? Name { get; }
    Guid? ServiceGuid { get; }
    byte[]? ManufacturerData { get; }
    int RSSI { get; }

    event Action<PacketReceivedEventArgs>? PacketReceived;
    event Action<PacketTransmittedEventArgs>? PacketTransmitted;
    event Action<PacketDroppedEventArgs>? PacketDropped;
    event Action<WriteMTUSizeEventArgs>? WriteMTUSize;

    void Connect(SendStrategy? sendStrategy = null);
    void Disconnect();

    /// <summary>The device is about to switch off: it counts as disconnected from now on, nothing is sent.</summary>
    void WillShutDown();

    /// <summary>At most <paramref name="packetCount"/> unacknowledged packets per window (1 to 20 in 1 to 5000 ms).</summary>
    void SetNoAckParameters(int packetCount, int windowLengthMs);

    /// <summary>Answered by <see cref="WriteMTUSize"/>.</summary>
    void GetWriteMTUSize(string service, string gattChar);

    void RequestMTUSize(int mtuSize);

    /// <summary>The data are read before the call returns, so that one array can serve many packets.</summary>
    /// <param name="group">Tells which packets belong together; 0 for none.</param>
    /// <param name="packetID">Comes back in <see cref="PacketDropped"/>; −1 when no report is wanted.</param>
    void SendPacket(string service, string gattChar, byte[] data, int group, SendFlags sendFlags, int packetID);

    /// <summary>Answered by <see cref="PacketTransmitted"/> with the same number.</summary>
    void SendPacketNotifyOnDataTransmitted(string service, string gattChar, byte[] data, int SeqNr, bool softAck);
}
