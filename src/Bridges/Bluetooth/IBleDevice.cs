namespace Bridges.Bluetooth;

/// <summary>One remote device. Commands return at once; their results arrive later as events.</summary>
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

    /// <summary>
    /// Tells the bridge that the device is about to switch off: it counts as disconnected from now on, and nothing is sent to it.
    /// </summary>
    void WillShutDown();

    /// <summary>
    /// Allows at most <paramref name="packetCount"/> unacknowledged packets (1 to 20) in each window of <paramref name="windowLengthMs"/>
    /// (1 to 5000 ms).
    /// </summary>
    void SetNoAckParameters(int packetCount, int windowLengthMs);

    /// <summary>Asks for the largest packet size; the answer arrives with <see cref="WriteMTUSize"/>.</summary>
    void GetWriteMTUSize(string service, string gattChar);

    void RequestMTUSize(int mtuSize);

    /// <summary>Sends one packet. The data are copied before the call returns, so the caller may reuse the array.</summary>
    /// <param name="group">Marks packets that belong together; 0 for none.</param>
    /// <param name="packetID">The number that <see cref="PacketDropped"/> reports; −1 if no report is wanted.</param>
    void SendPacket(string service, string gattChar, byte[] data, int group, SendFlags sendFlags, int packetID);

    /// <summary>Sends one packet; <see cref="PacketTransmitted"/> reports the same number when it has been sent.</summary>
    void SendPacketNotifyOnDataTransmitted(string service, string gattChar, byte[] data, int SeqNr, bool softAck);
}
