using Bridges.Bluetooth;
using DeviceSdk.Messages;
using Engine.Time;
using FigureSimulator.Toys;

namespace FigureSimulator.Tests;

public sealed class RadioTests : IDisposable
{
    private readonly Phone phone = new();

    public void Dispose() => phone.Dispose();

    [Fact]
    public void Toys_are_found_followed_and_forgotten()
    {
        var device = phone.Find(phone.Box.Varno);
        Assert.Equal(("Varno", Guid.Parse("00001623-1212-efde-1623-785feabcd123")), (device.Name, device.ServiceGuid));
        Assert.Equal(0x44, device.ManufacturerData![1]);
        Assert.Single(phone.Devices);

        phone.Box.Varno.Metres = 5;
        HandClock.Advance(0.2);
        var far = device.RSSI;
        phone.Box.Varno.Metres = Toy.Nearest;
        HandClock.Advance(0.2);
        Assert.True(device.RSSI > far + 20);

        phone.Box.Varno.SwitchOff();
        HandClock.Advance(1.5);
        Assert.Equal(DeviceVisibilityState.Invisible, device.Visibility);
        HandClock.Advance(10);
        Assert.Empty(phone.Devices);
    }

    [Fact]
    public void A_link_ends_by_either_side_or_by_accident()
    {
        var (device, hub) = (phone.Connect(phone.Box.Hub), phone.Box.Hub);
        device.Disconnect();
        HandClock.Advance(0.1);
        Assert.False(hub.IsConnected);

        foreach (var end in (Action[])[hub.Vanish, () => hub.Metres = Toy.Range + 1, hub.SwitchOff,
            () => phone.Send(hub, new MessageHubAction(0, HubAction.DISCONNECT))])
        {
            hub.Metres = 1;
            device = phone.Connect(hub);
            end();
            Assert.True(HandClock.AdvanceUntil(() => device.Connectivity == DeviceConnectionState.Disconnected, atMost: 2));
            Assert.False(hub.IsConnected);
        }

        hub.Metres = 1;
        device = phone.Find(hub);
        hub.Vanish();
        device.Connect(SendStrategy.HardAck); // no toy answers this packet
        HandClock.Advance(4);
        Assert.Equal(DeviceConnectionState.Connecting, device.Connectivity);
        HandClock.Advance(2);
        Assert.Equal(DeviceConnectionState.Disconnected, device.Connectivity);
    }

    [Fact]
    public void What_a_toy_was_about_to_do_does_not_reach_its_next_link()
    {
        var hub = phone.Box.Hub;
        var device = phone.Connect(hub);
        phone.Send(hub, new MessageHubAction(0, HubAction.DISCONNECT)); // switching off takes the hub a moment
        HandClock.Advance(0.1);
        device.Disconnect();
        device = phone.Connect(hub);
        HandClock.Advance(2);
        Assert.Equal(DeviceConnectionState.Connected, device.Connectivity);

        hub.SwitchOff();
        HandClock.Advance(0.5);
        hub.SwitchOff(); // the hub is already shutting down
        HandClock.Advance(0.6);
        Assert.False(hub.IsOn);
        phone.Connect(hub);
        HandClock.Advance(2);
        Assert.True(hub.IsConnected);

        phone.Send(hub, new MessageFirmwareBootMode(0, "SIMULATED"u8.ToArray()));
        HandClock.Advance(0.1);
        hub.Vanish();
        HandClock.Advance(2);
        Assert.False(hub.IsOn);
    }

    [Fact]
    public void A_toy_that_restarts_as_another_device_while_it_is_called_ends_the_call()
    {
        var hub = phone.Box.Hub;
        var device = phone.Find(hub);
        hub.Vanish();
        device.Connect(SendStrategy.SoftAck);
        HandClock.Advance(0.1);
        hub.LoseFirmware();
        hub.SwitchOn();
        HandClock.Advance(0.15);
        Assert.Equal((DeviceConnectionState.Disconnected, DeviceConnectionState.Disconnected),
            (device.Connectivity, phone.Devices[hub.Id].Connectivity));
    }

    [Fact]
    public void Switching_Bluetooth_off_ends_everything_until_it_is_on_again()
    {
        var device = phone.Connect(phone.Box.Pelto);
        phone.Box.IsBluetoothOn = false;
        HandClock.Advance(0.1);
        Assert.Equal((AdapterScanState.BluetoothDisabled, DeviceConnectionState.Disconnected),
            (phone.Bridge.AdapterScanState, device.Connectivity));
        Assert.Empty(phone.Devices);
        phone.Bridge.SetScanState(true);
        HandClock.Advance(1);
        Assert.Empty(phone.Devices);
        phone.Box.IsBluetoothOn = true;
        HandClock.Advance(0.1);
        phone.Connect(phone.Box.Pelto);
    }

    [Fact]
    public void Unacknowledged_packets_keep_to_their_window_and_come_back_when_the_link_goes()
    {
        var pelto = phone.Box.Pelto;
        var device = phone.Connect(pelto, SendStrategy.NoAck);
        device.SetNoAckParameters(1, 50);
        HandClock.Advance(0.1);
        var dropped = new List<int>();
        device.PacketDropped += packet => dropped.Add(packet.PacketID);
        phone.Heard.Clear();
        var question = new MessageHubProperty(0, HubProperty.BATTERY_VOLTAGE, HubPropertyOperation.REQUEST_UPDATE, []).unparse();
        for (var id = 1; id <= 10; id++)
            device.SendPacket("00001623-1212-efde-1623-785feabcd123", "00001624-1212-efde-1623-785feabcd123", question, 0,
                SendFlags.None, id);
        HandClock.Advance(0.21);
        Assert.InRange(phone.Heard.Count, 4, 5);
        pelto.Vanish();
        HandClock.Advance(0.1);
        Assert.Equal([6, 7, 8, 9, 10], dropped);
    }

    [Fact]
    public void Packets_in_both_directions_can_be_logged()
    {
        var texts = new List<string>();
        phone.Box.TextPassed += text => texts.Add($"{(text.FromApp ? ">" : "<")} {text.Text.Split('|')[0]}");
        phone.Connect(phone.Box.Hub);
        Assert.Equal(["> SetScanState", "< ScanStateChanged", "< ScanStateChanged", "< DeviceStateChanged", "> ConnectToDevice",
            "< DeviceConnectionStateChanged", "< DeviceConnectionStateChanged", "< DeviceStateChanged", "< ReceivedPacket"], texts.Take(9));
    }
}
