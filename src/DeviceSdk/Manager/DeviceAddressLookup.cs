using DeviceSdk.Devices;
using Foundation.Logging;

namespace DeviceSdk.Manager;

/// <summary>
/// Gives up to four devices small, lasting addresses, by which an app can speak of "the second one". When all are taken,
/// a new device gets that of one that is not connected.
/// </summary>
public sealed class DeviceAddressLookup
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

    /// <summary>The address that the device has already; −1 for none.</summary>
    public bool TryLookupDeviceAddress(IZEKODevice device, out int address) => (address = Array.IndexOf(addresses, device.DeviceID)) >= 0;

    /// <summary>The device's address, a new one if it has none yet.</summary>
    public bool TryGetAddressForZEKODevice(IZEKODevice device, out int address)
    {
        address = -1;
        if (manager.FindZekoDevice(device.DeviceID) is not { State: not DeviceState.DisconnectedNotAdvertising }) return false;
        if (TryLookupDeviceAddress(device, out address)) return true;
        address = Array.IndexOf(addresses, null);
        if (address < 0) address = Array.FindLastIndex(addresses, id => !IsConnected(id!));
        if (address < 0) return false;
        addresses[address] = device.DeviceID;
        OnNewAddress?.Invoke();
        return true;
    }

    public void RemoveDevices(IEnumerable<string> deviceIDs)
    {
        foreach (var id in deviceIDs)
            if (Array.IndexOf(addresses, id) is >= 0 and var address) addresses[address] = null;
    }

    /// <summary>Addresses that are not named become free.</summary>
    public void SetZekoDeviceOrder(IReadOnlyDictionary<int, string> newAddressOrder)
    {
        var highest = newAddressOrder.Keys.DefaultIfEmpty().Max();
        if (highest >= addresses.Length)
            throw new NotSupportedException($"Address {highest} beyond max assignable address: {addresses.Length - 1}.");
        addresses = [.. Enumerable.Range(0, addresses.Length).Select(newAddressOrder.GetValueOrDefault)];
    }

    private bool IsConnected(string deviceID) =>
        manager.FindZekoDevice(deviceID) is { State: not (DeviceState.DisconnectedAdvertising or DeviceState.DisconnectedNotAdvertising) };
}
