/*
 * Checks how a device questions a simulated hub after connecting, turns the answers into services
 * and keeps the facts about modes in a cache on disk. A test sets up a Hub, puts a device over it,
 * calls Connect and then moves HandClock by hand, which lets the exchange and its timeouts run
 * without real waiting. Results are read from the device's states, services and events, and from
 * the packets that the hub has recorded. Listeners must be added before the step whose events they
 * should record.
 */
using Bridges.Bluetooth;
using DeviceSdk.Devices;
using DeviceSdk.Hubs;
using DeviceSdk.Hubs.Interrogation;
using DeviceSdk.Messages;
using DeviceSdk.Services;
using Engine.Time;

namespace DeviceSdk.Tests.Hubs;

public class InterrogationTests : DeviceTestBase
{
    /// <summary>
    /// Port 2 offers mode 0 (DIST) and mode 1 (COUNT, two values of 32 bits). The combination 3 is
    /// a bit mask, binary 11, so modes 0 and 1 go together; the first test reads it back as the
    /// list [0, 1].
    /// </summary>
    private static readonly IO distanceSensor = new(2, IOType.ZEIOTypeMotionSensor, new("DIST"),
        new("COUNT", 2, ModeInformationValueFormatType.TYPE_32BIT))
    {
        Combinations = [3],
    };

    /// <summary>
    /// The list fills as the device raises its event, so it holds just the changes after this call;
    /// ask for it before Connect if the first states matter. An entry joins the new state and the
    /// hand-moved time to one decimal, such as "Connecting at 0.0".
    /// </summary>
    private static List<string> StatesOf(ZEKODevice device)
    {
        var states = new List<string>();
        device.OnDeviceStateUpdated += (_, old, now) => states.Add($"{now} at {Clock.Now:0.0}");
        return states;
    }

    [Fact]
    public void A_hub_is_ready_when_all_is_answered_and_nothing_new_comes()
    {
        var hub = new Hub { Attached = { distanceSensor } };
        var device = DeviceOver(hub);
        var states = StatesOf(device);

        device.Connect();
        // Interrogation ends at 2.5; going on to 6 shows that no further state follows.
        HandClock.Advance(6);

        Assert.Equal(["Connecting at 0.0", "Interrogating at 0.0", "InterrogationFinished at 2.5"], states);
        Assert.Equal("[ZEKODeviceInfo: FW=1.2.00.0030, HW=0.4.00.0000, SW=0.0.0.0, MF=Toy Works, RadioFW=2_02]",
            device.DeviceInfo!.ToString());
        Assert.Equal(80, device.BatteryLevel);

        var sensor = Assert.IsType<ZEKOMotionSensor>(Assert.Single(device.Services));
        Assert.Equal(ServiceState.Connected, sensor.State);
        Assert.Equal([0, 1], Assert.Single(sensor.ModeInformation.AllowedModeCombinations));
        Assert.Equal(
            new ZEKOModeInformation
            {
                Name = "COUNT", Number = 1, MaxRaw = 100, MaxPct = 100, MaxSI = 10, Symbol = "cm",
                ValueFormatDataSetCount = 2,
                ValueFormatDataSetType = ZEKOModeInformationValueFormatType.ZEModeInformationValueFormatType32BIT,
                ValueFormatFigures = 3,
            },
            sensor.modeInformationForModeName("COUNT"));
        // Two data sets of 32 bits take 2 * 4 = 8 bytes.
        Assert.Equal(8, sensor.modeInformationForModeNo(1)!.ValueDataLength);
    }

    /// <summary>
    /// The packets are compared in order, so moving a question breaks this test as surely as
    /// dropping one. In a packet the first byte is the length, the third the message type (03
    /// alert, 01 property), the fourth the subject and the fifth the operation: 05 00 01 05 05
    /// requests an update of RSSI.
    /// </summary>
    [Fact]
    public void What_the_hub_is_asked_depends_on_its_kind()
    {
        var hub = new Hub(66);
        DeviceOver(hub).Connect();
        HandClock.Advance(1);
        Assert.Equal(
            [
                "05 00 03 01 01", "05 00 03 01 03", "05 00 03 03 01", "05 00 03 03 03",
                "05 00 01 04 05", "05 00 01 03 05", "05 00 01 09 05", "05 00 01 08 05", "05 00 01 07 05", "05 00 01 0A 05",
                "05 00 01 0D 05",
                "05 00 01 02 02", "05 00 01 02 05", "05 00 01 05 02", "05 00 01 05 05", "05 00 01 06 02", "05 00 01 06 05",
                "05 00 01 01 02", "05 00 01 01 05",
            ],
            hub.Packets);

        var other = new Hub(65);
        DeviceOver(other).Connect();
        HandClock.Advance(1);
        // Kind 65 gets four questions more than the 19 listed for kind 66.
        Assert.Equal(23, other.Packets.Count);
    }

    [Fact]
    public void No_mode_is_asked_for_twice()
    {
        var hub = new Hub { Attached = { distanceSensor } };
        var device = Connected(hub);
        var first = device.FindService(2)!.ModeInformation;

        // Cutting the link empties the list of services at once, so the second Connect has to
        // build the sensor's service anew. It must do so without a question about ports or modes,
        // and the strict comparison shows that no fact got lost.
        hub.Connectivity = DeviceConnectionState.Disconnected;
        Assert.Empty(device.Services);
        device.Connect();
        HandClock.Advance(4);

        Assert.Equal(DeviceState.InterrogationFinished, device.State);
        Assert.DoesNotContain(hub.Heard, message => message is MessagePortInformationRequest or MessagePortModeInformationRequest);
        Assert.Equivalent(first, device.FindService(2)!.ModeInformation, strict: true);
    }

    [Fact]
    public void The_cache_file_holds_a_line_for_each_fact()
    {
        // The file name holds nothing of the hub's ID, which lets another hub with the same sensor
        // use the facts. A mode's facts start with its number, as in 0/NAME. The value 1f / 3 is
        // written with seven digits, and the empty last line of the literal stands for the line
        // feed that ends the file.
        Connected(new Hub { Attached = { new IO(1, IOType.ZEIOTypeMotionSensor, new Mode("DIST", MaxRaw: 1f / 3)) } });
        Assert.Equal(
            """
            CAPABILITIES:3
            MODE_COUNT:1
            INPUT_MODES:1
            OUTPUT_MODES:1
            0/NAME:DIST
            0/MIN_RAW:0
            0/MAX_RAW:0.3333333
            0/MIN_PCT:0
            0/MAX_PCT:100
            0/MIN_SI:0
            0/MAX_SI:10
            0/SYMBOL:cm
            0/MAPPING_INPUT:132
            0/MAPPING_OUTPUT:0
            0/VALUE_FORMAT_COUNT:1
            0/VALUE_FORMAT_DECIMALS:0
            0/VALUE_FORMAT_FIGURES:3
            0/VALUE_FORMAT_TYPE:0

            """,
            File.ReadAllText(Path.Combine(InterrogationCacheManager.CacheDir, "35-1.0.00.0032-1.0.00.0000")));

        InterrogationCacheManager.ClearCache();
        InterrogationCacheManager.ClearCache(); // clearing an empty cache is no error
        Assert.False(Directory.Exists(InterrogationCacheManager.CacheDir));
    }

    [Fact]
    public void Spoilt_facts_are_asked_for_again_and_mended()
    {
        var file = Path.Combine(InterrogationCacheManager.CacheDir, "35-1.0.00.0032-1.0.00.0000");
        Connected(new Hub { Attached = { distanceSensor } });
        // Several kinds of damage go in together: a number that does not parse, unreadable
        // combinations, \r\n line ends and two lines that hold no usable fact.
        File.WriteAllText(file, File.ReadAllText(file)
            .Replace("0/MIN_SI:0", "0/MIN_SI:abc").Replace("ALLOWED_COMBINATIONS:AwA=", "ALLOWED_COMBINATIONS:?").Replace("\n", "\r\n")
            + "x/NAME:foo\nno fact\n");

        var hub = new Hub { Attached = { distanceSensor }, ID = "another" };
        var device = DeviceOver(hub);
        device.Connect();
        HandClock.Advance(5);

        // The slice 6..8 is the packet's third byte, the message type. Just the two spoilt facts
        // are asked for, the allowed combinations of port 2 and the SI range of its mode 0, so the
        // rest of the file was understood despite the changed line ends.
        Assert.Equal(["05 00 21 02 02", "06 00 22 02 00 03"], hub.Packets.Where(packet => packet[6..8] is "21" or "22"));
        Assert.Equal(10, device.FindService(2)!.modeInformationForModeNo(0)!.MaxSI);
        Assert.Contains("0/MIN_SI:0\n", File.ReadAllText(file));
    }

    [Fact]
    public void A_name_with_a_line_break_cannot_spoil_the_cache()
    {
        // Written as it stands, this name would put a second line into the cache file that claims
        // 200 modes. The second hub shares the cached facts, and must still see one mode with the
        // whole name.
        var trickster = new IO(1, IOType.ZEIOTypeMotionSensor, new Mode("A\nMODE_COUNT:200"));
        Connected(new Hub { Attached = { trickster } });
        var device = Connected(new Hub { Attached = { trickster }, ID = "another" });
        Assert.Equal("A\nMODE_COUNT:200", Assert.Single(device.FindService(1)!.ModeInformation.AttachedIOModeInformation).Name);
    }

    [Fact]
    public void Lost_packets_are_asked_for_again()
    {
        // HashSet.Add returns true only for a text it does not hold yet, so a question is dropped
        // once and its repeat gets through. The pattern is tested before Add is called, which
        // leaves other messages undisturbed.
        var lost = new HashSet<string>();
        var hub = new Hub { Attached = { distanceSensor } };
        // The hub loses the first copy of every question about a port, and of the question for the firmware version.
        hub.Loses = message =>
            message is MessagePortInformationRequest or MessagePortModeInformationRequest
                or MessageHubProperty { property: HubProperty.FIRMWARE_VERSION } &&
            lost.Add(Hex.Text(message.unparse()));
        var device = DeviceOver(hub);
        device.Connect();
        HandClock.AdvanceUntil(() => device.State == DeviceState.InterrogationFinished, 20);
        Assert.Equal(DeviceState.InterrogationFinished, device.State);
        Assert.Equal(2, device.FindService(2)?.ModeInformation.ModeCount);
    }

    [Fact]
    public void A_packet_that_the_radio_fails_to_send_counts_as_lost()
    {
        // The flag is set inside the condition, just before the throw, so the first packet fails
        // and later ones are delivered.
        var hasFailed = false;
        var hub = new Hub
        {
            Attached = { distanceSensor },
            Loses = _ => !hasFailed && (hasFailed = true) ? throw new IOException("The radio is busy.") : false,
        };
        Assert.Single(Connected(hub).Services);
        Assert.True(hasFailed);
    }

    [Fact]
    public void A_port_is_asked_for_no_more_modes_than_the_protocol_allows()
    {
        var hub = new Hub();
        var device = Connected(hub);
        hub.Send(distanceSensor.Attachment);
        HandClock.Advance(0.1);
        hub.Listen();
        // The answer claims 255 modes. The device asks for 16 of them, with seven kinds of
        // information for each: 16 * 7 = 112 questions.
        hub.Send(new MessagePortInformationModeInfo(0, distanceSensor.Port, 3, 255, 0xFFFF, 0));
        HandClock.Advance(0.1);
        Assert.Equal(16 * 7, hub.Heard.Count);
    }

    [Fact]
    public void A_hub_that_does_not_answer_is_disconnected()
    {
        // One property that stays unanswered is enough to fail the whole interrogation. The device
        // then closes the link itself, hence the reason Closed and not ConnectionLost.
        var hub = new Hub { Loses = message => message is MessageHubProperty { property: HubProperty.PRIMARY_MAC_ADDRESS } };
        var device = DeviceOver(hub);
        var states = StatesOf(device);
        var reasons = new List<DeviceDisconnectReason>();
        device.OnDisconnected += (_, reason) => reasons.Add(reason);

        device.Connect();
        HandClock.Advance(20);

        Assert.Equal(["Connecting at 0.0", "Interrogating at 0.0", "InterrogationFailed at 7.5", "DisconnectedAdvertising at 7.5"], states);
        Assert.Equal([DeviceDisconnectReason.Closed], reasons);
        Assert.Contains("04 00 02 02", hub.Packets);

        // With this setting even a hub that loses everything ends as InterrogationFinished; the 9
        // seconds go past the 7.5 at which the strict device gave up.
        var lenient = DeviceOver(new Hub { Loses = _ => true }, new ZEKODeviceConfig(ignoreFailedInterrogationEvents: true));
        lenient.Connect();
        HandClock.Advance(9);
        Assert.Equal(DeviceState.InterrogationFinished, lenient.State);
    }

    [Fact]
    public void A_link_cut_midway_can_be_made_again()
    {
        var hub = new Hub { Attached = { distanceSensor } };
        var device = DeviceOver(hub);
        device.Connect();
        HandClock.Advance(1);
        var states = StatesOf(device);
        var reasons = new List<DeviceDisconnectReason>();
        device.OnDisconnected += (_, reason) => reasons.Add(reason);

        hub.Connectivity = DeviceConnectionState.Disconnected;
        // Waiting beyond 7.5 shows that the interrupted interrogation leaves no timeout behind
        // that would report a failure later.
        HandClock.Advance(10);
        Assert.Equal(["DisconnectedAdvertising at 1.0"], states);
        Assert.Equal([DeviceDisconnectReason.ConnectionLost], reasons);

        device.Connect();
        HandClock.Advance(4);
        Assert.Equal(DeviceState.InterrogationFinished, device.State);
    }

    [Fact]
    public void Attachments_come_and_go_at_any_time()
    {
        var hub = new Hub { Attached = { distanceSensor } };
        var device = Connected(hub);
        var changes = new List<string>();
        device.OnServiceConnectionChanged += (_, service, connected) => changes.Add($"{service.ServiceName} {connected}");

        hub.Attached.Add(new(0, IOType.ZEIOTypeRGBLight, new Mode("COL")));
        hub.Send(hub.Attached[1].Attachment);
        HandClock.Advance(0.1);
        hub.Send(new MessageHubAttachedIODetached(0, 2));
        HandClock.Advance(0.1);
        Assert.Equal(["RGB Light True", "Motion Sensor False"], changes);

        // A device detached while its modes are still being asked for gets no service, and late answers are ignored.
        hub.Attached.Add(new(1, IOType.ZEIOTypeTiltSensor, new Mode("ANGLE")));
        // The clock stands still between these two messages, so the device is gone before its
        // modes can be known.
        hub.Send(hub.Attached[2].Attachment);
        hub.Send(new MessageHubAttachedIODetached(0, 1));
        HandClock.Advance(0.1);
        Assert.Equal(2, changes.Count);
        Assert.Null(device.FindService(1));

        // An attachment reported twice makes one service.
        hub.Send(hub.Attached[1].Attachment);
        // The light on port 0 already has its service from the first part of the test, so these
        // repeated reports must not add another.
        hub.Send(hub.Attached[1].Attachment);
        HandClock.Advance(0.1);
        Assert.Single(device.Services);
    }

    /// <summary>
    /// The same sensor yields no service on kind 64 and one on kind 128, so the kind of hub
    /// decides, not the sensor alone.
    /// </summary>
    [Fact]
    public void A_hub_gets_no_service_that_it_cannot_feed()
    {
        IO sensor = new(0, IOType.ZEIOTypeMekronColorSensor, new Mode("COLOR"));
        Assert.Empty(Connected(new Hub(64) { Attached = { sensor } }).Services);
        Assert.Single(Connected(new Hub(128) { Attached = { sensor } }).Services);
    }
}
