/*
 * Turns each call from the native side into the event that belongs to it, with the same arguments.
 * Nothing is queued and no thread is switched: the handlers run on the caller's thread, before the
 * On method returns, and an exception from a handler reaches the caller. An event without a
 * subscriber is lost, so subscribe before the native module starts to report.
 */
using Engine;
using Foundation.Logging;

namespace Bridges.Bluetooth.TextProtocol;

/// <summary>Passes the native module's events to their only subscriber, the bridge or its checker.</summary>
internal sealed class NativeToPlovo : INativeToPlovo
{
    public event Action<ErrorEventArgs>? Error;
    public event Action<string?, LogLevel>? Log;
    public event Action<AdapterScanStateChangedEventArgs>? AdapterScanStateChanged;
    public event Action<DeviceDisappearedEventArgs>? DeviceDisappeared;
    public event Action<DeviceStateChangedEventArgs>? DeviceStateChanged;
    public event Action<DeviceConnectionStateChangedEventArgs>? DeviceConnectionStateChanged;
    /// <summary>
    /// PacketSent and PacketTransmitted carry the same argument type, so the compiler does not
    /// notice if a handler is attached to the wrong one of them.
    /// </summary>
    public event Action<PacketTransmittedEventArgs>? PacketSent;
    public event Action<PacketReceivedEventArgs>? PacketReceived;
    public event Action<PacketTransmittedEventArgs>? PacketTransmitted;
    public event Action<PacketDroppedEventArgs>? PacketDropped;
    public event Action<WriteMTUSizeEventArgs>? WriteMTUSize;
    public event Action<MtuSizeChangedEventArgs>? MTUSizeChanged;

    public void OnError(ErrorEventArgs error) => Error?.Invoke(error);
    public void OnLog(string? text, LogLevel level) => Log?.Invoke(text, level);
    public void OnAdapterScanStateChanged(AdapterScanStateChangedEventArgs change) => AdapterScanStateChanged?.Invoke(change);
    public void OnDeviceDisappeared(DeviceDisappearedEventArgs change) => DeviceDisappeared?.Invoke(change);
    public void OnDeviceStateChanged(DeviceStateChangedEventArgs change) => DeviceStateChanged?.Invoke(change);
    public void OnDeviceConnectionStateChanged(DeviceConnectionStateChangedEventArgs change) =>
        DeviceConnectionStateChanged?.Invoke(change);
    public void OnPacketSent(PacketTransmittedEventArgs packet) => PacketSent?.Invoke(packet);
    public void OnPacketReceived(PacketReceivedEventArgs packet) => PacketReceived?.Invoke(packet);
    public void OnPacketTransmitted(PacketTransmittedEventArgs packet) => PacketTransmitted?.Invoke(packet);
    public void OnPacketDropped(PacketDroppedEventArgs packet) => PacketDropped?.Invoke(packet);
    public void OnMtuSizeChanged(MtuSizeChangedEventArgs size) => MTUSizeChanged?.Invoke(size);

    /// <summary>
    /// Unlike the plain forwarding methods, this one also logs the size, and does so before the
    /// event is raised, so the log line appears even if nobody subscribes or a handler throws.
    /// </summary>
    public void OnWriteMTUSize(WriteMTUSizeEventArgs size)
    {
        EngineLog.Info($"NativeToPlovo:OnWriteMTUSize: WriteMTUSize rxd:{size.WriteMTUSize}");
        WriteMTUSize?.Invoke(size);
    }
}
