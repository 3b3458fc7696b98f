using Engine;
using Engine.Time;
using Foundation.Logging;

namespace Bridges.Bluetooth;

/// <summary>Turns the native module's events into the state of the adapter and of the devices around it.</summary>
internal sealed class BleBridge : IBleBridge
{
    private static readonly ILog log = LogManager.GetLogger<BleBridge>();

    private readonly IPlovoToNative plovoToNative;
    private readonly Dictionary<string, BleDevice> devices = [];

    public BleBridge(INativeToPlovo nativeToPlovo, IPlovoToNative plovoToNative)
    {
        this.plovoToNative = plovoToNative;
        nativeToPlovo.AdapterScanStateChanged += OnAdapterScanStateChanged;
        nativeToPlovo.DeviceStateChanged += OnDeviceStateChanged;
        nativeToPlovo.DeviceConnectionStateChanged += OnDeviceConnectionStateChanged;
        nativeToPlovo.DeviceDisappeared += OnDeviceDisappeared;
        nativeToPlovo.Error += OnError;
        nativeToPlovo.Log += (text, level) => log.LogMessage(text, level, LogManager.MessageLengthLimit);
        nativeToPlovo.PacketSent += OnPacketSent;
        nativeToPlovo.PacketReceived += OnPacketReceived;
        nativeToPlovo.PacketTransmitted += OnPacketTransmitted;
        nativeToPlovo.PacketDropped += OnPacketDropped;
        nativeToPlovo.WriteMTUSize += OnWriteMTUSize;
        nativeToPlovo.MTUSizeChanged += OnMtuSizeChanged;
    }

    public event Action<AdapterScanState>? AdapterScanStateChanged;
    public event Action<IBleDevice>? DeviceAppeared;
    public event Action<IBleDevice>? DeviceDisappeared;
    public event Action<string?>? ErrorOccurred;
    public event Action? PacketSent;
    public event Action? PacketReceived;
    public event Action? PacketDropped;

    public AdapterScanState AdapterScanState { get; private set; } = AdapterScanState.BluetoothUnavailable;

    public void SetScanState(bool enabled) => plovoToNative.SetScanState(enabled);

    /// <summary>Tells listeners that have just subscribed what is known already.</summary>
    public void EmitInitialEvents()
    {
        AdapterScanStateChanged?.Invoke(AdapterScanState);
        foreach (var device in devices.Values.ToArray()) DeviceAppeared?.Invoke(device);
    }

    private void OnError(ErrorEventArgs error)
    {
        log.Error($"OnError: {error}");
        ErrorOccurred?.Invoke(error.Message);
    }

    private void OnAdapterScanStateChanged(AdapterScanStateChangedEventArgs change)
    {
        log.Debug($"OnAdapterScanStateChanged: {change}");
        AdapterScanState = change.AdapterScanState;
        AdapterScanStateChanged?.Invoke(AdapterScanState);
        if (AdapterScanState is not (AdapterScanState.BluetoothDisabled or AdapterScanState.BluetoothUnavailable)) return;
        // Without the adapter every connection is lost. Subscribers may change the devices meanwhile, so a copy of the keys is enumerated.
        foreach (var id in devices.Keys.ToArray())
            Guard.Run(OnDeviceConnectionStateChanged,
                new DeviceConnectionStateChangedEventArgs(id, DeviceConnectionState.Disconnected, ErrorMessage: null));
    }

    private void OnDeviceConnectionStateChanged(DeviceConnectionStateChangedEventArgs change)
    {
        log.Debug($"OnDeviceConnectionStateChanged: {change}");
        Find(change.DeviceID)?.SetConnectivity(change.DeviceConnectionState);
    }

    private void OnDeviceStateChanged(DeviceStateChangedEventArgs change)
    {
        var device = Find(change.DeviceID);
        if (device is not null) device.Apply(change);
        else
        {
            devices.Add(change.DeviceID, device = new BleDevice(change.DeviceID, plovoToNative));
            device.Apply(change);
            DeviceAppeared?.Invoke(device);
        }
        device.RaisePropertyEvents();
    }

    private void OnDeviceDisappeared(DeviceDisappearedEventArgs change)
    {
        log.Debug($"OnDeviceDisappeared: {change}");
        if (!devices.Remove(change.DeviceID, out var device)) return;
        device.OnDisappeared();
        DeviceDisappeared?.Invoke(device);
    }

    private void OnPacketReceived(PacketReceivedEventArgs packet)
    {
        PacketReceived?.Invoke();
        log.Verbose($"OnPacketReceived: {packet}");
        Find(packet.DeviceID)?.OnPacketReceived(packet);
    }

    private void OnPacketSent(PacketTransmittedEventArgs packet)
    {
        PacketSent?.Invoke();
        log.Verbose($"OnPacketSent: {packet}");
        Find(packet.DeviceID)?.OnPacketSent(packet);
    }

    private void OnPacketDropped(PacketDroppedEventArgs packet)
    {
        PacketDropped?.Invoke();
        log.Verbose($"OnPacketDropped: {packet}");
        Find(packet.DeviceID)?.OnPacketDropped(packet);
    }

    private void OnPacketTransmitted(PacketTransmittedEventArgs packet)
    {
        log.Verbose($"OnPacketTransmitted: {packet}");
        Find(packet.DeviceID)?.OnPacketTransmitted(packet);
    }

    private void OnWriteMTUSize(WriteMTUSizeEventArgs size)
    {
        log.Verbose($"WriteMTUSize: {size}");
        if (Find(size.DeviceID) is not { } device) return;
        EngineLog.Info($"BleDevice:OnWriteMTUSize:{size}");
        device.OnWriteMTUSize(size);
    }

    private void OnMtuSizeChanged(MtuSizeChangedEventArgs size)
    {
        log.Verbose($"BleBridge.OnMtuSizeChanged: {size}");
        if (Find(size.DeviceID) is { } device) device.OnMtuSizeChanged(size);
        else log.Warn($"Unable to find device with id: {size.DeviceID}");
    }

    private BleDevice? Find(string id) => devices.GetValueOrDefault(id);
}
