using System.Diagnostics;
using DeviceSdk.Devices;
using Engine.Time;

namespace Benchmarks.DeviceSdk;

/// <summary>Questions to a simulated hub, each asked when the one before is answered.</summary>
internal sealed class HubExchangeBenchmark : IBenchmark
{
    private const int Exchanges = 20_000;

    public void Run()
    {
        using var road = new ToyRoad();
        var answers = 0;
        road.Device.OnBatteryLevelPercentageUpdated += (_, _) =>
        {
            if (++answers < Exchanges) Ask();
        };
        var watch = Stopwatch.StartNew();
        var begun = Clock.Now;
        Ask();
        HandClock.AdvanceUntil(() => answers >= Exchanges, atMost: 600);
        var rate = answers / watch.Elapsed.TotalSeconds;
        Limits.Check(rate >= 2000,
            $"  {rate:N0} exchanges a second (at least 2,000), {answers / (Clock.Now - begun):N0} a second of app time");

        void Ask() => road.Device.UpdateValueForType(ValueUpdateType.ZEDeviceRequestUpdateBatteryVoltage);
    }
}
