namespace DeviceSdk.Devices;

/// <summary>A port by its purpose. Its number differs between hubs and their firmware: see <see cref="DevicePortMap"/>.</summary>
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

public static class DevicePortExtensions
{
    extension(DevicePort port)
    {
        public static DevicePort DevicePortByIndex(int index) => Enum.IsDefined((DevicePort)index) ? (DevicePort)index : DevicePort.Unknown;

        public int PortLabelIndex => Math.Max((int)port, 0);
        public string PortLabelString => port.ToString();

        /// <summary>The port's number on that device, −1 if it has none.</summary>
        public int PortNumber(IZEKODevice device) => DevicePortMap.FindDevicePortMap(device)?.PortNumberFromDevicePort(port) ?? -1;
    }
}
