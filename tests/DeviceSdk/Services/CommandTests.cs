using DeviceSdk.Commands;
using DeviceSdk.Devices;
using DeviceSdk.Messages;
using DeviceSdk.Services;

namespace DeviceSdk.Tests.Services;

public class CommandTests : DeviceTestBase
{
    /// <summary>Sub-command and parameters of each command.</summary>
    public static readonly (ZEKOServiceCommand Command, string Payload)[] Payloads =
    [
        (new WriteDataDirectCommand { HexDataString = "4411AA" }, "50 44 11 AA"),
        (new WriteDataDirectForModeCommand { Mode = 2, HexDataString = "01F0" }, "51 02 01 F0"),

        (new SetPowerCommand { Power = -150 }, "51 00 9C"),
        (new BrakeCommand(), "51 00 7F"),
        (new DriftCommand(), "51 00 00"),
        (new PresetEncoderCommand { Preset = -2 }, "51 02 FE FF FF FF"),
        (new SetAccProfileDurationCommand { Duration = 20000, ProfileNo = 1 }, "05 10 27 01"),
        (new SetDecProfileDurationCommand { Duration = -1, ProfileNo = 2 }, "06 00 00 02"),
        (new HoldCommand { MaxPower = 40 }, "07 00 28 00"),
        (new SetSpeedCommand { Speed = 150, MaxPower = -5, ProfileConfig = MotorWithTachoProfileConfiguration.Both }, "07 64 00 03"),
        (new SetSpeedDegreesCommand { Speed = 50, Degrees = 360 }, "0B 68 01 00 00 32 64 7F 00"),
        (new SetSpeedDegreesCommand { Degrees = -90, EndState = MotorWithTachoEndState.Holding }, "0B A6 FF FF FF 00 64 7E 00"),
        (new SetSpeedPositionCommand { Speed = 1, Position = 256 }, "0D 00 01 00 00 01 64 7F 00"),
        (new SetSpeedMilliSecondsCommand { Speed = 1, MilliSeconds = 70000 }, "09 FF FF 01 64 7F 00"),
        (new SetDualPowerCommand { Power1 = 10, Power2 = -10 }, "02 0A F6"),
        (new SetDualSpeedCommand { Speed1 = 10, Speed2 = -10 }, "08 0A F6 64 00"),
        (new SetDualSpeedAndDegreesCommand { Speed1 = 1, Speed2 = 2, Degrees = 20_000_000 }, "0C 80 96 98 00 01 02 64 7F 00"),
        (new SetDualSpeedPositionCommand
        {
            Speed1 = -30,
            Speed2 = -50,
            Position1 = 1,
            Position2 = 2,
        }, "0E 01 00 00 00 02 00 00 00 E2 64 7F 00"),
        (new SetDualSpeedAndSecondsCommand { Speed1 = 1, Speed2 = 2, MilliSeconds = 1000 }, "0A E8 03 01 02 64 7F 00"),
        (new SetDualPresetCommand { Preset1 = 1, Preset2 = -1 }, "14 01 00 00 00 FF FF FF FF"),

        (new ZEKOTiltSensorThreeAxis.PresetImpactCountCommand { Count = 258 }, "51 03 02 01 00 00"),
        (new ZEKOTiltSensorThreeAxis.PresetImpactCountCommand { Count = -10 }, "51 03 00 00 00 00"),
        (new ZEKOTiltSensorThreeAxis.ConfigureImpactThresholdHoldOffCommand { Threshold = 200 }, "51 06 7F 01"),
        (new ZEKOTiltSensorThreeAxis.ConfigureOrientationCommand { Orientation = ZETiltSensorThreeAxisOrientationConfiguration.Left },
            "51 05 03"),
        (new ZEKOVisionSensor.SetColorIndexCommand { ColorIndex = 300 }, "51 05 FF"),
        (new ZEKOVisionSensor.SetDefaultColorCommand(), "51 05 03"),
        (new ZEKOMekronColorSensor.SetLightPercentageCommand { Percentage = 150 }, "51 03 64 64 64 64"),
        (new ZEKOMekronDistanceSensor.SetLightPercentageCommand { Percentage1 = 20, Percentage3 = -1 }, "51 05 00 14 00 00"),

        (new ZEKORGBLight.SetColorCommand { RGBColor = { R = 300, G = -2, B = 128.9f } }, "51 01 FF 00 80"),
        (new ZEKORGBLight.SetColorIndexCommand { ColorIndex = 260 }, "51 00 FF"),
        (new ZEKORGBLight.SetDefaultColorCommand(), "51 00 03"),
        (new ZEKORGBLight.SwitchOffCommand(), "51 00 00"),
        (new ZEKOSingleColorLight.SetPercentCommand { Percentage = 250 }, "51 00 64"),
        (new ZEKOSoundPlayer.PlaySoundIndexCommand { Value = ZESoundPlayerSound.Sound3 }, "51 01 07"),
        (new ZEKOSoundPlayer.PlayToneIndexCommand { Value = ZESoundPlayerTone.High }, "51 00 0A"),
        (new ZEKOLEDMatrix.SetLevelCommand { Level = -20 }, "51 00 F7"),
        (new ZEKOLEDMatrix.SetColorCommand { Color = 12, Transition = 4 }, "51 01 0A 0A 04"),
        (new ZEKOLEDMatrix.SetPixelCommand { Pixels = { [0] = new(3, 5), [7] = new(10, 11), [8] = new(0, 16) } },
            "51 02 53 00 00 00 00 00 00 AA 00 00 00"),
        (new ZEKOLEDMatrix.SetTransitionCommand { Transition = 9 }, "51 03 02"),

        (new ZEKOQuarnVM.SelectCanvasCommand { CanvasId = 258 }, "51 01 02"),
        (new ZEKOQuarnVM.SetVariableCommand { Address = 4, Data = 1000 }, "51 02 04 E8 03 00 00"),
        (new ZEKOQuarnVM.SubscribeToVariableCommand { Address = 4 }, "51 02 04"),
        (new ZEKOQuarnVM.TriggerStripCommand { StripId = 7 }, "51 00 07"),
        (new ZEKOMOSKGameEngine.SetChallengesCommand { ID = 0x0102, Status = 3 }, "51 00 02 01 03 00"),
        (new ZEKOMOSKFriendship.SetEventsCommand { Event1Code = 5, Event2Code = 254 }, "51 00 05 00 FE 00"),
    ];

    [Fact]
    public void Each_command_has_its_bytes()
    {
        Assert.All(Payloads, entry => Assert.Equal(entry.Payload, Hex.Text(entry.Command.AsMessage(0, 1).unparse()[5..])));
        Assert.Equal("0E 00 81 00 11 0B 68 01 00 00 32 64 7F 00",
            Hex.Text(new SetSpeedDegreesCommand { Speed = 50, Degrees = 360 }.AsMessage(0, 0).unparse()));
        Assert.Equal(0x01, new BrakeCommand { ExecuteImmediately = false }.AsMessage(0, 0).startupAndCompletion);
    }

    private static (Hub Hub, IZEKOService Service, List<string> Log) Motor()
    {
        var hub = new Hub { Attached = { new IO(1, IOType.ZEIOTypeMotor, new Mode("POWER")) } };
        return (hub, Connected(hub).FindService(1)!, []);
    }

    [Theory] // bytes of feedback, and how the two commands sent before it end
    [InlineData("01 10 0A", "first True, second True")]
    [InlineData("01 10 0E", "first False, second False")]
    [InlineData("01 10 03 0A", "first True, second True")]
    [InlineData("01 0E", "first False, second True")]
    [InlineData("01 05 0A", "first False, second True")]
    [InlineData("0C 01 0C", "first False")]
    [InlineData("03", "")]
    public void Feedback_ends_the_oldest_commands(string feedback, string ends)
    {
        var (hub, motor, log) = Motor();
        motor.SendCommand(new BrakeCommand(), done => log.Add($"first {done}"));
        motor.SendCommand(new DriftCommand(), done => log.Add($"second {done}"));
        foreach (var state in feedback.Split(' ')) hub.Deliver($"05 00 82 01 {state}");
        Assert.Equal(ends, string.Join(", ", log));
    }

    [Fact]
    public void Commands_that_would_wait_are_refused_when_two_do()
    {
        var (hub, motor, log) = Motor();
        ((ZEKOService)motor).OnSendBufferFull += _ => log.Add("full");
        ((ZEKOService)motor).OnReadyForNextCommand += () => log.Add("ready");
        for (var i = 1; i <= 3; i++)
        {
            var number = i;
            motor.SendCommand(new SetPowerCommand { ExecuteImmediately = false }, done => log.Add($"{number} {done}"));
        }
        Assert.Equal(["3 False", "full"], log);
        Assert.Equal(2, hub.Heard.Count);

        hub.Deliver("05 00 82 01 0A");
        Assert.Equal(["3 False", "full", "1 True", "ready"], log);
    }

    [Fact]
    public void A_command_sent_when_another_one_ends_comes_after_it()
    {
        var (hub, motor, log) = Motor();
        motor.SendCommand(new BrakeCommand { RequestFeedback = false },
            _ => motor.SendCommand(new DriftCommand(), done => log.Add($"second {done}")));
        hub.Deliver("05 00 82 01 01");
        hub.Deliver("05 00 82 01 05"); // the first command was discarded, but its sender asked for no feedback
        Assert.Empty(log);
        hub.Deliver("05 00 82 01 0A");
        Assert.Equal(["second True"], log);
    }

    [Fact]
    public void Tones_are_refused_and_not_sent()
    {
        var hub = new Hub { Attached = { new IO(1, IOType.ZEIOTypePiezoTone, new Mode("TONE")) } };
        var player = Connected(hub).FindService(1)!;
        ZEKOServiceCommand[] tones =
            [new ZEKOPiezoTonePlayer.PlayNoteCommand(), new ZEKOPiezoTonePlayer.PlayFrequencyCommand(),
                new ZEKOPiezoTonePlayer.StopPlayingCommand()];
        Assert.All(tones, tone => Assert.Equal("Piezo commands are not supported in V.3.x of the ZEKO BLE SDK",
            Assert.Throws<NotImplementedException>(() => player.SendCommand(tone)).Message));
        Assert.Empty(hub.Packets);
    }

    [Fact]
    public void Every_command_ends_once_however_it_is_lost()
    {
        var (hub, motor, log) = Motor();
        motor.SendCommand(new BrakeCommand { RequestFeedback = false }, done => log.Add($"unasked {done}"));
        motor.SendCommand(new BrakeCommand(), done => log.Add($"dropped {done}"));
        motor.SendCommand(new BrakeCommand(), done => log.Add($"cut off {done}"));
        Assert.All(hub.Marks, mark => Assert.Equal(101, mark.Group));
        hub.Drop(hub.Marks[1].PacketID);
        hub.Connectivity = Bridges.Bluetooth.DeviceConnectionState.Disconnected;
        Assert.Equal(["unasked True", "dropped False", "cut off False"], log);
    }
}
