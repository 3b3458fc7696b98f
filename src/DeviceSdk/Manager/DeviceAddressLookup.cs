using DeviceSdk.Devices;
using Foundation.Logging;

namespace DeviceSdk.Manager;

/// <summary>Gives out up to four addresses. When all are taken, a new device gets the address of one that is not connected.</summary>
public sealed class DeviceAddressLookup : IDeviceAddressLookup
{
    private const int hardMaxAddressLimit = 4;

    private static readonly ILog log = LogManager.GetLogger<DeviceAddressLookup>();

    private readonly IZEKODeviceManager manager;
    private string?[] addresses = [];

    public DeviceAddressLookup(IZEKODeviceManager manager, int maxAddresses)
    {
        this.manager = manager;
        SetMaxAllowedDevices(maxAddresses);
    }

    public event Action? OnNewAddress;

    public int GetMaxAllowedDevices() => addresses.Length;

    public void SetMaxAllowedDevices(int maxDevices)
    {
        var limit = Math.Clamp(maxDevices, 1, hardMaxAddressLimit);
        if (limit != maxDevices) log.Warn($"DeviceAddressLookup constructed with {maxDevices}. Clamped to {limit}");
        Array.Resize(ref addresses, limit);
    }

    public IEnumerable<string> AllKnownDeviceIds() => addresses.OfType<string>();
    public string? GetDeviceId(int address) => addresses.ElementAtOrDefault(address);
    public bool DeviceHasAnAddress(IZEKODevice? device) => device is not null && addresses.Contains(device.DeviceID);
    public IZEKODevice? GetZEKODeviceForAddress(int address) => GetDeviceId(address) is { } id ? manager.FindZekoDevice(id) : null;
    public bool TryLookupDeviceAddress(IZEKODevice device, out int address) => (address = Array.IndexOf(addresses, device.DeviceID)) >= 0;

    public (bool Found, int Address) TryGetAddressForZEKODevice(IZEKODevice device) =>
        (TryGetAddressForZEKODevice(device, out var address), address);

    public bool TryGetAddressForZEKODevice(IZEKODevice device, out int address)
    {
        address = -1;
        if (manager.FindZekoDevice(device.DeviceID) is not { } known) return false;
        var name = $"{device.DeviceName} hash:{device.GetHashCode()}";
        if (known.State == DeviceState.DisconnectedNotAdvertising)
        {
            log.Debug($"CC: {name}: Will not assign an address to a device which is disconnectedNotAdvertising");
            return false;
        }
        if (TryLookupDeviceAddress(device, out address))
        {
            log.Debug($"CC: {name} : Already has address: {address}");
            return true;
        }
        address = Array.IndexOf(addresses, null);
        if (address >= 0) log.Debug($"CC: {name} Got address from an empty slot: {address}");
        else
        {
            log.Debug("CC: All address slots are occupied, will see if one can be released");
            address = Array.FindLastIndex(addresses, id => !IsConnected(id!));
            if (address < 0)
            {
                log.Debug($"CC: All slots are occupied and connected, cannot supply an address for {name}");
                return false;
            }
            var displaced = addresses[address]!;
            log.Debug($"CC: {name} is taking the place from Device with ID {displaced}  hash:{displaced.GetHashCode()} " +
                $"at address {address}");
        }
        addresses[address] = device.DeviceID;
        OnNewAddress?.Invoke();
        return true;
    }

    public void RemoveDevices(IEnumerable<string> deviceIDsToRemove)
    {
        log.Debug("CC: Removing devices from lookup:");
        foreach (var id in deviceIDsToRemove)
        {
            if (Array.IndexOf(addresses, id) is not (>= 0 and var address)) continue;
            addresses[address] = null;
            log.Debug($"CC: removing device with id. :{id}");
        }
    }

    public void SetZekoDeviceOrder(IReadOnlyDictionary<int, IZEKODevice> newAddressOrder) =>
        SetZekoDeviceOrder(newAddressOrder.ToDictionary(entry => entry.Key, entry => entry.Value.DeviceID));

    public void SetZekoDeviceOrder(IReadOnlyDictionary<int, string> newAddressOrder)
    {
        var highest = newAddressOrder.Keys.DefaultIfEmpty().Max();
        if (highest >= addresses.Length)
            throw new NotSupportedException($"Address {highest} beyond max assignable address: {addresses.Length - 1}.");
        log.Debug("CC: Setting new order for zeko device addresses");
        addresses = [.. Enumerable.Range(0, addresses.Length).Select(newAddressOrder.GetValueOrDefault)];
    }

    private bool IsConnected(string deviceID) =>
        manager.FindZekoDevice(deviceID) is { State: not (DeviceState.DisconnectedAdvertising or DeviceState.DisconnectedNotAdvertising) };
}
