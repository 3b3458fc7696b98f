using Benchmarks.DeviceSdk;
using Bridges.Bluetooth;
using Desktop;
using DeviceSdk.Devices;
using DeviceSdk.Hubs;
using DeviceSdk.Manager;
using Engine;
using Engine.Time;
using FigureSimulator;
using FigureSimulator.Figures;
using Foundation.Logging;

namespace Benchmarks.Radio;

/// <summary>
/// Sends the same asset pack to two figures: one is simulated behind the app's own interface, the other is reached through a
/// stand-in for the machine's Bluetooth service. Wanted: the second at least half as fast.
/// </summary>
internal sealed class RadioTransfer : IBenchmark
{
    private const int Rounds = 5;

    public void Run()
    {
        LogManager.RootLevel = LogLevel.OFF; // as the program starts
        var image = ImageTransferBenchmark.Image();
        using var run = EngineRun.Start();
        using var box = new ToyBox();
        using var bus = new PrivateBus();
        using var air = new SharedAir(box, bus.Address);
        var far = new Figure(FigureKind.Pelto, "A4:C1:38:00:00:01");
        using var service = new BluetoothStandIn(bus, far);
        BleFactory.Initialize(new(new() { GattServices = GattService.AllServices }), static _ => { });
        var manager = ZEKODeviceManager.Initialize();
        box.Pelto.SwitchOn();
        far.SwitchOn();
        Measure().Unawaited();
        run.Play();

        async Task Measure()
        {
            try
            {
                await Frames.Delay(0.5);
                manager.Scan();
                var near = await Connect(box.Pelto.Id);
                var distant = await Connect("/org/bluez/hci0/dev_A4_C1_38_00_00_01");
                var (direct, byRadio) = (new List<double>(), new List<double>());
                for (var round = 0; round < Rounds; round++)
                {
                    direct.Add(await ImageTransferBenchmark.Upgrade(manager, near, image));
                    byRadio.Add(await ImageTransferBenchmark.Upgrade(manager, distant, image));
                }
                var (fast, slow) = (direct.Order().ElementAt(Rounds / 2), byRadio.Order().ElementAt(Rounds / 2));
                Limits.Check(fast / slow >= 0.5,
                    $"  {ImageTransferBenchmark.Size / slow / 1000:0} KB a second by the Bluetooth service, " +
                        $"{ImageTransferBenchmark.Size / fast / 1000:0} without: {fast / slow:P0} of its speed (at least 50 %)");
            }
            finally { Loop.Quit(); }
        }

        async Task<ZEKODevice> Connect(string id)
        {
            await Frames.Until(() => manager.FindZekoDevice(id) is not null);
            var device = (ZEKODevice)manager.FindZekoDevice(id)!;
            manager.ConnectToDevice(device);
            await Frames.Until(() => device.State == DeviceState.InterrogationFinished);
            return device;
        }
    }
}
