using Bridges.Bluetooth;
using DeviceSdk.Devices;
using DeviceSdk.FirmwareUpgrade;
using DeviceSdk.Hubs;
using DeviceSdk.Hubs.Interrogation;
using Engine;
using Engine.Objects;
using Foundation.Logging;

namespace DeviceSdk.Manager;

public sealed partial class ZEKODeviceManager : IZEKODeviceManager
{
    private static readonly ILog log = LogManager.GetLogger<ZEKODeviceManager>();

    private static SceneObject? deviceManagerObject;

    static ZEKODeviceManager() => StaticState.Cleared += static () => (deviceManagerObject, Instance) = (null, null);

    private readonly IBleBridge bleBridge;
    private readonly IZEKODeviceConfig config;
    private readonly DeviceListTracker deviceListTracker;
    private ScanCommandSentStatus scanCommandSentStatus = ScanCommandSentStatus.NoOutstandingCommand;

    /// <summary>The command that the adapter has not answered yet.</summary>
    private enum ScanCommandSentStatus { StartScanSent, StopScanSent, NoOutstandingCommand }

    internal ZEKODeviceManager(IZEKODeviceConfig config, IBleBridge bleBridge)
    {
        (this.bleBridge, this.config) = (bleBridge, config);
        deviceListTracker = new(HandleDeviceStateUpdated, DeviceDidDisconnect);

        bleBridge.ErrorOccurred += HandleError;
        bleBridge.AdapterScanStateChanged += HandleAdapterState;
        bleBridge.DeviceAppeared += HandleDeviceAppeared;
        bleBridge.DeviceDisappeared += deviceListTracker.OnDeviceDisappeared;
        bleBridge.PacketSent += HandlePacketSent;
        bleBridge.PacketReceived += HandlePacketReceived;
        bleBridge.PacketDropped += HandlePacketDropped;
    }

    public event Action<DeviceManagerState>? OnScanStateUpdated;
    public event Action<IZEKODevice, DeviceState, DeviceState>? OnDeviceStateUpdated;
    public event Action<IZEKODevice, DeviceDisconnectReason>? OnDeviceDisconnected;
    public event Action? OnPacketSent;
    public event Action? OnPacketReceived;
    public event Action? OnPacketDropped;

    /// <summary>The program's one manager, from the first <see cref="Initialize"/> on.</summary>
    public static ZEKODeviceManager? Instance { get => deviceManagerObject.Exists() ? field : null; private set; }

    /// <summary>Later calls answer the same manager and ignore their configuration.</summary>
    public static IZEKODeviceManager Initialize(IZEKODeviceConfig? config = null)
    {
        if (Instance is { } known)
        {
            log.Warn("Ignoring call to Initialize for ZEKODeviceManager - already initialized");
            return known;
        }
        var settings = new BleSettings(new() { GattServices = GattService.AllServices }) { EnableSelfCheck = TRILNative.IsWatched };
        BleFactory.Initialize(settings, ready =>
        {
            var manager = new ZEKODeviceManager(config ?? new ZEKODeviceConfig(), ready.BleBridge);
            manager.UpgradeProcesses = new FirmwareUpgradeProcesses(manager);
            Instance = manager;
            // The manager ends with the engine's run, as the bridge does.
            deviceManagerObject = new SceneObject(nameof(ZEKODeviceManager));
            Scenes.Keep(deviceManagerObject);
        });
        return Instance!;
    }

    /// <summary>
    /// Ends the manager, its upgrade and the links of its devices. The next <see cref="Initialize"/> makes a new one, which finds the
    /// devices in range anew.
    /// </summary>
    public static void Dispose()
    {
        Instance?.Leave();
        deviceManagerObject?.Destroy();
        (deviceManagerObject, Instance) = (null, null);
    }

    public BluetoothState BluetoothState => bleBridge.AdapterScanState switch
    {
        AdapterScanState.NotScanning or AdapterScanState.TurningOnScanning or AdapterScanState.Scanning => BluetoothState.On,
        _ => BluetoothState.Off,
    };

    public DeviceManagerState ScanState => TranslateAdapterState(bleBridge.AdapterScanState);

    private DeviceManagerState TranslateAdapterState(AdapterScanState state) => state switch
    {
        AdapterScanState.TurningOnScanning => DeviceManagerState.ScanRequested,
        AdapterScanState.NotScanning when scanCommandSentStatus == ScanCommandSentStatus.StartScanSent => DeviceManagerState.ScanRequested,
        AdapterScanState.Scanning when scanCommandSentStatus == ScanCommandSentStatus.StopScanSent => DeviceManagerState.StopScanRequested,
        AdapterScanState.Scanning => DeviceManagerState.Scanning,
        _ => DeviceManagerState.NotScanning,
    };

    private void Leave()
    {
        if (firmwareUpgradeProcess is not null || IsUpgradeStarting) StopFirmwareUpgradeProcess();
        bleBridge.ErrorOccurred -= HandleError;
        bleBridge.AdapterScanStateChanged -= HandleAdapterState;
        bleBridge.DeviceAppeared -= HandleDeviceAppeared;
        bleBridge.DeviceDisappeared -= deviceListTracker.OnDeviceDisappeared;
        bleBridge.PacketSent -= HandlePacketSent;
        bleBridge.PacketReceived -= HandlePacketReceived;
        bleBridge.PacketDropped -= HandlePacketDropped;
        deviceListTracker.Close();
    }

    private static void HandleError(string? text) => log.Error($"BLE Bridge error: {text}");
    private void HandleDeviceAppeared(IBleDevice device) => deviceListTracker.OnDeviceAppeared(device, config);
    private void HandlePacketSent() => OnPacketSent?.Invoke();
    private void HandlePacketReceived() => OnPacketReceived?.Invoke();
    private void HandlePacketDropped() => OnPacketDropped?.Invoke();

    private void HandleAdapterState(AdapterScanState state)
    {
        scanCommandSentStatus = ScanCommandSentStatus.NoOutstandingCommand;
        OnScanStateUpdated?.Invoke(ScanState);
    }

    private void HandleDeviceStateUpdated(IZEKODevice device, DeviceState oldState, DeviceState newState) =>
        OnDeviceStateUpdated?.Invoke(device, oldState, newState);

    private void DeviceDidDisconnect(IZEKODevice device, DeviceDisconnectReason reason) => OnDeviceDisconnected?.Invoke(device, reason);

    public void Scan()
    {
        if (scanCommandSentStatus == ScanCommandSentStatus.StartScanSent) return;
        OnScanStateUpdated?.Invoke(DeviceManagerState.ScanRequested);
        bleBridge.SetScanState(true);
        scanCommandSentStatus = ScanCommandSentStatus.StartScanSent;
        log.Info("ZEKODeviceManager::scan StartScanSent");
    }

    public void StopScanning()
    {
        if (scanCommandSentStatus == ScanCommandSentStatus.StopScanSent) return;
        OnScanStateUpdated?.Invoke(DeviceManagerState.StopScanRequested);
        bleBridge.SetScanState(false);
        scanCommandSentStatus = ScanCommandSentStatus.StopScanSent;
    }

    public IZEKODevice[] Devices => deviceListTracker.DevicesAsArray;
    public IZEKODevice? FindZekoDevice(string deviceID) => deviceListTracker.FindZekoDevice(deviceID);
    public List<IZEKODevice> DevicesInState(DeviceState state, bool includeBootLoaderDevices) =>
        deviceListTracker.DevicesInState(state, includeBootLoaderDevices);
    public List<IZEKODevice> DevicesConnected(bool connected) => deviceListTracker.DevicesConnected(connected);
    public void RefreshDeviceList() => deviceListTracker.OrderDevicesByRSSI();

    public void ConnectToDevice(IZEKODevice device)
    {
        log.Info("Connect to device");
        ConnectToDevice(device.DeviceID);
    }

    public void ConnectToDevice(string deviceID)
    {
        if (deviceListTracker.FindZekoDevice(deviceID) is { } device) device.Connect();
        else log.Warn($"Connect requested on unknown device \"{deviceID}\"");
    }

    public void DisconnectDevice(string deviceID)
    {
        if (deviceListTracker.FindZekoDevice(deviceID) is { } device) device.Disconnect();
        else log.Warn($"Disconnect requested on unknown device \"{deviceID}\"");
    }

    public void DisconnectDevice(IZEKODevice device)
    {
        if (device is AbstractZEKODevice known) known.Disconnect();
        else log.Warn($"Disconnect requested on device of unknown type {device.GetType().Name}");
    }

    public void RequestDeviceToSwitchOff(IZEKODevice device)
    {
        if (device is ZEKODevice hub) hub.RequestToSwitchOff();
        else log.Warn($"RequestDeviceToSwitchOff requested on device of unknown type {device.GetType().Name}");
    }

    public void RequestDeviceToDisconnect(IZEKODevice device)
    {
        if (device is ZEKODevice hub) hub.RequestToDisconnect();
        else log.Warn($"RequestDeviceToDisconnect requested on device of unknown type {device.GetType().Name}");
    }

    public ZEKODeviceSDKVersionInfo SDKVersionInfo => new(
        BuildConfig.SDK_VERSION, BuildConfig.SDK_BUILD_NUMBER, BuildConfig.SDK_GIT_HEAD_HASH,
        BuildConfig.SDK_TESTED_WITH_V2_FIRMWARE_VERSION, BuildConfig.SDK_TESTED_WITH_V3_FIRMWARE_VERSION);

    public void ClearPersistedModeInformationCache() => InterrogationCacheManager.ClearCache();
}
