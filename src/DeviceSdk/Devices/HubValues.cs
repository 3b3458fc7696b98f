namespace DeviceSdk.Devices;

/// <summary>Devices advertise a whole byte of these, which is kept as it is.</summary>
public enum DeviceFunction
{
    CentralMode = 0,
    PeripheralMode = 1,
    IOPorts = 2,
    ActsAsRemoteController = 3,
    Unknown = 4,
}

/// <summary>Numbered like the protocol's alerts.</summary>
public enum HubAlertType
{
    Unknown = 0,
    LowVoltage = 1,
    HighCurrent = 2,
    LowSignalStrength = 3,
    HighPowerUse = 4,
}

public enum DeviceCompatibleProtocolSpecificationVersionType
{
    ZEDeviceCompatibleProtocolVersionV2x = 0,
    ZEDeviceCompatibleProtocolVersionV3x = 1,
    ZEDeviceCompatibleProtocolVersionBootLoaderV3x = 2,
    Unknown = 3,
}

/// <summary>Misbehaviour that a developer can ask of the SDK, to see how the app copes.</summary>
public enum BehaviourType
{
    Regular = 0,
    InterrogationFailure = 1,
    TransferDisconnect = 2,
    PacketLoss = 3,
}

/// <summary>What a hub can be asked to report by itself.</summary>
public enum ValueEnableUpdateType
{
    AdvName = 0,
    ButtonState = 1,
    UpdateRSSI = 2,
    BatteryVoltage = 3,
    LowBatteryVoltageAlert = 4,
    HighCurrentAlert = 5,
    LowSignalStrengthAlert = 6,
    HighPowerUseAlert = 7,
}

/// <summary>What a hub can be asked for once.</summary>
public enum ValueUpdateType
{
    ZEDeviceRequestUpdateButtonState = 0,
    ZEDeviceRequestUpdateRSSI = 1,
    ZEDeviceRequestUpdateBatteryVoltage = 2,
    ZEDeviceRequestUpdateLowVoltageAlert = 3,
    ZEDeviceRequestUpdateHighCurrentAlert = 4,
    ZEDeviceRequestUpdateLowSignalStrengthAlert = 5,
    ZEDeviceRequestUpdateHighPowerUseAlert = 6,
}

public enum ValueResetType
{
    ZEDeviceResetTypeAdvName = 0,
    ZEDeviceResetTypeHardwareNetworkID = 1,
}
