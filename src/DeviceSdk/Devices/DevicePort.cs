namespace DeviceSdk.Devices;

/// <summary>A port by what it is. Its number differs between hubs and their firmware: see <see cref="DevicePortMap"/>.</summary>
public enum DevicePort
{
    Unknown = -1,
    A,
    B,
    C,
    D,
    Virtual1,
    Virtual2,
    Virtual3,
    Virtual4,
    Virtual5,
    Virtual6,
    InternalRGBLight,
    InternalColorSensor,
    InternalAccelerometer,
    InternalOrientationAngleSensor,
    InternalCurrentSensor,
    InternalVoltageSensor,
    InternalTemperatureSensor,
    InternalGyroscopeSensor,
    InternalGestureSensor,
}
