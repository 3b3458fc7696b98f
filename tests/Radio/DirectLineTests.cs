/*
 * Drives the radio against simulated Bluetooth in real time and checks that packets sent with
 * sendStrategy=NoAck reach the figure by its line, complete and in order. The local Play runs
 * beside the engine's loop, talks to the radio in text messages and polls the list of texts heard
 * back. Two rounds of connecting, sending and vanishing show that a second link works after the
 * first has ended.
 */
using Bridges.Bluetooth;
using Engine;
using Engine.Time;
using FigureSimulator.Figures;
using Radio;

/// <summary>Runs in real time: a hand-driven clock cannot wait for packets that do not pass the bus.</summary>
public sealed class DirectLineTests
{
    [Fact]
    public void Packets_that_need_no_answer_go_past_the_bus_in_their_order_until_the_link_ends()
    {
        const string id = "/org/bluez/hci0/dev_02_00_00_00_00_09";
        var (hub, port) = (GattService.AllServices[0].Uuid, GattService.AllServices[0].Characteristics[0].Uuid);
        using var run = EngineRun.Start();
        using var bus = new PrivateBus();
        var figure = new Figure(FigureKind.Pelto, "02:00:00:00:00:09");
        using var air = new BluetoothStandIn(bus, figure);
        List<string> heard = [];
        using var radio = new SystemRadio(heard.Add, bus.Address);
        Exception? failure = null;
        // Play needs the running loop to get on, so it is started without being awaited, and
        // run.Play() then runs until Loop.Quit(). An exception in Play cannot reach the test from
        // there, so it is kept in failure and checked afterwards.
        Play().Unawaited();
        run.Play();
        Assert.Null(failure);

        async Task Play()
        {
            try
            {
                radio.handleMessageFromPlovo("Initialize|" + new BleSettings.Filtering { GattServices = GattService.AllServices });
                await Until("ScanStateChanged|NotScanning");
                figure.SwitchOn();
                radio.handleMessageFromPlovo("SetScanState|T");
                for (var link = 0; link < 2; link++)
                {
                    // On a busy machine, a figure that was just seen can be lost from sight again.
                    for (var tries = 0; tries < 5 && !HasHeard($"DeviceConnectionStateChanged|{id}|Connected|"); tries++)
                    {
                        await Until($"DeviceStateChanged|{id}|Visible|");
                        // Makes a retry wait for a fresh Visible text and keeps an old Error text
                        // from ending the wait below.
                        heard.Clear();
                        air.DeviceOf(figure).HeardByLine.Clear();
                        radio.handleMessageFromPlovo(
                            $"ConnectToDevice|{id}|{Convert.ToBase64String("sendStrategy=NoAck;autoConnect=false;"u8)}");
                        // An error ends this wait too, so the next try starts at once instead of
                        // after the time limit.
                        await Wait(() => HasHeard($"DeviceConnectionStateChanged|{id}|Connected|") || HasHeard("Error|"), "a link");
                    }
                    await Until("ReceivedPacket|" + id); // the figure introduces itself
                    radio.handleMessageFromPlovo($"GetWriteMTUSize|{id}|{hub}|{port}");
                    await Until($"WriteMTUSize|{id}|{hub}|{port}|182");
                    for (var i = 0; i < 200; i++) Send((byte)i);
                    await Wait(() => air.DeviceOf(figure).HeardByLine.Count == 200, "all packets");
                    // The last byte of each packet is its number, so a lost, doubled or swapped
                    // packet breaks the comparison with 0 to 199.
                    Assert.Equal(Enumerable.Range(0, 200), air.DeviceOf(figure).HeardByLine.Select(static packet => (int)packet[^1]));

                    figure.Vanish();
                    await Until($"DeviceConnectionStateChanged|{id}|Disconnected|");
                    // With the link gone, the radio must report this packet as dropped, naming the
                    // 7 that Send puts in the last field.
                    Send(7);
                    await Until($"PacketDropped|{id}|{hub}|{port}|7");
                    // A Connected text left from this round would make the next one skip
                    // connecting.
                    heard.Clear();
                    figure.SwitchOn();
                }
            }
            catch (Exception error) { failure = error; }
            finally { Loop.Quit(); }
        }

        void Send(byte number) =>
            radio.handleMessageFromPlovo($"SendPacket|{id}|{hub}|{port}|{Convert.ToBase64String([5, 0, 1, 3, number])}|0|0|{number}");

        bool HasHeard(string text) => heard.Exists(one => one.StartsWith(text, StringComparison.Ordinal));
        Task Until(string text) => Wait(() => HasHeard(text), text);

        async Task Wait(Func<bool> condition, string what)
        {
            for (var end = Clock.Running + 60; !condition(); await Frames.Delay(0.01))
                Assert.True(Clock.Running < end, $"{what} did not come, but:\n{string.Join('\n', heard.TakeLast(12))}");
        }
    }
}
