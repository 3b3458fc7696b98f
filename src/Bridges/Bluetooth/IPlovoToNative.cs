namespace Bridges.Bluetooth;

/// <summary>The commands to the native module. They return no result: answers arrive as events of <see cref="INativeToPlovo"/>.</summary>
public interface IPlovoToNative
{
    /// <param name="services">The scan filter as JSON.</param>
    void Initialize(string services);
    void SetScanState(bool enabled);
    void ConnectToDevice(string deviceID, SendStrategy? sendStrategy);
    void DisconnectFromDevice(string deviceID);
    void SetNoAckParameters(string deviceID, int packetCount, int windowLengthMs);
    void GetWriteMTUSize(string deviceID, string service, string gattChar);
    void SendPacket(string deviceID, string service, string gattChar, byte[] data, int group, SendFlags sendFlags, int packetID);
    void SendPacketNotifyOnDataTransmitted(string deviceID, string service, string gattChar, byte[] data, int seqNr, bool softAck);
    void SetLogLevel(int logLevel);
    void RequestMtuSize(string deviceID, int mtuSize);
}
