using DeviceSdk.Devices;
using DeviceSdk.Messages;

namespace DeviceSdk.FirmwareUpgrade;

public static class FirmwareUpdateReadiness
{
    public enum Status
    {
        OK = 0,
        InternalError = 1,
        Hub128_FW_too_old_and_any_UARTs_connected = 2,
        Hub65_UART_device_in_port_A = 3,
    }
}

/// <summary>Whether a hub can be updated as it is: some must have certain things unplugged first.</summary>
public sealed class PreFirmwareUpdateCheck(IZEKODevice? device)
{
    public FirmwareUpdateReadiness.Status IsDeviceReadyForUpdate()
    {
        if (device is null) return FirmwareUpdateReadiness.Status.InternalError;
        return device.DeviceType == DeviceType.Hub65 ? new DeviceCheckerHub65().IsDeviceReady(device) : FirmwareUpdateReadiness.Status.OK;
    }
}

public interface IDeviceChecker
{
    FirmwareUpdateReadiness.Status IsDeviceReady(IZEKODevice device);
}

public sealed class DeviceCheckerHub65 : IDeviceChecker
{
    public FirmwareUpdateReadiness.Status IsDeviceReady(IZEKODevice device) =>
        device.HasUARTConnection(DevicePort.A)
            ? FirmwareUpdateReadiness.Status.Hub65_UART_device_in_port_A
            : FirmwareUpdateReadiness.Status.OK;
}

public sealed class DeviceCheckerHub128 : IDeviceChecker
{
    private static readonly ZEKORevision firstWithoutTrouble = new(1, 0, 0, 30);

    public FirmwareUpdateReadiness.Status IsDeviceReady(IZEKODevice device)
    {
        if (device is not { State: DeviceState.InterrogationFinished, DeviceInfo: { } info })
            return FirmwareUpdateReadiness.Status.InternalError;
        if (info.FirmwareRevision >= firstWithoutTrouble) return FirmwareUpdateReadiness.Status.OK;
        return Array.Exists([DevicePort.A, DevicePort.B, DevicePort.C, DevicePort.D], device.HasUARTConnection)
            ? FirmwareUpdateReadiness.Status.Hub128_FW_too_old_and_any_UARTs_connected
            : FirmwareUpdateReadiness.Status.OK;
    }
}

file static class PortExtensions
{
    public static bool HasUARTConnection(this IZEKODevice device, DevicePort port) =>
        device.FindService(port.PortNumber(device)) is { } service && IOTypes.HasUARTConnection.Contains(service.ioType);
}
