using Bridges.Bluetooth;
using Engine;
using Engine.Objects;
using Engine.Time;
using Foundation.Logging;

namespace Bridges.Tests.Bluetooth;

public sealed class BleFactoryTests : IDisposable
{
    private readonly EngineRun run = EngineRun.StartByHand();
    private readonly HeardLog log = new();
    private readonly Module module = new();

    public void Dispose()
    {
        TRILNative.Instance = null;
        log.Dispose();
        run.Dispose();
    }

    private sealed class Module : ITRILNative
    {
        public readonly List<string> Heard = [];

        public void handleMessageFromPlovo(string message)
        {
            Heard.Add(message);
            if (message.StartsWith("Initialize"))
                Scenes.Tell("TRILNativeMessageReceiver", "OnMessageReceived", "ScanStateChanged|NotScanning");
        }
    }

    [Fact]
    public void The_bridge_is_built_once_and_follows_the_module()
    {
        var settings = new BleSettings(new() { GattServices = [] });
        // The module is missing; initialization can be repeated later.
        Assert.Throws<InvalidOperationException>(() => BleFactory.Initialize(settings));

        TRILNative.Instance = module;
        var calls = new List<string>();
        IBleBridge? bridge = null;
        BleFactory.Initialize(settings, built =>
        {
            calls.Add("built");
            bridge = built.BleBridge;
            bridge.AdapterScanStateChanged += state => calls.Add($"{state}");
        });
        Assert.Equal(["built", "BluetoothUnavailable"], calls);
        Assert.Equal(["""Initialize|{"GattServices":[]}""", "SetLogLevel|3"], module.Heard);
        HandClock.Advance(HandClock.FrameTime);
        Assert.Equal("NotScanning", calls[^1]);

        Assert.Empty(log.Lines);
        BleFactory.Initialize(settings, again => Assert.Same(bridge, again.BleBridge));
        Assert.Equal(["built", "BluetoothUnavailable", "NotScanning", "NotScanning"], calls);
        Assert.StartsWith("WARN BleFactory: TRIL can only be initialized once.", Assert.Single(log.Lines));

        module.Heard.Clear();
        LogManager.RootLevel = LogLevel.DEBUG;
        LogManager.RootLevel = LogLevel.DEBUG;
        Assert.Equal(["SetLogLevel|1"], module.Heard);
    }

    [Fact]
    public void The_self_check_reports_breaches_and_changes_nothing()
    {
        TRILNative.Instance = module;
        IBleBridge bridge = null!;
        var appeared = 0;
        BleFactory.Initialize(new BleSettings(new()) { EnableSelfCheck = true }, built =>
        {
            bridge = built.BleBridge;
            bridge.DeviceAppeared += _ => appeared++;
        });
        Play("DeviceStateChanged|A|Visible|%||-50|%", "DeviceConnectionStateChanged|A|Connected|%");
        Assert.Empty(Breaches());

        bridge.SetScanState(true);
        Assert.Equal("SetScanState|T", module.Heard[^1]);
        HandClock.Advance(0.9);
        Assert.Empty(Breaches());
        HandClock.Advance(0.2);
        Assert.Equal(["Expectation timeout: start scanning -> scanState = TurningOnScanning"], Breaches());

        Play("ScanStateChanged|Scanning", "DeviceStateChanged|A|Visible|%||-50|%", "DeviceConnectionStateChanged|A|Connected|%",
            "DeviceConnectionStateChanged|B|Connected|%", "DeviceDisappeared|A", "ReceivedPacket|A|s|c|AA==",
            "DeviceStateChanged|C|Invisible|%||0|%",
            "ReceivedPacket|C|s|c|%");
        Assert.Equal(
        [
            "Invalid AdapterScanState transition: NotScanning->Scanning",
            "Duplicate DeviceStateChanged event on device A containing no changes: "
                + "DeviceID: A, DeviceVisibilityState: Visible, DeviceName: , ServiceGuid: , Rssi: -50, ManufaturerData: null",
            "Duplicate connection state of device A: Connected",
            "DeviceConnectionStateChanged of unknown device: B",
            "Device with ID A disappeared while in connection state Connected",
            "PacketReceived event on unknown device: A: DeviceID: A, Service: s, GattCharacteristic: c, Data: 00",
            "Duplicate DeviceStateChanged event on device C containing no changes: "
                + "DeviceID: C, DeviceVisibilityState: Invisible, DeviceName: , ServiceGuid: , Rssi: 0, ManufaturerData: null",
            "Invalid null field in PacketReceived event: DeviceID: C, Service: s, GattCharacteristic: c, Data: null",
        ], Breaches());
        Assert.Equal((AdapterScanState.Scanning, 2), (bridge.AdapterScanState, appeared));
    }

    private static void Play(params string[] texts)
    {
        foreach (var text in texts) Scenes.Tell("TRILNativeMessageReceiver", "OnMessageReceived", text);
        HandClock.Advance(HandClock.FrameTime);
    }

    private static IEnumerable<string> Breaches() => LoggedErrors.Take().Select(static error => error.Text);
}
