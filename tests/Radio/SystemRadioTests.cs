using System.Text;
using Bridges.Bluetooth;
using DeviceSdk.Devices;
using DeviceSdk.Messages;
using Engine;
using Engine.Time;
using FigureSimulator.Figures;
using FigureSimulator.Hubs;
using Radio;
using Tmds.DBus.Protocol;

public sealed class SystemRadioTests : IDisposable
{
    private const string SecondAdapter = "/org/bluez/hci1";
    private static readonly string hub = GattService.AllServices[0].Uuid, hubPort = GattService.AllServices[0].Characteristics[0].Uuid,
        flashLoader = GattService.AllServices[1].Uuid;
    private readonly EngineRun run = EngineRun.StartByHand();
    private readonly Figure figure = new(FigureKind.Pelto, "02:00:00:00:00:09");
    private readonly Hub motors = new("02:00:00:00:00:0A", "Hub");
    private readonly PrivateBus bus;
    private readonly BluetoothStandIn air;
    private readonly HeardRadio program;

    public SystemRadioTests()
    {
        try
        {
            bus = new();
            air = new(bus, figure, motors);
            program = new(bus.Address);
            figure.SwitchOn();
        }
        catch
        {
            Dispose(); // nobody else does, and the next test could not start its engine
            throw;
        }
    }

    private string Id => HeardRadio.IdOf(figure);

    public void Dispose()
    {
        program?.Dispose();
        air?.Dispose();
        bus?.Dispose();
        motors.Dispose();
        run.Dispose();
    }

    [Fact]
    public void A_figure_is_found_connected_heard_and_lost()
    {
        program.Begin();
        program.Connect(figure);
        program.Until("ReceivedPacket|" + Id); // the figure introduces itself
        program.Say($"SendPacket|{Id}|{hub}|{hubPort}|{Convert.ToBase64String([5, 0, 1, 1, 5])}|0|0|7");
        program.Until($"PacketSent|{Id}|{hub}|{hubPort}");
        program.Say($"SendPacketNotifyOnDataTransmitted|{Id}|{hub}|{hubPort}|{Convert.ToBase64String([5, 0, 1, 1, 5])}|42|F");
        program.Until($"PacketTransmitted|{Id}|{hub}|{hubPort}|42");

        figure.Vanish();
        program.Until($"DeviceConnectionStateChanged|{Id}|Disconnected|");
        program.Say($"SendPacket|{Id}|{hub}|{hubPort}|AA==|0|0|8");
        program.Until($"PacketDropped|{Id}|{hub}|{hubPort}|8");
    }

    /// <summary>The service keeps what it knows of a paired toy from one link to the next.</summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void Every_link_of_fifty_is_as_good_as_the_first(bool isPaired)
    {
        air.DeviceOf(figure).IsPaired = isPaired;
        program.Begin();
        for (var i = 0; i < 50; i++)
        {
            if (i == 25) figure.Firmware = new(5, 1, 8, 0); // all that it offers has moved to other places
            program.Connect(figure);
            program.Until("ReceivedPacket|" + Id);
            program.Say($"GetWriteMTUSize|{Id}|{hub}|{hubPort}");
            program.Until($"WriteMTUSize|{Id}|{hub}|{hubPort}|182");
            program.Forget();
            program.Say($"DisconnectFromDevice|{Id}");
            program.Until($"DeviceConnectionStateChanged|{Id}|Disconnected|%");
            program.Until(() => !figure.IsConnected, "the link's end");
        }
        Assert.Equal(50, air.Connections);
    }

    [Fact]
    public void A_hub_that_restarts_into_its_flash_loader_is_found_and_connected_as_one()
    {
        var id = HeardRadio.IdOf(motors);
        motors.SwitchOn();
        program.Begin();
        program.Connect(motors);
        var command = new MessageFirmwareBootMode(0, Encoding.ASCII.GetBytes(ZEKODeviceConfig.SimulatedBootModeGuard));
        program.Say($"SendPacket|{id}|{hub}|{hubPort}|{Convert.ToBase64String(command.unparse())}|0|0|7");
        program.Until($"DeviceConnectionStateChanged|{id}|Disconnected|");
        program.Forget();
        program.Until(() => program.HasHeard($"DeviceStateChanged|{id}|Visible|") && motors.IsInFlashLoader, "the flash loader");
        Assert.True(program.HasHeard($"DeviceStateChanged|{id}|Visible|SHVi|{flashLoader}|"));
        program.Connect(motors);
    }

    [Fact]
    public void The_program_frees_its_toys_at_its_end_and_at_its_start_those_of_a_program_that_was_killed()
    {
        program.Begin();
        program.Connect(figure);
        program.Dispose();
        Assert.True(HandClock.AdvanceUntil(() => !figure.IsConnected));

        var device = air.DeviceOf(figure);
        HandClock.Advance(1);
        device.Hear();
        device.Connect().Unawaited(); // nobody listens to this link
        Assert.True(HandClock.AdvanceUntil(() => device.IsConnected));
        HandClock.Advance(1);
        using var next = new HeardRadio(bus.Address);
        next.Begin();
        next.Connect(figure);

        // Another program does not take it away.
        using var other = new HeardRadio(bus.Address);
        other.Begin();
        HandClock.Advance(2);
        Assert.True(figure.IsConnected);
    }

    [Fact]
    public void A_toy_that_was_connected_in_the_systems_settings_is_found_when_it_is_next_looked_for()
    {
        program.Begin();
        program.Until($"DeviceStateChanged|{Id}|Visible|");
        program.Say("SetScanState|F");
        var device = air.DeviceOf(figure);
        device.Connect().Unawaited();
        Assert.True(HandClock.AdvanceUntil(() => device.IsConnected));
        HandClock.Advance(2);
        program.Forget();
        program.Scan();
        program.Connect(figure);
    }

    [Fact]
    public void A_search_leaves_a_toy_alone_that_another_program_is_just_connecting()
    {
        using var other = new HeardRadio(bus.Address);
        other.Begin(scans: false);
        program.Begin();
        program.Until($"DeviceStateChanged|{Id}|Visible|");
        program.Say($"ConnectToDevice|{Id}|{Convert.ToBase64String("sendStrategy=HardAck;autoConnect=false;"u8)}");
        program.Until(() => air.DeviceOf(figure).IsConnected, "the link");
        other.Scan();
        program.Until($"DeviceConnectionStateChanged|{Id}|Connected|");
        HandClock.Advance(2);
        Assert.True(figure.IsConnected);
    }

    [Fact]
    public void A_service_that_restarts_and_an_adapter_that_is_switched_off_take_the_link_and_give_the_air_back()
    {
        program.Begin();
        program.Connect(figure);
        program.Forget();
        air.Restart();
        program.Until($"DeviceDisappeared|{Id}");
        program.Until("ScanStateChanged|NotScanning");
        program.Scan();
        program.Connect(figure);
        program.Forget();
        air.SwitchAdapter(false);
        program.Until("ScanStateChanged|BluetoothDisabled");
        Assert.True(program.HasHeard($"DeviceConnectionStateChanged|{Id}|Disconnected"));
        Assert.Equal(RadioStatus.Off, program.Radio.Status);
        program.Forget();
        Assert.True(Done(program.Radio.SwitchOn()));
        program.Until("ScanStateChanged|NotScanning");
    }

    [Fact]
    public void Another_adapter_takes_over_when_the_first_is_pulled_out_or_switched_off()
    {
        program.Begin();
        air.PlugIn(SecondAdapter);
        program.Connect(figure);
        HandClock.Advance(2);
        air.PullOut("/org/bluez/hci0");
        program.Until($"DeviceConnectionStateChanged|{Id}|Disconnected|");
        program.Connect(figure, "hci1"); // it has gone on searching by itself
        Assert.Equal(RadioStatus.On, program.Radio.Status);

        air.PlugIn("/org/bluez/hci0");
        HandClock.Advance(1);
        Assert.True(figure.IsConnected);
        air.SwitchAdapter(false, SecondAdapter);
        program.Connect(figure);
        air.PullOut(SecondAdapter);
        air.PullOut("/org/bluez/hci0");
        program.Until("ScanStateChanged|BluetoothUnavailable");
        Assert.Equal(RadioStatus.Absent, program.Radio.Status);
    }

    [Fact]
    public void A_toy_in_sight_that_the_service_forgets_is_reported_as_invisible_before_it_disappears()
    {
        program.Begin(scans: false);
        foreach (var (forget, state) in ((Action, string)[])[(SwitchOffAndOn, "NotScanning"), (air.Restart, "NotScanning"),
            (() => air.PullOut("/org/bluez/hci0"), "BluetoothUnavailable")])
        {
            program.Scan();
            program.Until($"DeviceStateChanged|{Id}|Visible|");
            program.Forget();
            forget();
            program.Until($"DeviceDisappeared|{Id}");
            Assert.InRange(program.PlaceOf($"DeviceStateChanged|{Id}|Invisible|"), 0, program.PlaceOf($"DeviceDisappeared|{Id}"));
            program.Until($"ScanStateChanged|{state}"); // before that, nothing can be searched for
        }

        void SwitchOffAndOn()
        {
            air.SwitchAdapter(false);
            program.Until("ScanStateChanged|BluetoothDisabled");
            air.SwitchAdapter(true);
            program.Until("ScanStateChanged|NotScanning");
        }
    }

    [Fact]
    public void A_toy_that_stands_still_stays_in_sight_although_the_adapter_reports_it_only_now_and_then()
    {
        air.SecondsBetweenReports = 15;
        program.Begin();
        program.Until($"DeviceStateChanged|{Id}|Visible|");
        HandClock.Advance(70);
        Assert.False(program.HasHeard($"DeviceStateChanged|{Id}|Invisible|"));
        figure.Vanish();
        program.Until($"DeviceStateChanged|{Id}|Invisible|");
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void A_toy_is_connected_if_its_main_service_can_be_heard_whether_the_others_refuse_or_do_not_answer(bool isRefused)
    {
        var device = air.DeviceOf(figure);
        foreach (var port in GattService.AllServices[2].Characteristics) device.Mute[port.Uuid.ToLowerInvariant()] = Answer();
        program.Begin();
        program.Connect(figure);
        program.Until("ReceivedPacket|" + Id);
        program.Say($"DisconnectFromDevice|{Id}");
        program.Until(() => !figure.IsConnected, "the link's end");

        device.Mute[hubPort] = Answer();
        program.Forget();
        program.Until($"DeviceStateChanged|{Id}|Visible|");
        program.Say($"ConnectToDevice|{Id}|{Convert.ToBase64String("sendStrategy=HardAck;autoConnect=false;"u8)}");
        program.Until($"DeviceConnectionStateChanged|{Id}|Disconnected|");
        Assert.False(program.HasHeard($"DeviceConnectionStateChanged|{Id}|Connected|"));

        BusRefusal? Answer() => isRefused ? new("NotPermitted", "Not Permitted") : null;
    }

    /// <summary>The service refuses to end a search that is only about to begin, and to begin one that has not ended.</summary>
    [Theory]
    [InlineData("TF")]
    [InlineData("TFT")]
    [InlineData("TFTF")]
    public void A_search_that_is_switched_quickly_ends_as_it_was_asked_for_last(string switches)
    {
        program.Begin(scans: false);
        foreach (var to in switches) program.Say("SetScanState|" + to);
        HandClock.Advance(2);
        Assert.Equal(switches[^1] == 'T', air.IsSearching);
        program.Say("SetScanState|F");
        program.Forget();
        program.Scan();
        program.Connect(figure);
    }

    [Fact]
    public void Invalid_objects_of_the_service_are_ignored()
    {
        program.Begin(scans: false);
        air.Shout("/org/bluez/hci0/dev_1", "org.bluez.Device1", new()
        {
            ["UUIDs"] = 7,
            ["RSSI"] = "loud",
            ["Name"] = 1.5,
            ["ManufacturerData"] = "none",
        });
        air.Shout("/org/bluez/hci0/dev_2", "org.bluez.Device1",
            new() { ["UUIDs"] = VariantValue.Array(new[] { hub }), ["RSSI"] = "loud", ["ManufacturerData"] = true });
        air.Shout("/org/bluez/hci0/dev_2/x/y", "org.bluez.GattCharacteristic1", []);
        program.Say("SetScanState|T");
        program.Until("DeviceStateChanged|" + Id);
        program.Say("Nobody|knows|this");
        program.Say("SendPacket|/org/bluez/hci0/dev_3|a|b|AA==|0|0|9");
        program.Until("PacketDropped|/org/bluez/hci0/dev_3|a|b|9");
        Assert.Contains("'Service'", Assert.Single(LoggedErrors.Take()).Text); // the characteristic belongs to none
    }

    [Fact]
    public void Without_a_bus_or_without_the_right_to_use_it_there_is_no_radio_and_the_user_can_be_told_why()
    {
        using var lonely = new HeardRadio("unix:path=/nowhere/bus");
        Assert.Equal(RadioStatus.Absent, StatusOf(lonely));

        using var strict = new PrivateBus(forbidden: "org.bluez");
        using var hidden = new BluetoothStandIn(strict, figure);
        using var stranger = new HeardRadio(strict.Address);
        Assert.Equal(RadioStatus.Refused, StatusOf(stranger));

        static RadioStatus StatusOf(HeardRadio radio)
        {
            radio.Say("Initialize|{}");
            radio.Say("SetScanState|T");
            radio.Until("Log|");
            Assert.True(radio.HasHeard("ScanStateChanged|BluetoothUnavailable"));
            return radio.Radio.Status;
        }
    }

    private static T Done<T>(Task<T> task)
    {
        Assert.True(HandClock.AdvanceUntil(() => task.IsCompleted));
        return task.Result;
    }
}
