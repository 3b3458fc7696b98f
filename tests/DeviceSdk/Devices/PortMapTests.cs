using Bridges.Bluetooth;
using DeviceSdk.Devices;
using DeviceSdk.Messages;
using DeviceSdk.Services;
using Engine.Time;

namespace DeviceSdk.Tests.Devices;

public class PortMapTests : DeviceTestBase
{
    [Theory]
    [InlineData(64, "1.0.0.223", DevicePort.A, 55)]
    [InlineData(64, "1.0.0.224", DevicePort.A, 0)]
    [InlineData(65, "1.0.9.9999", DevicePort.Virtual1, 57)]
    [InlineData(65, "1.1.0.0", DevicePort.Virtual1, 16)]
    [InlineData(66, "1.0.0.0", DevicePort.InternalRGBLight, 52)]
    [InlineData(69, "1.0.0.0", DevicePort.A, -1)]
    public void Port_numbers_follow_the_hub_and_its_firmware(byte type, string firmware, DevicePort port, int number)
    {
        var device = Connected(new Hub(type) { Firmware = new(firmware) });
        Assert.Equal(number, port.PortNumber(device));
        Assert.Equal(number < 0 ? DevicePort.Unknown : port, DevicePortMap.DevicePortFromNumber(number < 0 ? 0 : number, device));
        Assert.Equal(-1, port.PortNumber(DeviceOver(new Hub(type)))); // the hub's firmware version is not known yet
    }

    [Fact]
    public void Ports_and_kinds_of_devices_go_by_number_and_name()
    {
        Assert.Equal(
            [DevicePort.Unknown, DevicePort.A, DevicePort.InternalGestureSensor, DevicePort.Unknown],
            new[] { -1, 0, 18, 19 }.Select(DevicePort.DevicePortByIndex));
        Assert.Equal(DeviceType.Hub128, DeviceTypeExtensions.DeviceTypeFromString("hub128"));
        Assert.Equal("Hub132", DeviceType.Of(0x84).StringFromDeviceType());
        Assert.Equal("Unkown device Hub1, add it in DeviceTypeExtensions",
            Assert.Throws<ArgumentException>(() => DeviceTypeExtensions.DeviceTypeFromString("Hub1")).Message);
        Assert.Throws<ArgumentException>(() => DeviceType.Of(1).StringFromDeviceType());
    }

    private static IO Motor(byte port, IOType type = IOType.ZEIOTypeMekronMotorL) => new(port, type, new Mode("POWER"), new Mode("SPEED"));

    [Fact]
    public void Two_like_motors_are_joined_once()
    {
        var hub = new Hub { Attached = { Motor(0), Motor(1), Motor(2), Motor(3, IOType.ZEIOTypeMekronMotorXL) } };
        var device = DeviceOver(hub);
        device.Connect();
        HandClock.Advance(1);
        Assert.Equal(["06 00 61 01 00 01"], hub.Packets.Where(packet => packet[6..8] == "61"));

        hub.Send(new MessageHubAttachedIOVirtualAttached(0, 20, IOType.ZEIOTypeMekronMotorL, 0, 1));
        hub.Attached.Add(Motor(20));
        HandClock.Advance(1);
        var pair = Assert.IsType<ZEKODualMekronMotor>(device.FindVirtualService(1, 0));
        Assert.Equal(new(1, 0, 0, 32), pair.ConnectInfo.SoftwareRevision);
        Assert.Equal(20, device.VirtualServiceManger!.ActualConnectedVirtualPortForExpectedVirtualPort(16));

        hub.Send(new MessageHubAttachedIODetached(0, 20));
        HandClock.Advance(1);
        Assert.Equal(-1, device.VirtualServiceManger.ActualConnectedVirtualPortForExpectedVirtualPort(16));
    }

    [Fact]
    public void Motors_known_before_the_hubs_firmware_are_joined_as_well()
    {
        var hub = new Hub(64) { Attached = { Motor(0, IOType.ZEIOTypeMotorWithTacho), Motor(1, IOType.ZEIOTypeMotorWithTacho) } };
        var device = Connected(hub);
        hub.Connectivity = DeviceConnectionState.Disconnected;
        device.Connect(); // the cache knows the motors by now, so that they exist before the hub's first answer
        HandClock.Advance(1);
        Assert.Equal(["06 00 61 01 00 01"], hub.Packets.Where(packet => packet[6..8] == "61"));
    }
}
