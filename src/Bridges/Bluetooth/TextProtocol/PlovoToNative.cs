/*
 * Builds one named message per command and hands it to the bridge, which does the sending. The
 * command names and the order of the parameters are the contract with the native module, so a
 * change here needs the same change there. Identifiers go out as plain text, while payloads and
 * the connection options are sent as base64.
 */
using Foundation.Logging;

namespace Bridges.Bluetooth.TextProtocol;

/// <summary>Writes each command as a text of the native module's protocol.</summary>
internal sealed class PlovoToNative(IPlovoToNativeBridge bridge) : IPlovoToNative
{
    private static readonly ILog log = LogManager.GetLogger<PlovoToNative>();

    public void Initialize(string services)
    {
        bridge.SendToNative("Initialize", Parameter.ID(services));
        // The native module starts with the program's root log level; the call comes second, so
        // that Initialize is the first message out.
        SetLogLevel((int)LogManager.RootLevel);
    }

    public void SetScanState(bool enabled) => bridge.SendToNative("SetScanState", Parameter.Bool(enabled));

    public void ConnectToDevice(string deviceID, SendStrategy? sendStrategy)
    {
        // Without a strategy the pair is left out completely, so the options are just
        // "autoConnect=false;"; otherwise "sendStrategy=...;" stands in front of it.
        var strategy = sendStrategy is null ? "" : $"sendStrategy={sendStrategy};";
        bridge.SendToNative("ConnectToDevice", Parameter.ID(deviceID), Parameter.String($"{strategy}autoConnect=false;"));
    }

    public void DisconnectFromDevice(string deviceID) => bridge.SendToNative("DisconnectFromDevice", Parameter.ID(deviceID));

    /// <summary>
    /// Values out of range are silently moved to the nearest limit rather than rejected: 50 packets
    /// become 20, and a window of 0 ms becomes 1 ms.
    /// </summary>
    public void SetNoAckParameters(string deviceID, int packetCount, int windowLengthMs) =>
        bridge.SendToNative("SetNoAckParameters", Parameter.ID(deviceID),
            Parameter.Int(Math.Clamp(packetCount, 1, 20)), Parameter.Int(Math.Clamp(windowLengthMs, 1, 5000)));

    public void GetWriteMTUSize(string deviceID, string service, string gattChar) =>
        bridge.SendToNative("GetWriteMTUSize", Parameter.ID(deviceID), Parameter.ID(service), Parameter.ID(gattChar));

    /// <summary>
    /// The flags travel as their number, so the numeric values of SendFlags are part of the
    /// protocol.
    /// </summary>
    public void SendPacket(string deviceID, string service, string gattChar, byte[] data, int group, SendFlags sendFlags, int packetID) =>
        bridge.SendToNative("SendPacket", Parameter.ID(deviceID), Parameter.ID(service), Parameter.ID(gattChar),
            Parameter.Bytes(data), Parameter.Int(group), Parameter.Int((int)sendFlags), Parameter.Int(packetID));

    public void SendPacketNotifyOnDataTransmitted(
        string deviceID, string service, string gattChar, byte[] data, int seqNr, bool softAck) =>
        bridge.SendToNative("SendPacketNotifyOnDataTransmitted", Parameter.ID(deviceID), Parameter.ID(service), Parameter.ID(gattChar),
            Parameter.Bytes(data), Parameter.Int(seqNr), Parameter.Bool(softAck));

    public void SetLogLevel(int logLevel)
    {
        log.Debug($"SetLogLevel({logLevel})");
        bridge.SendToNative("SetLogLevel", Parameter.Int(logLevel));
    }

    public void RequestMtuSize(string deviceID, int mtuSize)
    {
        log.Debug($"RequestMtuSize(deviceID: {deviceID}, mtuSize: {mtuSize})");
        bridge.SendToNative("RequestMtuSize", Parameter.ID(deviceID), Parameter.Int(mtuSize));
    }
}
