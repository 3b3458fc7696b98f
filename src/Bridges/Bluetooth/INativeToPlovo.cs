/*
 * Declares one event for each kind of text that NativeMessageInterpreter decodes. Handlers of an
 * event run in the order of their subscription, which BridgeChecker needs in order to see an event
 * before the bridge does.
 */
using Foundation.Logging;

namespace Bridges.Bluetooth;

/// <summary>The decoded events of the native module, raised on the main thread.</summary>
public interface INativeToPlovo
{
    event Action<ErrorEventArgs>? Error;
    event Action<string?, LogLevel>? Log;
    event Action<AdapterScanStateChangedEventArgs>? AdapterScanStateChanged;
    event Action<DeviceDisappearedEventArgs>? DeviceDisappeared;
    event Action<DeviceStateChangedEventArgs>? DeviceStateChanged;
    event Action<DeviceConnectionStateChangedEventArgs>? DeviceConnectionStateChanged;
    /// <summary>
    /// The text carries no number, so SequenceNumber is 0 here.
    /// </summary>
    event Action<PacketTransmittedEventArgs>? PacketSent;
    event Action<PacketReceivedEventArgs>? PacketReceived;
    event Action<PacketTransmittedEventArgs>? PacketTransmitted;
    event Action<PacketDroppedEventArgs>? PacketDropped;
    event Action<WriteMTUSizeEventArgs>? WriteMTUSize;
    event Action<MtuSizeChangedEventArgs>? MTUSizeChanged;
}
