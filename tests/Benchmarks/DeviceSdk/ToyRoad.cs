/*
 * Builds the simulated Bluetooth connection that a benchmark sends its packets through. The
 * constructor starts a hand-driven engine, switches on a toy hub, scans for it and connects, and
 * returns only when the device has been interrogated.
 */
using Bridges.Bluetooth;
using DeviceSdk.Devices;
using DeviceSdk.Hubs;
using DeviceSdk.Manager;
using Engine;
using Engine.Time;
using FigureSimulator;

namespace Benchmarks.DeviceSdk;

/// <summary>Everything from the device manager to a simulated hub, with the hub connected.</summary>
internal sealed class ToyRoad : IDisposable
{
    /// <summary>
    /// Field initializers run before the constructor's body, so the engine already runs when the
    /// toy box is made.
    /// </summary>
    private readonly EngineRun run = EngineRun.StartByHand();

    public ToyRoad()
    {
        Box = new ToyBox();
        // Has to be hooked up before the scan, because Link is filled only when a device appears.
        BleFactory.Initialize(new(new() { GattServices = GattService.AllServices }),
            ready => ready.BleBridge.DeviceAppeared += device => Link = (BleDevice)device);
        var manager = ZEKODeviceManager.Initialize();
        Box.Hub.SwitchOn();
        manager.Scan();
        HandClock.AdvanceUntil(() => manager.FindZekoDevice(Box.Hub.Id) is { State: DeviceState.DisconnectedAdvertising });
        Device = (ZEKODevice)manager.FindZekoDevice(Box.Hub.Id)!;
        manager.ConnectToDevice(Device);
        if (!HandClock.AdvanceUntil(() => Device.State == DeviceState.InterrogationFinished))
            throw new InvalidOperationException($"The hub stays {Device.State}.");
    }

    public ToyBox Box { get; }
    public ZEKODevice Device { get; }
    public BleDevice Link { get; private set; } = null!;

    /// <summary>
    /// Takes things down in the reverse order of their making.
    /// </summary>
    public void Dispose()
    {
        Box.Dispose();
        run.Dispose();
    }
}
