using Bridges.Bluetooth;
using Engine;
using Engine.Time;
using FigureSimulator.Figures;
using Radio;
using Tmds.DBus.Protocol;

public sealed class SystemRadioTests : IDisposable
{
    private static readonly string hub = GattService.AllServices[0].Uuid, hubPort = GattService.AllServices[0].Characteristics[0].Uuid;
    private readonly EngineRun run = EngineRun.StartByHand();
    private readonly Figure figure = new(FigureKind.Pelto, "02:00:00:00:00:09");
    private readonly BluetoothStandIn.Bus bus = new();
    private readonly BluetoothStandIn air;
    private readonly SystemRadio radio;
    private readonly List<string> heard = [];

    public SystemRadioTests()
    {
        air = new(bus, figure);
        radio = new(heard.Add, bus.Address);
    }

    private string Id => "/org/bluez/hci0/dev_02_00_00_00_00_09";

    public void Dispose()
    {
        radio.Dispose();
        air.Dispose();
        bus.Dispose();
        run.Dispose();
    }

    [Fact]
    public void A_figure_is_found_connected_heard_and_lost()
    {
        Begin();
        Connect();
        Until("ReceivedPacket|" + Id); // the figure introduces itself
        Say($"SendPacket|{Id}|{hub}|{hubPort}|{Convert.ToBase64String([5, 0, 1, 1, 5])}|0|0|7");
        Until($"PacketSent|{Id}|{hub}|{hubPort}");
        Say($"SendPacketNotifyOnDataTransmitted|{Id}|{hub}|{hubPort}|{Convert.ToBase64String([5, 0, 1, 1, 5])}|42|F");
        Until($"PacketTransmitted|{Id}|{hub}|{hubPort}|42");
        Say($"GetWriteMTUSize|{Id}|{hub}|{hubPort}");
        Until($"WriteMTUSize|{Id}|{hub}|{hubPort}|182");

        figure.Vanish();
        Until($"DeviceConnectionStateChanged|{Id}|Disconnected|");
        Say($"SendPacket|{Id}|{hub}|{hubPort}|AA==|0|0|8");
        Until($"PacketDropped|{Id}|{hub}|{hubPort}|8");
    }

    [Fact]
    public void Hundred_connections_in_a_row_leave_nothing_over()
    {
        Begin();
        for (var i = 0; i < 100; i++)
        {
            Connect();
            heard.Clear();
            Say($"DisconnectFromDevice|{Id}");
            Until($"DeviceConnectionStateChanged|{Id}|Disconnected|%");
            Assert.True(HandClock.AdvanceUntil(() => !figure.IsConnected));
        }
        Assert.Equal(100, air.Connections);
    }

    [Fact]
    public void A_service_that_restarts_and_an_adapter_that_is_switched_off_take_the_link_and_give_the_air_back()
    {
        Begin();
        Connect();
        heard.Clear();
        air.Restart();
        Until($"DeviceDisappeared|{Id}");
        Until("ScanStateChanged|NotScanning");
        Begin();
        Connect();
        heard.Clear();
        air.SwitchAdapter(false);
        Until("ScanStateChanged|BluetoothDisabled");
        Assert.Contains(heard, text => text.StartsWith($"DeviceConnectionStateChanged|{Id}|Disconnected", StringComparison.Ordinal));
        Assert.Equal(RadioStatus.Off, radio.Status);
        heard.Clear();
        Assert.True(Done(radio.SwitchOn()));
        Until("ScanStateChanged|NotScanning");
    }

    [Fact]
    public void Invalid_objects_of_the_service_are_ignored()
    {
        Begin(scans: false);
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
        Say("SetScanState|T");
        Until("DeviceStateChanged|" + Id);
        Say("Nobody|knows|this");
        Say("SendPacket|/org/bluez/hci0/dev_3|a|b|AA==|0|0|9");
        Until("PacketDropped|/org/bluez/hci0/dev_3|a|b|9");
    }

    [Fact]
    public void Without_a_bus_there_is_no_radio_and_nothing_else_happens()
    {
        using var lonely = new SystemRadio(heard.Add, "unix:path=/nowhere/bus");
        lonely.handleMessageFromPlovo("Initialize|{}");
        lonely.handleMessageFromPlovo("SetScanState|T");
        Until("Log|");
        Assert.Equal((RadioStatus.Absent, "ScanStateChanged|BluetoothUnavailable"), (lonely.Status, heard[0]));
    }

    private void Begin(bool scans = true)
    {
        if (!heard.Exists(static text => text == "ScanStateChanged|BluetoothUnavailable"))
            Say("Initialize|" + new BleSettings.Filtering { GattServices = GattService.AllServices });
        Until("ScanStateChanged|NotScanning");
        figure.SwitchOn();
        if (!scans) return;
        Say("SetScanState|T");
        Until("ScanStateChanged|Scanning");
    }

    private void Connect()
    {
        Until($"DeviceStateChanged|{Id}|Visible|");
        heard.Clear();
        Say($"ConnectToDevice|{Id}|{Convert.ToBase64String("sendStrategy=HardAck;autoConnect=false;"u8)}");
        Until($"DeviceConnectionStateChanged|{Id}|Connected|%");
    }

    private void Say(string text) => radio.handleMessageFromPlovo(text);

    private void Until(string text) =>
        Assert.True(HandClock.AdvanceUntil(() => heard.Exists(one => one.StartsWith(text, StringComparison.Ordinal)), 20),
            $"\"{text}\" did not come, but:\n{string.Join('\n', heard.TakeLast(12))}");

    private static T Done<T>(Task<T> task)
    {
        Assert.True(HandClock.AdvanceUntil(() => task.IsCompleted));
        return task.Result;
    }
}
