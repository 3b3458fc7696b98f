namespace Bridges.Bluetooth;

/// <summary>The adapter and the devices around it. All events come on the main thread.</summary>
public interface IBleBridge
{
    event Action<AdapterScanState>? AdapterScanStateChanged;
    event Action<IBleDevice>? DeviceAppeared;
    event Action<IBleDevice>? DeviceDisappeared;
    event Action<string?>? ErrorOccurred;

    // Raised for every packet, also for those of devices that are not known.
    event Action? PacketSent;
    event Action? PacketReceived;
    event Action? PacketDropped;

    AdapterScanState AdapterScanState { get; }

    void SetScanState(bool enabled);
}
