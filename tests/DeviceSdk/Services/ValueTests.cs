using DeviceSdk.Devices;
using DeviceSdk.Messages;
using DeviceSdk.Services;
using Engine.Time;

namespace DeviceSdk.Tests.Services;

public class ValueTests : DeviceTestBase
{
    private static readonly IO tilt = new(1, IOType.ZEIOTypeTiltSensor,
        new("ANGLE", 2), new("TILT"), new("CRASH", 3, ModeInformationValueFormatType.TYPE_16BIT, MaxRaw: 1000))
    { Combinations = [3, 7] };

    private sealed class Listener : IZEKOGeneralServiceDelegate, IZEKOTiltSensorDelegate
    {
        public List<string> Heard { get; } = [];

        public void DidChangeState(IZEKOService service, ServiceState oldState, ServiceState newState) => Heard.Add($"{newState}");
        public void DidUpdateInputFormat(IZEKOService service, ZEKOInputFormat? oldFormat, ZEKOInputFormat? newFormat) =>
            Heard.Add($"mode {newFormat?.Mode}");
        public void DidUpdateInputFormatCombined(IZEKOService service, ZEKOInputFormatCombined? oldFormat,
            ZEKOInputFormatCombined? newFormat) =>
            Heard.Add($"combination {newFormat?.CombinationIndex}");
        public void DidUpdateValueData(IZEKOService service, ZEKOValue? oldValue, ZEKOValue newValue) =>
            Heard.Add($"{newValue.ModeName} {newValue.RawValuesToString()}, before {oldValue?.RawValuesToString()}");
        public void DidUpdateAngle(ZEKOTiltSensor sensor, ZEKOValue? oldValue, ZEKOValue newValue) => Heard.Add("angle");
        public void DidUpdateCrash(ZEKOTiltSensor sensor, ZEKOValue? oldValue, ZEKOValue newValue) => Heard.Add("crash");
        public void DidUpdateDirection(ZEKOTiltSensor sensor, ZEKOValue? oldValue, ZEKOValue newValue) => Heard.Add("direction");
    }

    private static (Hub Hub, ZEKOTiltSensor Sensor, Listener Listener) Sensor()
    {
        var hub = new Hub { Attached = { tilt, new IO(2, IOType.ZEIOTypeMotionSensor, new Mode("DIST")) } };
        var device = Connected(hub);
        foreach (var service in device.Services) service.UpdateInputFormat(service.DefaultInputFormat);
        HandClock.Advance(0.1);
        hub.Listen();
        var listener = new Listener();
        device.FindService(1)!.RegisterDelegate(listener);
        device.FindService(1)!.RegisterDelegate(listener); // a listener registered twice is called once
        return (hub, (ZEKOTiltSensor)device.FindService(1)!, listener);
    }

    [Fact]
    public void A_value_is_decoded_stored_and_told()
    {
        var (hub, sensor, listener) = Sensor();
        hub.Deliver("06 00 45 01 32 FB");
        hub.Deliver("06 00 45 01 7F 00");
        Assert.Equal(["ANGLE 50, -5, before ", "angle", "ANGLE 127, 0, before 50, -5", "angle"], listener.Heard);

        var value = sensor.Angle!;
        Assert.Equal([100, 0], value.PctValues!); // percentages are clamped to the range
        Assert.Equal([10, 0], value.SIValues!);
        Assert.Equal([0x7F, 0], value.RawData.ToArray());

        Assert.Equal("[ZEKOInputFormat: Revision=, PortID=1, TypeNumber=34, Type=ZEIOTypeTiltSensor, Mode=0, DeltaInterval=1, " +
            "Unit=ZEInputFormatUnitRaw, NotificationsEnabled=True]", sensor.InputFormat!.ToString());
        sensor.UpdateCurrentInputFormatWithNewMode(2);
        Assert.Equal(["0A 00 41 01 02 01 00 00 00 01"], hub.Packets);
        Assert.NotNull(sensor.Angle); // the angle stays until the hub confirms the change of mode
        HandClock.Advance(0.1);
        Assert.Null(sensor.Angle);
        hub.Deliver("0A 00 45 01 01 00 FF FF E8 03");
        Assert.Equal([1, -1, 1000], sensor.Crash!.RawValues);
        Assert.Equal(["mode 2", "CRASH 1, -1, 1000, before ", "crash"], listener.Heard[4..]);
    }

    [Fact]
    public void One_report_can_tell_of_several_ports()
    {
        var (hub, sensor, _) = Sensor();
        using var log = new HeardLog();
        hub.Deliver("09 00 45 02 07 01 05 06 02");
        var distance = sensor.Device.FindService(2)!;
        Assert.Equal([7], distance.ValueForMode(0)!.RawValues);
        Assert.Equal([7, 1, 5, 6, 2], distance.ValueForMode(0)!.RawData.ToArray());
        Assert.Equal([5, 6], sensor.Angle!.RawValues);
        Assert.Equal("Value update error: Got only 0 bytes of 1", log.Texts[0]);

        hub.Deliver("0A 00 45 02 08 63 01 01 05 06");
        Assert.Equal([8], distance.ValueForMode(0)!.RawValues);
        Assert.Contains("Service not found on port 99. Cannot parse the rest of PortValueSingle message.", log.Texts);
    }

    [Fact]
    public void Several_modes_can_be_reported_together()
    {
        var (hub, sensor, listener) = Sensor();
        sensor.AddCombinedMode(1, 5);
        sensor.AddCombinedMode(2, 1);
        sensor.ActivateCombinedModes();
        Assert.Equal(
            [
                "05 00 42 01 02", "0A 00 41 01 02 01 00 00 00 01", "0A 00 41 01 01 05 00 00 00 01", "0A 00 41 01 02 01 00 00 00 01",
                "0A 00 41 01 02 01 00 00 00 01", "0A 00 42 01 01 01 20 10 21 22", "05 00 42 01 03",
            ],
            hub.Packets);
        HandClock.Advance(0.1);
        hub.Deliver("07 00 48 01 81 0F 00");
        listener.Heard.Clear();

        hub.Deliver("0D 00 46 01 00 0F 01 00 02 03 00 04 00");
        hub.Deliver("08 00 46 01 00 04 09 00"); // one number of three changed
        Assert.Equal(["TILT 2, before ", "direction", "CRASH 1, 3, 4, before ", "crash", "CRASH 1, 9, 4, before 1, 3, 4", "crash"],
            listener.Heard);

        using var log = new HeardLog();
        foreach (var wrong in new[] { "08 00 46 01 01 00 01 00", "06 00 46 01 00 01", "0A 00 46 01 00 01 01 00 02 03" }) hub.Deliver(wrong);
        Assert.Equal(3, log.Texts.Count(line => line.StartsWith("Invalid PortValueCombined data on port 1")));

        hub.Listen();
        sensor.UpdateCurrentInputFormatWithNewMode(0);
        Assert.Equal("05 00 42 01 06", hub.Packets[0]); // the combination of modes has to be undone before a single mode is set
    }

    [Fact]
    public void Modes_that_do_not_go_together_are_not_asked_for()
    {
        var hub = new Hub { Attached = { tilt with { Combinations = [3] } } };
        var sensor = Connected(hub).FindService(1)!;
        using var log = new HeardLog();
        sensor.AddCombinedMode(0, 1);
        sensor.AddCombinedMode(2, 1);
        sensor.AddCombinedMode(9, 1);
        sensor.ActivateCombinedModes();
        sensor.ActivateCombinedModes();
        Assert.Empty(hub.Packets);
        Assert.Equal(
            [
                "Mode 2 has been marked as an update trigger, but one is already present.",
                "No Mode Information found for service Tilt Sensor mode number 9",
                "No valid allowed combination of modes matches the configured one (mask=5) for the service Tilt Sensor.",
                "No combined modes have been built!",
            ],
            log.Texts);
    }

    [Fact]
    public void Each_IO_has_its_service()
    {
        var hub = new Hub();
        var device = Connected(hub);
        string ServiceOf(IOType type, bool isVirtual = false) =>
            new ZEKOService.Builder(device, new(1, ZEKORevision.Empty, ZEKORevision.Empty, type, isVirtual)).Build().ServiceName;

        Assert.Equal("Single Motor With Tacho", ServiceOf(IOType.ZEIOTypeMotorWithTacho));
        Assert.Equal("Virtual Motor With Tacho", ServiceOf(IOType.ZEIOTypeMotorWithTacho, isVirtual: true));
        Assert.Equal("Dual Mekron Tacho Motor", ServiceOf(IOType.ZEIOTypeMekronGreyAngularMotorL, isVirtual: true));
        Assert.Equal("Undefined", ServiceOf(IOType.ZEIOTypeMOSKOutfit));
        Assert.Equal("Undefined", ServiceOf((IOType)100));
        Assert.Empty(hub.Packets);

        // The services of these devices ask for reports from the start.
        Assert.Equal("MOSK Friendship Service", ServiceOf(IOType.ZEIOTypeMOSKFriendship));
        Assert.Equal("QuarnVM", ServiceOf(IOType.ZEIOTypeQuarnVM));
        Assert.Equal(["0A 00 41 01 00 01 00 00 00 01", "0A 00 41 01 00 01 00 00 00 01", "0A 00 41 01 02 01 00 00 00 01"], hub.Packets);
    }
}
