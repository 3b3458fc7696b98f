using Bridges.Bluetooth;
using DeviceSdk.Messages;
using Engine;
using Engine.Time;
using FigureSimulator.Toys;
using Foundation.Logging;

namespace FigureSimulator.Tests;

/// <summary>
/// The Bluetooth part of the app: it scans, connects and exchanges messages with simulated toys through the real bridge. The
/// bridge's
/// self-check watches the module; a test fails at its end when the self-check has reported a breach.
/// </summary>
internal sealed class Phone : ILogAppender, IDisposable
{
    private const string Service = "00001623-1212-efde-1623-785feabcd123", Characteristic = "00001624-1212-efde-1623-785feabcd123";

    private readonly EngineRun run = EngineRun.StartByHand();
    private readonly List<string> complaints = [];
    private readonly LogLevel before = LogManager.RootLevel;

    public Phone()
    {
        LogManager.RootLevel = LogLevel.WARN;
        LogManager.AddAppender(this);
        Box = new ToyBox();
        BleFactory.Initialize(new BleSettings(new() { GattServices = GattService.AllServices }) { EnableSelfCheck = true }, built =>
        {
            Bridge = built.BleBridge;
            Bridge.DeviceAppeared += device =>
            {
                Devices.Add(device.ID, device);
                device.PacketReceived += packet => Heard.Add((device.ID, packet.Data!));
            };
            Bridge.DeviceDisappeared += device => Devices.Remove(device.ID);
        });
        HandClock.Advance(0.1);
    }

    public ToyBox Box { get; }
    public IBleBridge Bridge { get; private set; } = null!;
    public Dictionary<string, IBleDevice> Devices { get; } = [];
    public List<(string From, byte[] Data)> Heard { get; } = [];
    public LogLevel LevelFilter { get; set; }

    public void Print(LogMessage message) => complaints.Add(message.Text);

    public IBleDevice Find(Toy toy)
    {
        toy.SwitchOn();
        Bridge.SetScanState(true);
        Assert.True(HandClock.AdvanceUntil(() => Devices.GetValueOrDefault(toy.Id) is { Visibility: DeviceVisibilityState.Visible },
            atMost: 2));
        return Devices[toy.Id];
    }

    public IBleDevice Connect(Toy toy, SendStrategy strategy = SendStrategy.SoftAck)
    {
        var device = Find(toy);
        device.Connect(strategy);
        Assert.True(HandClock.AdvanceUntil(() => device.Connectivity == DeviceConnectionState.Connected, atMost: 2));
        return device;
    }

    public void Send(Toy to, ZekoMessage message) =>
        Devices[to.Id].SendPacket(Service, Characteristic, message.unparse(), 0, SendFlags.None, packetID: -1);

    /// <summary>The toy's answers within a frame, as hex.</summary>
    public string[] Ask(Toy toy, params ZekoMessage[] messages)
    {
        Heard.Clear();
        foreach (var message in messages) Send(toy, message);
        HandClock.Advance(HandClock.FrameTime);
        return Taken(toy);
    }

    public string[] Taken(Toy toy)
    {
        string[] taken = [.. Heard.Where(heard => heard.From == toy.Id).Select(heard => Convert.ToHexString(heard.Data))];
        Heard.Clear();
        return taken;
    }

    public void Dispose()
    {
        LogManager.RemoveAppender(this);
        LogManager.RootLevel = before;
        Box.Dispose();
        run.Dispose();
        Assert.Empty(complaints);
    }
}
