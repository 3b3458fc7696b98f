namespace DeviceSdk.Devices;

public enum DeviceManagerState
{
    ScanRequested = 0,
    Scanning = 1,
    NotScanning = 2,
    StopScanRequested = 3,
}

public enum BluetoothState
{
    Unknown = 0,
    On = 1,
    Off = 2,
    MissingLocationPermission = 3,
}

/// <summary>Gives access to all hubs and figures. It never throws: what it refuses, it logs.</summary>
public interface IZEKODeviceManager
{
    BluetoothState BluetoothState { get; }

    void Scan();
    void StopScanning();
    DeviceManagerState ScanState { get; }
    event Action<DeviceManagerState>? OnScanStateUpdated;

    /// <summary>What advertises or is connected, in the order of the last <see cref="RefreshDeviceList"/>.</summary>
    IZEKODevice[] Devices { get; }
    IZEKODevice? FindZekoDevice(string deviceID);

    // Both lists begin with the strongest signal.
    List<IZEKODevice> DevicesInState(DeviceState state, bool includeBootLoaderDevices);
    List<IZEKODevice> DevicesConnected(bool connected);

    /// <summary>Puts the devices in the order of their signal.</summary>
    void RefreshDeviceList();

    /// <summary>Null here: an app that needs addresses makes its own over the manager.</summary>
    IDeviceAddressLookup? DeviceAddressLookup => null;

    void ConnectToDevice(IZEKODevice device);
    void DisconnectDevice(IZEKODevice device);
    void RequestDeviceToSwitchOff(IZEKODevice device);
    void RequestDeviceToDisconnect(IZEKODevice device);

    /// <summary>(device, old state, new state), after the device's own event.</summary>
    event Action<IZEKODevice, DeviceState, DeviceState>? OnDeviceStateUpdated;
    event Action<IZEKODevice, DeviceDisconnectReason>? OnDeviceDisconnected;

    event Action? OnPacketSent;
    event Action? OnPacketReceived;
    event Action? OnPacketDropped;

    /// <summary>Puts an image on a device. Only one upgrade runs at a time.</summary>
    void FlashFirmware(
        string deviceID, FlashCompletionAction completionAction, byte[]? firmware,
        DeviceSystemType imageSystemType, int imageSystemDeviceNumber, Action<IFirmwareUpgradeProcess>? onCompletion);
    void StopFirmwareUpgradeProcess();
    IFirmwareUpgradeProcess? GetFlashProcess();
    DeviceFlashState FlashState { get; }
    DeviceFlashState GetCurrentFlashState() => FlashState;
    event Action<DeviceFlashState>? OnDeviceFlashStateUpdated;
    event Action<FlashErrorCode, string>? OnDeviceFlashFailed;
    event Action<float>? OnFlashProgressPercentageUpdated;

    /// <summary>(process, image size in bytes)</summary>
    event Action<IFirmwareUpgradeProcess, int>? OnSizeOfFlashFileUpdated;

    ZEKODeviceSDKVersionInfo SDKVersionInfo { get; }

    /// <summary>Forgets what was learnt about attached IOs, so that the next one of each kind is asked again.</summary>
    void ClearPersistedModeInformationCache();
}

public sealed record ZEKODeviceSDKVersionInfo(string Version, string BuildNumber, string Commit, string V2FirmwareVersion,
    string V3FirmwareVersion)
{
    public override string ToString() =>
        $"[ZEKODeviceSDKVersionInfo: Version={Version}, BuildNumber={BuildNumber}, Commit={Commit}, " +
        $"V2FirmwareVersion={V2FirmwareVersion}, V3FirmwareVersion={V3FirmwareVersion}]";
}
