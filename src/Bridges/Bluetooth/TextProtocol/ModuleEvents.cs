using System.Text;
using Engine.Objects;

namespace Bridges.Bluetooth.TextProtocol;

/// <summary>
/// The texts that a native Bluetooth module sends to the app. Device identifiers are the module's own; services and
/// characteristics are in lower case.
/// </summary>
public static class ModuleEvents
{
    private const string Absent = "%";

    public static string ScanState(AdapterScanState state) => $"ScanStateChanged|{state}";

    public static string DeviceState(string id, DeviceVisibilityState visibility, string? name, string? service, int rssi,
        byte[]? manufacturerData) =>
        $"DeviceStateChanged|{id}|{visibility}|{Encode(name)}|{service ?? Absent}|{rssi}|{Encode(manufacturerData)}";

    public static string Disappeared(string id) => $"DeviceDisappeared|{id}";

    /// <param name="error">The reason why the connection has ended or could not be made.</param>
    public static string ConnectionState(string id, DeviceConnectionState state, string? error = null) =>
        $"DeviceConnectionStateChanged|{id}|{state}|{Encode(error)}";

    public static string Received(string id, string service, string characteristic, byte[] data) =>
        $"ReceivedPacket|{id}|{service}|{characteristic}|{Encode(data)}";
    public static string Sent(string id, string service, string characteristic) => $"PacketSent|{id}|{service}|{characteristic}";
    public static string Transmitted(string id, string service, string characteristic, int sequenceNumber) =>
        $"PacketTransmitted|{id}|{service}|{characteristic}|{sequenceNumber}";
    public static string Dropped(string id, string service, string characteristic, int packetId) =>
        $"PacketDropped|{id}|{service}|{characteristic}|{packetId}";
    public static string WriteMtu(string id, string service, string characteristic, int size) =>
        $"WriteMTUSize|{id}|{service}|{characteristic}|{size}";
    public static string Mtu(string id, int size) => $"MtuSizeChanged|{id}|{size}";

    /// <param name="level">The level in lower case, such as "warn".</param>
    public static string Log(string text, string level) => $"Log|{Encode(text)}|{Encode(level)}";
    public static string Error(string text) => $"Error|{Encode(text)}";

    /// <summary>
    /// Sends a text to the app. May be called from any thread, but not while the command that it answers is still running; texts arrive in
    /// order.
    /// </summary>
    public static void Tell(string text) => Scenes.Tell("TRILNativeMessageReceiver", "OnMessageReceived", text);

    private static string Encode(string? text) => Encode(text is null ? null : Encoding.UTF8.GetBytes(text));
    private static string Encode(byte[]? bytes) => bytes is null ? Absent : Convert.ToBase64String(bytes);
}
