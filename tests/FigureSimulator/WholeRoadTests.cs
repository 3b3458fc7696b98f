using DeviceSdk.Devices;
using DeviceSdk.Manager;
using DeviceSdk.Services;
using Engine;
using Engine.Time;
using FigureSimulator.Toys;
using Foundation.Logging;

namespace FigureSimulator.Tests;

/// <summary>Connects the device manager to simulated toys through the same bridge as the app.</summary>
public sealed class WholeRoadTests : ILogAppender, IDisposable
{
    private readonly EngineRun run = EngineRun.StartByHand();
    private readonly LogLevel before = LogManager.RootLevel;
    private readonly List<string> errors = [];
    private readonly ToyBox box = new();
    private IZEKODeviceManager manager = ZEKODeviceManager.Initialize();
    private readonly List<string> texts = [];

    public WholeRoadTests()
    {
        LogManager.RootLevel = LogLevel.ERROR;
        LogManager.AddAppender(this);
        box.TextPassed += text => texts.Add(text.Text);
        HandClock.Advance(0.1);
        manager.Scan();
    }

    LogLevel ILogAppender.LevelFilter { get; set; }

    void ILogAppender.Print(LogMessage message) => errors.Add(message.Text);

    public void Dispose()
    {
        LogManager.RemoveAppender(this);
        LogManager.RootLevel = before;
        box.Dispose();
        run.Dispose();
        Assert.Empty(errors);
    }

    private IZEKODevice Find(Toy toy)
    {
        toy.SwitchOn();
        Assert.True(HandClock.AdvanceUntil(() => manager.FindZekoDevice(toy.Id) is { State: DeviceState.DisconnectedAdvertising },
            atMost: 5));
        return manager.FindZekoDevice(toy.Id)!;
    }

    private IZEKODevice Connect(Toy toy)
    {
        var device = Find(toy);
        manager.ConnectToDevice(device);
        Assert.True(HandClock.AdvanceUntil(() => device.State == DeviceState.InterrogationFinished, atMost: 12),
            $"{toy.Name} stays {device.State}");
        return device;
    }

    private int ModeRequests() =>
        texts.Count(text => text.StartsWith("SendPacket|") && Convert.FromBase64String(text.Split('|')[4]) is [_, _, 0x22, ..]);

    [Fact]
    public void A_new_manager_takes_over_the_toys_of_the_one_before()
    {
        var (first, old) = (manager, Connect(box.Pelto));
        ZEKODeviceManager.Dispose();
        Assert.True(HandClock.AdvanceUntil(() => !box.Pelto.IsConnected));
        manager = ZEKODeviceManager.Initialize();
        Assert.NotSame(first, manager);
        texts.Clear();
        Assert.NotSame(old, Connect(box.Pelto));
        Assert.Single(texts, text => text.StartsWith("ConnectToDevice|", StringComparison.Ordinal));
        Assert.NotEqual(DeviceState.InterrogationFinished, old.State); // it no longer follows the toy
        Assert.Empty(first.Devices);
    }

    [Fact]
    public void Every_toy_connects_and_the_second_time_no_mode_is_asked_for()
    {
        foreach (var toy in box.Toys)
        {
            var device = Connect(toy);
            Assert.Equal(toy is FigureSimulator.Hubs.HubToy { Ports: var ports } && !device.IsBootLoader ? ports.Count : 0,
                device.Services.Count);
            manager.DisconnectDevice(device);
            Assert.True(HandClock.AdvanceUntil(() => !toy.IsConnected));
        }
        Assert.NotEqual(0, ModeRequests());
        texts.Clear();
        Connect(box.Pelto);
        Connect(box.Hub);
        Assert.Equal(0, ModeRequests());
    }

    [Fact]
    public void The_nearest_comes_first_and_a_rename_reaches_the_toy()
    {
        (box.Pelto.Metres, box.Varno.Metres) = (4, 0.5f);
        Find(box.Pelto);
        Find(box.Varno);
        HandClock.Advance(0.2);
        Assert.Equal([box.Varno.Id, box.Pelto.Id],
            manager.DevicesInState(DeviceState.DisconnectedAdvertising, false).Select(device => device.DeviceID));

        var device = Connect(box.Pelto);
        device.UpdateDeviceName("Pelto Ab3x_a_r");
        HandClock.Advance(0.5);
        Assert.Equal(("Pelto Ab3x_a_r", "Pelto Ab3x_a_r"), (box.Pelto.Name, device.DeviceName));
        box.Pelto.Battery = 37;
        HandClock.Advance(0.1);
        Assert.Equal(37, device.BatteryLevel);
    }

    [Fact]
    public void A_hubs_motors_pair_by_themselves_and_turn_on_command()
    {
        var device = Connect(box.Hub);
        HandClock.Advance(1);
        var pair = Assert.IsType<IZEKODualTachoMotor>(device.FindVirtualService(0, 1), exactMatch: false);
        bool? done = null;
        var motor = (IZEKOMotorBase)device.FindService(0)!;
        motor.UpdateInputFormat(motor.DefaultInputFormat);
        motor.SendCommand(motor.SetPowerCommand(60), completed => done = completed);
        HandClock.Advance(0.1);
        Assert.Equal((60, true), (box.Hub.MotorA.Speed, done));
        pair.SendCommand(pair.BrakeCommand());
        HandClock.Advance(0.1);
        Assert.Equal(0, box.Hub.MotorA.Speed);
    }

    [Fact]
    public void A_listener_that_fails_is_named_and_harms_no_link()
    {
        manager.OnDeviceStateUpdated += (_, _, now) => throw new InvalidOperationException($"{now}");
        var device = Connect(box.Pelto);
        device.OnBatteryLevelPercentageUpdated += (_, level) => throw new InvalidOperationException($"{level}%");
        box.Pelto.Battery = 37;
        HandClock.Advance(0.1);
        Assert.Equal(["DisconnectedAdvertising", "Connecting", "Interrogating", "InterrogationFinished", "37%"],
            LoggedErrors.Take().Select(static error => error.Text.Split(": ")[^1]));
        Assert.True(box.Pelto.IsConnected);
        errors.Clear(); // the log contains the expected errors as well
    }

    [Fact]
    public void A_link_cut_in_the_middle_is_reported_and_can_be_made_again()
    {
        var lost = new List<DeviceDisconnectReason>();
        manager.OnDeviceDisconnected += (_, reason) => lost.Add(reason);
        var device = Find(box.Lirra);
        manager.ConnectToDevice(device);
        Assert.True(HandClock.AdvanceUntil(() => device.State == DeviceState.Interrogating));
        HandClock.Advance(0.5);
        box.Lirra.Vanish();
        HandClock.Advance(0.5);
        Assert.Equal(DeviceState.DisconnectedNotAdvertising, device.State);
        Assert.Equal([DeviceDisconnectReason.ConnectionLost], lost);
        Connect(box.Lirra);
    }
}
