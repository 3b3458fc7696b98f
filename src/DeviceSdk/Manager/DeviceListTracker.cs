using Bridges.Bluetooth;
using DeviceSdk.Devices;
using DeviceSdk.FirmwareUpgrade;
using DeviceSdk.Hubs;
using Foundation.Logging;

namespace DeviceSdk.Manager;

/// <summary>
/// The devices in range. A Bluetooth device is listed once it has advertised both its data and its service, and until it
/// disappears.
/// </summary>
internal sealed class DeviceListTracker(
    Action<IZEKODevice, DeviceState, DeviceState> onStateUpdated, Action<IZEKODevice, DeviceDisconnectReason> onDisconnected)
{
    private static readonly ILog log = LogManager.GetLogger<DeviceListTracker>();

    private readonly OrderedDictionary<string, AbstractZEKODevice> devices = [];
    private int sortingKeyCounter;
    private bool isClosed;

    /// <summary>All that advertise or are connected, in the order of their sorting keys.</summary>
    public IZEKODevice[] DevicesAsArray => [.. Present.OrderBy(device => device.SortingKey)];

    private IEnumerable<AbstractZEKODevice> Present =>
        devices.Values.Where(device => device.State != DeviceState.DisconnectedNotAdvertising);

    public void OnDeviceAppeared(IBleDevice bleDevice, IZEKODeviceConfig config) => new PendingDevice(this, bleDevice, config).Watch();

    public void OnDeviceDisappeared(IBleDevice bleDevice)
    {
        if (!devices.TryGetValue(bleDevice.ID, out var device)) return;
        device.UpdateVisibility();
        devices.Remove(bleDevice.ID);
        device.Unsubscribe();
    }

    /// <summary>Ends all links and takes no more devices.</summary>
    public void Close()
    {
        isClosed = true;
        foreach (var device in devices.Values.ToArray())
        {
            if (device.ConnectionState != DeviceConnectionState.Disconnected)
            {
                device.Disconnect();
                device.WillShutdown = true; // listeners hear of the link's end at once, as the device stops listening itself
            }
            device.Unsubscribe();
        }
        devices.Clear();
    }

    public AbstractZEKODevice? FindZekoDevice(string deviceID)
    {
        if (devices.TryGetValue(deviceID, out var device)) return device;
        log.Warn($"device not found in device list deviceId:{deviceID}");
        return null;
    }

    /// <summary>The strongest signal first.</summary>
    public List<IZEKODevice> DevicesInState(DeviceState state, bool includeBootLoaderDevices) => Nearest(
        devices.Values.Where(device => device.State == state && (includeBootLoaderDevices || !device.IsBootLoader)));

    /// <summary>The strongest signal first. A failed interrogation does not count as connected.</summary>
    public List<IZEKODevice> DevicesConnected(bool connected) => Nearest(Present.Where(device => Connectedness(device) == connected));

    /// <summary>Numbers the devices anew by their signal.</summary>
    public void OrderDevicesByRSSI()
    {
        sortingKeyCounter = 0;
        foreach (var device in devices.Values.OrderByDescending(device => device.RSSIValue).ToArray()) AssignNextSortingKey(device);
    }

    private static List<IZEKODevice> Nearest(IEnumerable<IZEKODevice> devices) =>
        [.. devices.OrderByDescending(device => device.RSSIValue)];

    private static bool Connectedness(IZEKODevice device) =>
        device.State is DeviceState.Connecting or DeviceState.Interrogating or DeviceState.InterrogationFinished;

    private static AbstractZEKODevice? CreateDeviceForGattService(IBleDevice bleDevice, Guid service, IZEKODeviceConfig config) =>
        service.ToString() switch
        {
            ZEKODevice.V3_SERVICE => new ZEKODevice(bleDevice, config),
            V3BootloaderDevice.V3_BOOTLOADER_SERVICE => new V3BootloaderDevice(bleDevice, config),
            _ => null,
        };

    private void AssignNextSortingKey(AbstractZEKODevice device) => device.SortingKey = ++sortingKeyCounter;

    private void Register(AbstractZEKODevice device)
    {
        if (isClosed) return;
        AssignNextSortingKey(device);
        (device.StateReport, device.DisconnectReport) = (onStateUpdated, onDisconnected);
        devices[device.DeviceID] = device;
        device.Subscribe();
    }

    /// <summary>A Bluetooth device that has not advertised enough yet.</summary>
    private sealed class PendingDevice(DeviceListTracker tracker, IBleDevice bleDevice, IZEKODeviceConfig config)
    {
        private bool instantiated;

        public void Watch()
        {
            bleDevice.VisibilityStateChanged += Check;
            bleDevice.ServiceGuidChanged += Check;
            bleDevice.ManufacturerDataChanged += Check;
            bleDevice.Disappeared += Forget;
            Check();
        }

        private void Check()
        {
            if (instantiated) return;
            if (bleDevice.ManufacturerData is null || bleDevice.ServiceGuid is not { } service)
            {
                log.Debug($"Device appeared: '{bleDevice.Name}' but does not have complete data.");
                return;
            }
            log.Debug($"Device appeared: '{bleDevice.Name}'");
            if (CreateDeviceForGattService(bleDevice, service, config) is not { } device)
            {
                log.Info($"Ignoring unsupported ZEKO device type: name='{bleDevice.Name}' id={bleDevice.ID} serviceID={service}");
                return;
            }
            instantiated = true;
            Forget();
            tracker.Register(device);
        }

        private void Forget()
        {
            bleDevice.VisibilityStateChanged -= Check;
            bleDevice.ServiceGuidChanged -= Check;
            bleDevice.ManufacturerDataChanged -= Check;
            bleDevice.Disappeared -= Forget;
        }
    }
}
