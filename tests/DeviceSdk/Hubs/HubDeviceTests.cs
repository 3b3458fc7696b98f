using Bridges.Bluetooth;
using DeviceSdk.Devices;
using DeviceSdk.Hubs;
using DeviceSdk.Messages;
using Engine.Time;

namespace DeviceSdk.Tests.Hubs;

public class HubDeviceTests : DeviceTestBase
{
    [Fact]
    public void The_hubs_reports_change_the_device()
    {
        var hub = new Hub();
        var device = Connected(hub);
        var heard = new List<string>();
        device.OnButtonStateUpdated += (_, pressed) => heard.Add($"button {pressed}");
        device.OnHubCalculatedRSSIValueUpdated += (_, rssi) => heard.Add($"rssi {rssi}");
        device.OnBatteryLevelPercentageUpdated += (_, level) => heard.Add($"battery {level}");
        device.OnSpeakerOnVolumeUpdated += (_, volume) => heard.Add($"volume {volume}");
        device.OnNameUpdated += (_, name) => heard.Add($"name {name}");
        device.OnAlertStateUpdated += (_, alert, high) => heard.Add($"{alert} {high}");

        foreach (var packet in new[]
        {
            "06 00 01 02 06 01", "06 00 01 02 06 01", "05 00 01 02 06", // pressed, still pressed, an invalid value
            "06 00 01 05 06 C4", "06 00 01 06 06 32", "06 00 01 06 06 32", "06 00 01 12 06 28", "06 00 01 0C 06 07",
            "08 00 01 01 06 41 07 62", "07 00 01 01 06 41 62", // the same name without its control character
            "06 00 03 01 04 01", "05 00 03 01 04",
        }) hub.Deliver(packet);

        Assert.Equal(
            ["button True", "rssi -60", "battery 50", "battery 50", "volume 40", "name Ab", "LowVoltage True", "LowVoltage False"], heard);
        Assert.Equal(7, device.LastConnectedNetworkId);
        Assert.False(device.IsAlertHigh(HubAlertType.LowVoltage));
    }

    [Fact]
    public void Each_request_is_one_packet()
    {
        var hub = new Hub();
        var device = Connected(hub);
        device.EnableBusyIndication(true);
        device.EnableBusyIndication(false);
        device.SetConnectedNetworkID(0);
        device.ResetValueForType(ValueResetType.ZEDeviceResetTypeAdvName);
        device.SetupVirtualMotorPair(0, 1);
        device.DisconnectVirtualMotorPair(16);
        device.EnableValueUpdates(true, ValueEnableUpdateType.HighCurrentAlert);
        device.EnableValueUpdates(false, ValueEnableUpdateType.BatteryVoltage);
        device.UpdateValueForType(ValueUpdateType.ZEDeviceRequestUpdateHighPowerUseAlert);
        device.UpdateValueForType(ValueUpdateType.ZEDeviceRequestUpdateButtonState);
        device.SetSpeakerVolume(150);
        device.RequestReboot();
        device.RequestToGoIntoFlashLoaderMode();
        Assert.Equal(
            [
                "04 00 02 05", "04 00 02 06", "06 00 01 0C 01 00", "05 00 01 01 04", "06 00 61 01 00 01", "05 00 61 00 10",
                "05 00 03 02 01", "05 00 03 02 03", "05 00 01 06 03", "05 00 03 04 03", "05 00 01 02 05", "06 00 01 12 01 64",
                "04 00 02 07", "0C 00 10 53 49 4D 55 4C 41 54 45 44",
            ],
            hub.Packets);
        Assert.Equal("Network ID out of range: 256", Assert.Throws<ArgumentException>(() => device.SetConnectedNetworkID(256)).Message);
    }

    [Fact]
    public void Real_hubs_get_the_guard_of_their_owner()
    {
        var hub = new Hub();
        var device = Connected(hub);
        File.WriteAllText(Path.Combine(Engine.Storage.Folders.User, "settings.json"), "{ \"bootModeGuard\": \"123456789\" }");
        device.RequestToGoIntoFlashLoaderMode();
        Assert.Equal(["0C 00 10 31 32 33 34 35 36 37 38 39"], hub.Packets);
    }

    [Theory]
    [InlineData("Pelto", "Pelto")]
    [InlineData("A name that is too long", "A name that is")]
    [InlineData("äöüäöüäöü", "äöüäöüä")]
    [InlineData("Eleven char😀", "Eleven char")]
    [InlineData("  ", "")]
    public void Names_are_cut_between_characters(string wished, string sent)
    {
        var hub = new Hub();
        var device = Connected(hub);
        device.UpdateDeviceName(wished);
        Assert.Equal(sent, System.Text.Encoding.UTF8.GetString(Assert.IsType<MessageHubProperty>(Assert.Single(hub.Heard)).payload));
        Assert.Equal(sent != "", device.IsValidDeviceNameLength(sent));
    }

    [Theory]
    [InlineData(128, 0.85, true)]
    [InlineData(66, 1.5, true)]
    [InlineData(67, 0, false)]
    public void Some_hubs_are_let_go_only_after_a_while(byte type, double seconds, bool disconnects)
    {
        var hub = new Hub(type);
        var device = Connected(hub);
        var begun = Clock.Now;
        double? heardAt = null;
        device.OnDeviceWillSwitchOff += _ => heardAt = Clock.Now - begun;
        hub.Deliver("04 00 02 30");
        HandClock.Advance(3);
        Assert.NotNull(heardAt);
        Assert.InRange(heardAt.Value, seconds, seconds + 0.05);
        Assert.Equal(disconnects, device.ConnectionState == DeviceConnectionState.Disconnected);
    }

    [Fact]
    public void A_refused_command_is_told_in_words()
    {
        var hub = new Hub();
        var device = Connected(hub);
        var heard = new List<string>();
        device.OnDidExperienceError += (_, error, text, command) => heard.Add($"{error} {command}: {text}");
        hub.Deliver("06 00 05 41 05 AB");
        Assert.Equal(
            "ZEMessageErrorTypeCommandNotRecognized ZEMessageTypePortInputFormatSetupSingle: Received error message: " +
            "Type: 0x00000041 HubID: 0 ErrorType: ZEMessageErrorTypeCommandNotRecognized Payload: AB", Assert.Single(heard));
    }

    [Theory]
    [InlineData("")] // nothing, cut short, too long, unknown types, impossible lengths, requests that are only ever sent to hubs
    [InlineData("05 00 01")]
    [InlineData("05 00 02 30 00")]
    [InlineData("04 00 77 01")]
    [InlineData("FF FF FF FF FF")]
    [InlineData("05 00 04 01 07")]
    [InlineData("0F 00 04 01 01 55 00 FF FF FF FF FF FF FF FF")]
    [InlineData("09 00 01 03 06 FF FF FF FF")]
    [InlineData("06 00 61 01 00 01")]
    [InlineData("08 00 45 63 01 02 03 04")]
    [InlineData("05 00 82 63 1F")]
    [InlineData("07 00 48 02 05 00 01")]
    public void A_packet_that_makes_no_sense_is_logged_and_dropped(string packet)
    {
        var hub = new Hub { Attached = { new IO(2, IOType.ZEIOTypeMotionSensor, new Mode("DIST")) } };
        var device = Connected(hub);
        using var log = new HeardLog();
        hub.Deliver(packet);
        Assert.NotEmpty(log.Texts);
        Assert.Equal(DeviceState.InterrogationFinished, device.State);
        Assert.Single(device.Services);
    }

    [Fact]
    public void A_hundred_thousand_random_packets_do_no_harm()
    {
        var hub = new Hub
        {
            Attached = { new IO(2, IOType.ZEIOTypeMotionSensor, new Mode("DIST"),
            new Mode("COUNT")) { Combinations = [3] } }
        };
        var device = Connected(hub);
        hub.Loses = _ => true;
        var random = new Random(20260504);
        var types = Enum.GetValues<ZekoMessageType>();
        for (var i = 0; i < 100_000; i++)
        {
            var packet = new byte[random.Next(0, 24)];
            random.NextBytes(packet);
            // Most packets begin like real ones, so that the random bytes reach every field; none ends the link on purpose.
            if (packet.Length > 3 && random.Next(4) > 0)
            {
                (packet[2], packet[3]) = ((byte)types[random.Next(types.Length)], (byte)random.Next(0, 4));
                if (packet[2] == (byte)ZekoMessageType.ACTION) packet[3] = 0;
            }
            if (packet.Length > 3 && packet[2] == (byte)ZekoMessageType.ACTION) packet[3] &= 0x0F;
            hub.Deliver(packet);
        }
        Assert.Equal(DeviceState.InterrogationFinished, device.State);

        hub.Loses = _ => false;
        hub.Deliver("06 00 01 06 06 2A");
        Assert.Equal(42, device.BatteryLevel);
        hub.Send(new MessageHubAttachedIODetached(0, 2));
        hub.Send(hub.Attached[0].Attachment);
        HandClock.Advance(0.1);
        Assert.Equal("DIST", device.FindService(2)!.modeInformationForModeNo(0)!.Name);
    }
}
