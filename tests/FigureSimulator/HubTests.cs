using DeviceSdk.Messages;
using Engine.Time;
using FigureSimulator.Hubs;

namespace FigureSimulator.Tests;

public sealed class HubTests : IDisposable
{
    private readonly Phone phone = new();
    private readonly Hub hub;

    public HubTests() => hub = phone.Box.Hub;

    public void Dispose() => phone.Dispose();

    private static MessagePortOutputCommand Command(int port, PortOutputCommandSubCommandTypeEnum sub, string payload,
        bool immediately = true) =>
        new(0, (uint)port, immediately ? 0x11u : 0x01u, sub, Convert.FromHexString(payload));

    [Fact]
    public void A_hub_announces_its_ports_and_answers_every_question_of_an_interrogation()
    {
        phone.Connect(hub);
        HandClock.Advance(0.1);
        var announced = phone.Taken(hub);
        Assert.Equal(hub.Ports.Select(port => (int)port.Id), announced.Select(text => (int)Convert.FromHexString(text)[3]));
        Assert.Equal("0F0004000130000000001000000010", announced[0]);

        foreach (var property in (HubProperty[])[HubProperty.HARDWARE_VERSION, HubProperty.FIRMWARE_VERSION,
            HubProperty.RADIO_FIRMWARE_VERSION,
            HubProperty.MANUFACTURER_NAME, HubProperty.BATTERY_TYPE, HubProperty.WIRELESS_PROTOCOL_VERSION, HubProperty.PRIMARY_MAC_ADDRESS,
            HubProperty.BUTTON, HubProperty.RSSI, HubProperty.BATTERY_VOLTAGE, HubProperty.NAME])
        {
            var answer = Assert.IsType<MessageHubProperty>(
                Single(new MessageHubProperty(0, property, HubPropertyOperation.REQUEST_UPDATE, [])));
            Assert.Equal((property, HubPropertyOperation.UPDATE), (answer.property, answer.operation));
        }
        foreach (var port in hub.Ports)
        {
            var modes = Assert.IsType<MessagePortInformationModeInfo>(
                Single(new MessagePortInformationRequest(0, port.Id, PortInformationType.MODE_INFO)));
            if ((modes.capabilities & (int)ServiceCapabilities.Combinable) != 0)
                Assert.IsType<MessagePortInformationAllowedCombinations>(
                    Single(new MessagePortInformationRequest(0, port.Id, PortInformationType.ALLOWED_MODE_COMBINATIONS)));
            for (var mode = 0u; mode < modes.modeCount; mode++)
                foreach (var what in Enum.GetValues<PortModeInformationType>())
                {
                    var fact = Assert.IsType<MessagePortModeInformation>(
                        Single(new MessagePortModeInformationRequest(0, port.Id, mode, what)), exactMatch: false);
                    Assert.Equal((port.Id, mode, what), (fact.portID, fact.mode, fact.information));
                }
        }

        ZekoMessage Single(ZekoMessage question) => ZekoMessage.parse(Convert.FromHexString(Assert.Single(phone.Ask(hub, question))));
    }

    [Fact]
    public void What_the_app_subscribes_to_is_told_when_it_changes()
    {
        phone.Connect(hub);
        phone.Ask(hub, new MessageHubProperty(0, HubProperty.BATTERY_VOLTAGE, HubPropertyOperation.ENABLE_UPDATES, []),
            new MessageHubProperty(0, HubProperty.NAME, HubPropertyOperation.ENABLE_UPDATES, []),
            new MessageHubAlert(0, HubAlert.LOW_VOLTAGE, HubAlertOperation.ENABLE_UPDATES, []));
        hub.Battery = 9;
        hub.Battery = 9;
        hub.PressButton();
        HandClock.Advance(0.1);
        Assert.Equal(["060001060609", "060003010401"], phone.Taken(hub));
        Assert.Equal(["07000101064162"],
            phone.Ask(hub, new MessageHubProperty(0, HubProperty.NAME, HubPropertyOperation.SET, "Ab"u8.ToArray())));
        Assert.Equal("Ab", hub.Name);
    }

    [Fact]
    public void Motors_turn_for_their_time_and_tell_what_became_of_each_command()
    {
        phone.Connect(hub);
        phone.Ask(hub, new MessagePortInputFormatSetupSingle(0, 0, mode: 1, deltaInterval: 1, notificationEnabled: true));
        // The first command runs at half speed for one second; a second one waits; a third has no room in the queue.
        Assert.Equal(["0500450032", "0500820001"],
            phone.Ask(hub, Command(0, PortOutputCommandSubCommandTypeEnum.SPEED_FOR_TIME, "E80332647F00")));
        Assert.Equal(["0500820010", "0500058103"],
            phone.Ask(hub, Command(0, PortOutputCommandSubCommandTypeEnum.SPEED_FOR_TIME, "F4019C647F00", immediately: false),
                Command(0, PortOutputCommandSubCommandTypeEnum.START_SPEED, "0A6400", immediately: false)));
        HandClock.Advance(1);
        Assert.InRange(hub.MotorA.Position, 440, 520);
        Assert.Equal(["0500450000", "050045009C", "0500820003"], phone.Taken(hub));
        HandClock.Advance(0.6);
        Assert.Equal(["0500450000", "050082000A"], phone.Taken(hub));
        Assert.InRange(hub.MotorA.Position, -40, 40);

        // A new command that must run at once replaces the running one.
        phone.Ask(hub, Command(0, PortOutputCommandSubCommandTypeEnum.SPEED_FOR_TIME, "E80332647F00"));
        Assert.Equal(["0500450000", "050082000E"], phone.Ask(hub, Command(0, PortOutputCommandSubCommandTypeEnum.START_SPEED, "006400")));

        phone.Ask(hub, Command(0, PortOutputCommandSubCommandTypeEnum.SPEED_FOR_TIME, "000032647F00"));
        Assert.Equal(0, hub.MotorA.Speed); // a duration of zero ends at once instead of never
    }

    [Fact]
    public void Two_like_motors_become_one_port()
    {
        phone.Connect(hub);
        Assert.Equal(["090004100230000001"], phone.Ask(hub, new MessageVirtualPortSetupConnect(0, 0, 1)));
        phone.Ask(hub, Command(16, PortOutputCommandSubCommandTypeEnum.START_SPEED_MOTOR_ONE_AND_TWO, "32CE6400"));
        Assert.Equal((50, -50), (hub.MotorA.Speed, hub.MotorB.Speed));
        phone.Ask(hub, Command(16, PortOutputCommandSubCommandTypeEnum.SPEED_FOR_TIME_MOTOR_ONE_AND_TWO, "000032CE647F00"));
        Assert.Equal((0, 0), (hub.MotorA.Speed, hub.MotorB.Speed));
        Assert.Equal(["0500041000"], phone.Ask(hub, new MessageVirtualPortSetupDisconnect(0, 16)));
        Assert.Equal(["0500056106"], phone.Ask(hub, new MessageVirtualPortSetupConnect(0, 0, 2)));

        phone.Ask(hub, new MessageVirtualPortSetupConnect(0, 0, 1));
        phone.Devices[hub.Id].Disconnect();
        HandClock.Advance(0.1);
        Assert.DoesNotContain(hub.Ports, port => port.Id == 16);
    }

    [Fact]
    public void Several_modes_are_reported_together()
    {
        phone.Connect(hub);
        hub.MotorA.Preset(5);
        var sequence = phone.Ask(hub,
            new MessagePortInputFormatSetupCombined(0, 0, PortInputFormatSetupCombinedSubCommandTypeEnum.LOCK, []),
            new MessagePortInputFormatSetupSingle(0, 0, 2, 1, true), new MessagePortInputFormatSetupSingle(0, 0, 1, 1, true),
            new MessagePortInputFormatSetupCombined(0, 0, PortInputFormatSetupCombinedSubCommandTypeEnum.SET_MODE_AND_DATA,
                [0, 0x20, 0x10]),
            new MessagePortInputFormatSetupCombined(0, 0,
                PortInputFormatSetupCombinedSubCommandTypeEnum.UNLOCK_AND_START_MULTI_UPDATE_ENABLED, []));
        Assert.Equal(["0A004700020100000001", "0A004700010100000001", "07004800800003", "0B00460000030500000000"], sequence);
        Assert.Equal(["0700460000020A", "050082000A"],
            phone.Ask(hub, Command(0, PortOutputCommandSubCommandTypeEnum.START_SPEED, "0A6400"))[..2]);
    }

    [Fact]
    public void A_hub_in_its_flash_loader_reports_its_type_and_can_start_its_firmware()
    {
        var broken = phone.Box.BrokenHub;
        var device = phone.Connect(broken);
        Assert.Equal(Guid.Parse("00001625-1212-efde-1623-785feabcd123"), device.ServiceGuid);
        device.SendPacket("00001625-1212-efde-1623-785feabcd123", "00001626-1212-efde-1623-785feabcd123", [0x55], 0, 0, -1);
        HandClock.Advance(0.1);
        Assert.Equal("550000001000800000FFFF030080", Assert.Single(phone.Taken(broken)));
        device.SendPacket("00001625-1212-efde-1623-785feabcd123", "00001626-1212-efde-1623-785feabcd123", [0x33], 0, 0, -1);
        HandClock.Advance(0.5);
        Assert.NotSame(device, phone.Devices[broken.Id]);
        Assert.Equal(Guid.Parse("00001623-1212-efde-1623-785feabcd123"), phone.Devices[broken.Id].ServiceGuid);
    }

    [Fact]
    public void No_message_can_crash_a_hub()
    {
        phone.Connect(hub);
        var random = new Random(1);
        for (var i = 0; i < 20000; i++)
        {
            var data = new byte[random.Next(30)];
            random.NextBytes(data);
            if (data.Length > 2) data[2] = (byte)(random.Next(2) == 0 ? random.Next(0x83) : 0x41 + random.Next(8));
            if (data is [_, _, 0x02, ..] or [_, _, 0x10, ..]) continue; // these messages may rightly end the connection
            phone.Devices[hub.Id].SendPacket("00001623-1212-efde-1623-785feabcd123", "00001624-1212-efde-1623-785feabcd123",
                data, 0, 0, -1);
            if (i % 500 == 0) HandClock.Advance(HandClock.FrameTime);
        }
        HandClock.Advance(2);
        Assert.True(hub.IsConnected);
        Assert.Equal(["060001060664"],
            phone.Ask(hub, new MessageHubProperty(0, HubProperty.BATTERY_VOLTAGE, HubPropertyOperation.REQUEST_UPDATE, [])));
    }
}
