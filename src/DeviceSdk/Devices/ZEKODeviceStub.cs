using DeviceSdk.Messages;

namespace DeviceSdk.Devices;

/// <summary>A device without hardware, for places that only show one. It takes every request and reports nothing.</summary>
public sealed class ZEKODeviceStub(string deviceID, string name, int batteryLevel) : IZEKODevice
{
    public string DeviceID { get; set; } = deviceID;
    public string? DeviceName { get; set; } = name;
    public int BatteryLevel { get; set; } = batteryLevel;
    public DeviceState State { get; set; } = DeviceState.InterrogationFinished;
    public DeviceSystemType SystemType { get; set; } = DeviceSystemType.ZEKOSystem1;
    public int SystemDeviceNumber { get; set; }
    public DeviceFunction SupportedFunctions { get; set; }
    public int LastConnectedNetworkId { get; set; }
    public int RSSIValue { get; set; }
    public int HubCalculatedRSSIValue { get; set; }
    public DeviceCompatibleProtocolSpecificationVersionType CompatibleProtocolSpecification { get; set; }
    public bool LowVoltageState { get; set; }
    public bool WillShutdown { get; set; }
    public bool IsBootLoader { get; set; }

    public ZEKODeviceInfo? DeviceInfo { get; set; }
    public ZEKOManufacturerData? ManufactureData => null;
    public ZEKOVirtualServiceManager? VirtualServiceManger => null;
    public bool ButtonPressed => false;
    public int WriteMTUSize => 0;
    public bool IsAlertHigh(HubAlertType type) => false;
    public bool IsValidDeviceNameLength(string name) => true;

    public IReadOnlyList<IZEKOService> Services => [];
    public IReadOnlyList<IZEKOService> InterternalServices => [];
    public IReadOnlyList<IZEKOService> ExternalServices => [];
    public IZEKOService? FindService(IOType type, bool virtualConnection) => null;
    public IZEKOService? FindService(int portID) => null;
    public IZEKOService? FindVirtualService(int portID1, int portID2) => null;

    public void UpdateDeviceName(string name) => DeviceName = name;
    public void SetConnectedNetworkID(int networkID) { }
    public void EnableBusyIndication(bool enable) { }
    public void EnableValueUpdates(bool enable, ValueEnableUpdateType type) { }
    public void UpdateValueForType(ValueUpdateType type) { }
    public void ResetValueForType(ValueResetType type) { }
    public void SetupVirtualMotorPair(uint portID1, uint portID2) { }
    public void DisconnectVirtualMotorPair(uint portID) { }

    public void AddService(IZEKOService service) { }
    public void RemoveService(IZEKOService service) { }
    public void RemoveService(int portID) { }
    public void HandleInterrogationSucceeded(bool success) { }
    public DeviceFlashState GetCurrentFlashState() => DeviceFlashState.Idle;

    public IReadOnlyList<BehaviourType> DeviceBehaviours { get; private set; } = [];
    public void SetDeviceBehaviours(IReadOnlyList<BehaviourType> behaviours) => DeviceBehaviours = behaviours;

    public event Action<IZEKODevice, DeviceState, DeviceState>? OnDeviceStateUpdated { add { } remove { } }
    public event Action<IZEKODevice, ZEKODeviceInfo>? OnDeviceInfoUpdated { add { } remove { } }
    public event Action<IZEKODevice, ZEKOManufacturerData, ZEKOManufacturerData?>? OnManufacturerDataUpdated { add { } remove { } }
    public event Action<IZEKODevice, string>? OnNameUpdated { add { } remove { } }
    public event Action<IZEKODevice, bool>? OnButtonStateUpdated { add { } remove { } }
    public event Action<IZEKODevice, int>? OnBatteryLevelPercentageUpdated { add { } remove { } }
    public event Action<IZEKODevice, int>? OnRSSIValueUpdated { add { } remove { } }
    public event Action<IZEKODevice, int>? OnHubCalculatedRSSIValueUpdated { add { } remove { } }
    public event Action<IZEKODevice, int>? OnWriteMTUSizeReceived { add { } remove { } }
    public event Action<IZEKODevice, HubAlertType, bool>? OnAlertStateUpdated { add { } remove { } }
    public event Action<IZEKODevice>? OnDeviceWillSwitchOff { add { } remove { } }
    public event Action<IZEKODevice>? OnDeviceWillDisconnect { add { } remove { } }
    public event Action<IZEKODevice>? OnDeviceWillGoIntoBootMode { add { } remove { } }
    public event Action<IZEKODevice, MessageErrorType, string, MessageType>? OnDidExperienceError { add { } remove { } }
    public event Action<IZEKODevice, IZEKOService, bool>? OnServiceConnectionChanged { add { } remove { } }
    public event Action<IZEKODevice, string>? OnFailToAddServiceWithError { add { } remove { } }
}
