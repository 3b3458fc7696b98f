using DeviceSdk.Devices;
using DeviceSdk.Hubs;
using Engine;
using Engine.Time;

namespace DeviceSdk.Tests;

/// <summary>Runs the engine by hand and connects devices to it.</summary>
public abstract class DeviceTestBase : IDisposable
{
    private readonly EngineRun run = EngineRun.StartByHand();

    public virtual void Dispose() => run.Dispose();

    internal static ZEKODevice DeviceOver(Hub hub, IZEKODeviceConfig? config = null)
    {
        var device = new ZEKODevice(hub, config ?? new ZEKODeviceConfig());
        device.Subscribe();
        return device;
    }

    internal static ZEKODevice Connected(Hub hub)
    {
        var device = DeviceOver(hub);
        device.Connect();
        Assert.True(HandClock.AdvanceUntil(() => device.State == DeviceState.InterrogationFinished, atMost: 10));
        hub.Listen();
        return device;
    }
}
