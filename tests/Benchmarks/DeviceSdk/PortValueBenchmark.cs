/*
 * Measures how fast received sensor values reach a listener. Run connects a simulated hub through
 * ToyRoad, selects an input format and registers a Counter with the service. It then hands one
 * prepared packet to the Bluetooth link over and over, in three rounds that are each checked
 * against a limit, and finally compares the Counter's total.
 */
using System.Diagnostics;
using Bridges.Bluetooth;
using DeviceSdk.Devices;
using DeviceSdk.Hubs;
using DeviceSdk.Messages;
using Engine.Time;

namespace Benchmarks.DeviceSdk;

/// <summary>Values of a hub's sensor, from the received packet to the listener.</summary>
internal sealed class PortValueBenchmark : IBenchmark
{
    private const int Values = 2_000_000;

    public void Run()
    {
        using var road = new ToyRoad();
        var service = road.Device.Services.First(service => service.ModeInformation.InputModes.Length > 0);
        var port = (byte)service.ConnectInfo.PortID;
        service.UpdateInputFormat(service.DefaultInputFormat);
        // Lets time pass on the hand-driven clock, as InputFormat must be set when it is read
        // below.
        HandClock.Advance(1);
        var counter = new Counter();
        service.RegisterDelegate(counter);
        var length = service.modeInformationForModeNo(service.InputFormat!.Mode)!.ValueDataLength;
        var packet = new MessagePortValueSingle(0, port, new byte[length]).unparse();
        // Built once and reused, so that the bytes counted below belong to receiving and not to
        // making packets.
        var received = new PacketReceivedEventArgs(road.Link.ID, ZEKODevice.V3_SERVICE, ZEKODevice.V3_CHARACTERISTIC, packet);

        for (var round = 0; round < 3; round++)
        {
            var allocated = GC.GetAllocatedBytesForCurrentThread();
            var watch = Stopwatch.StartNew();
            for (var i = 0; i < Values; i++) road.Link.OnPacketReceived(received);
            var rate = Values / watch.Elapsed.TotalSeconds;
            // At the limit a round takes 2,000,000 / 200,000 = 10 s.
            Limits.Check(rate >= 200_000,
                $"  {rate:N0} values a second (at least 200,000), " +
                    $"{(GC.GetAllocatedBytesForCurrentThread() - allocated) / Values} bytes each");
        }
        // The clock stands still during the rounds, so each value must be heard without a further
        // step of it, although all packets are equal.
        if (counter.Heard != 3 * Values) throw new InvalidOperationException($"Only {counter.Heard} values were heard.");
    }

    private sealed class Counter : IZEKOGeneralServiceDelegate
    {
        public int Heard { get; private set; }
        public void DidUpdateValueData(IZEKOService service, ZEKOValue? oldValue, ZEKOValue newValue) => Heard++;
        public void DidChangeState(IZEKOService service, ServiceState oldState, ServiceState newState) { }
        public void DidUpdateInputFormat(IZEKOService service, ZEKOInputFormat? oldFormat, ZEKOInputFormat? newFormat) { }
        public void DidUpdateInputFormatCombined(IZEKOService service, ZEKOInputFormatCombined? oldFormat,
            ZEKOInputFormatCombined? newFormat)
        { }
    }
}
