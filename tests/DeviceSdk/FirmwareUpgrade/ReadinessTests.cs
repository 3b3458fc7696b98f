using System.Collections;
using DeviceSdk.FirmwareUpgrade;
using DeviceSdk.Hubs;
using DeviceSdk.Messages;
using static DeviceSdk.FirmwareUpgrade.FirmwareUpdateReadiness;

namespace DeviceSdk.Tests.FirmwareUpgrade;

public sealed class ReadinessTests : DeviceTestBase
{
    private static ZEKODevice With(byte hub, int build, byte port, IOType type)
    {
        var link = new Hub(hub) { Firmware = new(1, 0, 0, build) };
        link.Attached.Add(new IO(port, type, new Mode("M")));
        return Connected(link);
    }

    [Theory]
    [InlineData(65, 1, 0, IOType.ZEIOTypeMotorWithTacho, Status.Hub65_UART_device_in_port_A,
        Status.Hub128_FW_too_old_and_any_UARTs_connected)]
    [InlineData(65, 1, 0, IOType.ZEIOTypeLight, Status.OK, Status.OK)]
    [InlineData(65, 1, 1, IOType.ZEIOTypeMotorWithTacho, Status.OK, Status.Hub128_FW_too_old_and_any_UARTs_connected)]
    [InlineData(128, 29, 2, IOType.ZEIOTypeVisionSensor, Status.OK, Status.Hub128_FW_too_old_and_any_UARTs_connected)]
    [InlineData(128, 30, 2, IOType.ZEIOTypeVisionSensor, Status.OK, Status.OK)]
    public void Some_hubs_must_have_things_unplugged(byte hub, int build, byte port, IOType type, Status check, Status ofHub128)
    {
        var device = With(hub, build, port, type);
        Assert.Equal(check, new PreFirmwareUpdateCheck(device).IsDeviceReadyForUpdate());
        Assert.Equal(ofHub128, new DeviceCheckerHub128().IsDeviceReady(device));
    }

    [Fact]
    public void The_readiness_of_a_missing_hub_is_unknown()
    {
        Assert.Equal(Status.InternalError, new PreFirmwareUpdateCheck(null).IsDeviceReadyForUpdate());
        Assert.Equal(Status.InternalError, new DeviceCheckerHub128().IsDeviceReady(DeviceOver(new Hub())));
    }

    [Fact]
    public void Routines_within_routines_run_as_one_and_an_error_ends_them_all()
    {
        static IEnumerator Outer()
        {
            yield return 1;
            yield return Inner(2);
            yield return new object[] { 4, Inner(5), 7 };
            yield return null;
            throw new FormatException("broken");
        }
        static IEnumerator Inner(int first)
        {
            yield return first;
            yield return first + 1;
        }
        Exception? caught = null;
        var items = new List<object?>();
        for (var steps = SafeEnumerator.Create(new FlattenedEnumerator(Outer()), error => caught = error); steps.MoveNext();)
            items.Add(steps.Current);
        Assert.Equal([1, 2, 3, 4, 5, 6, 7, null], items);
        Assert.IsType<FormatException>(caught);
    }
}
