namespace DeviceSdk.Devices;

/// <summary>Small, lasting numbers for devices, so that an app can speak of "the second one".</summary>
public interface IDeviceAddressLookup
{
    event Action? OnNewAddress;

    IEnumerable<string> AllKnownDeviceIds();
    bool DeviceHasAnAddress(IZEKODevice? device);

    /// <summary>Null for an address that is free or does not exist.</summary>
    IZEKODevice? GetZEKODeviceForAddress(int address);
    void RemoveDevices(IEnumerable<string> deviceIDsToRemove);

    // Addresses that are not named become free.
    void SetZekoDeviceOrder(IReadOnlyDictionary<int, IZEKODevice> newAddressOrder);
    void SetZekoDeviceOrder(IReadOnlyDictionary<int, string> newAddressOrder);

    /// <summary>The device's address, a new one if it has none yet; −1 when there is none to give.</summary>
    (bool Found, int Address) TryGetAddressForZEKODevice(IZEKODevice device);
    bool TryGetAddressForZEKODevice(IZEKODevice device, out int address);

    /// <summary>The address that the device has already; −1 for none.</summary>
    bool TryLookupDeviceAddress(IZEKODevice device, out int address);

    void SetMaxAllowedDevices(int maxDevices);
    int GetMaxAllowedDevices();
}
