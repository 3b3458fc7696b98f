/*
 * Measures how many question and answer round trips a second pass between a Bluetooth device and a
 * toy hub that run in the same program. Run switches the hub on, starts the bridge and plays the
 * loop, which goes on until the last answer calls Loop.Quit. The first question leaves on
 * connection, and each counted answer but the last sends the next, so the rate shows the delay of
 * the whole path.
 */
using System.Diagnostics;
using Bridges.Bluetooth;
using DeviceSdk.Messages;
using Engine;
using Engine.Time;
using FigureSimulator;

namespace Benchmarks.FigureSimulator;

/// <summary>Questions to a hub, each asked when the one before is answered: bridge, texts, loop and toy, in a running program.</summary>
internal sealed class ExchangeBenchmark : IBenchmark
{
    private const int Exchanges = 20_000;
    private const string Service = "00001623-1212-efde-1623-785feabcd123", Characteristic = "00001624-1212-efde-1623-785feabcd123";

    public void Run()
    {
        using var run = EngineRun.Start();
        using var box = new ToyBox();
        var question = new MessageHubProperty(0, HubProperty.BATTERY_VOLTAGE, HubPropertyOperation.REQUEST_UPDATE, []).unparse();
        var answers = 0;
        var began = 0L;

        box.Hub.SwitchOn();
        BleFactory.Initialize(new BleSettings(new() { GattServices = GattService.AllServices }), built =>
        {
            built.BleBridge.AdapterScanStateChanged += state =>
            {
                if (state == AdapterScanState.NotScanning) built.BleBridge.SetScanState(true);
            };
            built.BleBridge.DeviceAppeared += Begin;
        });
        run.Play();
        var seconds = Stopwatch.GetElapsedTime(began).TotalSeconds;
        Console.WriteLine($"  {Exchanges / seconds:N0} exchanges a second (wanted: 2,000)");

        void Begin(IBleDevice device)
        {
            device.PacketReceived += packet =>
            {
                // The pattern also turns away packets shorter than three bytes. What it drops
                // neither counts nor triggers a question.
                if (packet.Data is not [_, _, 0x01, ..]) return;
                if (++answers == Exchanges) Loop.Quit();
                else Ask();
            };
            device.ConnectionStateChanged += () =>
            {
                if (device.Connectivity != DeviceConnectionState.Connected) return;
                // Scanning and connecting are over by now, so the rate leaves them out.
                began = Stopwatch.GetTimestamp();
                Ask();
            };
            device.Connect(SendStrategy.SoftAck);

            void Ask() => device.SendPacket(Service, Characteristic, question, 0, SendFlags.None, -1);
        }
    }
}
