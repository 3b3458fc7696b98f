namespace Bridges.Bluetooth;

/// <summary>The Bluetooth adapter and the devices around it. All events are raised on the main thread.</summary>
public interface IBleBridge
{
    event Action<AdapterScanState>? AdapterScanStateChanged;
    event Action<IBleDevice>? DeviceAppeared;
    event Action<IBleDevice>? DeviceDisappeared;
    event Action<string?>? ErrorOccurred;

    // Raised for every packet, also for packets of unknown devices.
    event Action? PacketSent;
    event Action? PacketReceived;
    event Action? PacketDropped;

    AdapterScanState AdapterScanState { get; }

    void SetScanState(bool enabled);
}
