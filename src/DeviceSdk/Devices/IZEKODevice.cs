using DeviceSdk.Messages;

namespace DeviceSdk.Devices;

/// <summary>A hub or figure as the app sees it. Commands only ask: a value changes when the device reports it.</summary>
public interface IZEKODevice
{
    string DeviceID { get; }
    DeviceSystemType SystemType { get; }
    int SystemDeviceNumber { get; }
    DeviceType DeviceType => new(SystemType, SystemDeviceNumber);
    bool IsBootLoader { get; }
    DeviceCompatibleProtocolSpecificationVersionType CompatibleProtocolSpecification { get; }

    DeviceState State { get; }

    /// <summary>(device, old state, new state)</summary>
    event Action<IZEKODevice, DeviceState, DeviceState>? OnDeviceStateUpdated;

    /// <summary>Null before the first connection.</summary>
    ZEKODeviceInfo? DeviceInfo { get; }
    event Action<IZEKODevice, ZEKODeviceInfo>? OnDeviceInfoUpdated;

    /// <summary>Null until the device has advertised.</summary>
    ZEKOManufacturerData? ManufactureData { get; }

    /// <summary>(device, previous record, new record)</summary>
    event Action<IZEKODevice, ZEKOManufacturerData, ZEKOManufacturerData?>? OnManufacturerDataUpdated;

    string? DeviceName { get; }
    event Action<IZEKODevice, string>? OnNameUpdated;
    bool IsValidDeviceNameLength(string name);
    void UpdateDeviceName(string name);

    bool ButtonPressed { get; }
    event Action<IZEKODevice, bool>? OnButtonStateUpdated;

    /// <summary>Per cent.</summary>
    int BatteryLevel { get; }
    event Action<IZEKODevice, int>? OnBatteryLevelPercentageUpdated;

    /// <summary>The signal as this machine hears the device, in dBm.</summary>
    int RSSIValue { get; }
    event Action<IZEKODevice, int>? OnRSSIValueUpdated;

    /// <summary>The signal as the device hears this machine.</summary>
    int HubCalculatedRSSIValue { get; }
    event Action<IZEKODevice, int>? OnHubCalculatedRSSIValueUpdated;

    int WriteMTUSize { get; }
    event Action<IZEKODevice, int>? OnWriteMTUSizeReceived;

    bool IsAlertHigh(HubAlertType type);
    event Action<IZEKODevice, HubAlertType, bool>? OnAlertStateUpdated;

    DeviceFunction SupportedFunctions { get; }
    int LastConnectedNetworkId { get; }
    void SetConnectedNetworkID(int networkID);

    void EnableBusyIndication(bool enable);
    void EnableValueUpdates(bool enable, ValueEnableUpdateType type);
    void UpdateValueForType(ValueUpdateType type);
    void ResetValueForType(ValueResetType type);

    /// <summary>Set before the device is switched off on purpose: its link counts as down from then on.</summary>
    bool WillShutdown { get; set; }
    event Action<IZEKODevice>? OnDeviceWillSwitchOff;
    event Action<IZEKODevice>? OnDeviceWillDisconnect;
    event Action<IZEKODevice>? OnDeviceWillGoIntoBootMode;
    event Action<IZEKODevice, MessageErrorType, string, MessageType>? OnDidExperienceError;

    IReadOnlyList<BehaviourType> DeviceBehaviours { get; }
    void SetDeviceBehaviours(IReadOnlyList<BehaviourType> behaviours);

    IReadOnlyList<IZEKOService> Services { get; }
    IReadOnlyList<IZEKOService> InterternalServices { get; }
    IReadOnlyList<IZEKOService> ExternalServices { get; }
    IZEKOService? FindService(IOType type, bool virtualConnection);
    IZEKOService? FindService(int portID);
    IZEKOService? FindVirtualService(int portID1, int portID2);

    /// <summary>(device, service, connected)</summary>
    event Action<IZEKODevice, IZEKOService, bool>? OnServiceConnectionChanged;
    event Action<IZEKODevice, string>? OnFailToAddServiceWithError;

    ZEKOVirtualServiceManager? VirtualServiceManger { get; }
    void SetupVirtualMotorPair(uint portID1, uint portID2);
    void DisconnectVirtualMotorPair(uint portID);
}
