using System.Buffers.Binary;
using System.Diagnostics;
using AssetPacks;
using Bridges.Bluetooth;
using DeviceSdk.Devices;
using DeviceSdk.Hubs;
using DeviceSdk.Manager;
using DeviceSdk.OverTheAir;
using Engine;
using Engine.Time;
using FigureSimulator;
using Foundation.Logging;

namespace Benchmarks.DeviceSdk;

/// <summary>
/// An asset pack of 2 MB on its way to a simulated figure while frames are played, against a bare loop that hands over
/// the same blocks over the same radio when the figure asks for them. Wanted: at least half as fast, and no copy of the image for
/// each block.
/// </summary>
internal sealed class ImageTransferBenchmark : IBenchmark
{
    internal const int Size = 2 << 20;
    private const int Rounds = 7;

    public void Run()
    {
        LogManager.RootLevel = LogLevel.OFF; // as the program starts
        var image = Image();
        using var run = EngineRun.Start();
        using var box = new ToyBox();
        IBleDevice? link = null;
        BleFactory.Initialize(new(new() { GattServices = GattService.AllServices }),
            ready => ready.BleBridge.DeviceAppeared += device => link = device);
        var manager = ZEKODeviceManager.Initialize();
        box.Pelto.SwitchOn();
        Measure().Unawaited();
        run.Play();

        async Task Measure()
        {
            try
            {
                await Frames.Delay(0.1);
                manager.Scan();
                await Frames.Until(() => manager.FindZekoDevice(box.Pelto.Id) is not null);
                var device = (ZEKODevice)manager.FindZekoDevice(box.Pelto.Id)!;
                link!.Connect(SendStrategy.HardAck); // otherwise the radio's own speed would limit both
                await Frames.Until(() => device.State == DeviceState.InterrogationFinished);
                var (bare, ours, bytes) = (new List<double>(), new List<double>(), 0L);
                for (var round = 0; round < Rounds; round++)
                {
                    bare.Add(await HandOver(link!, device, image));
                    var before = GC.GetTotalAllocatedBytes();
                    ours.Add(await Upgrade(manager, device, image));
                    bytes = GC.GetTotalAllocatedBytes() - before;
                }
                var (slow, fast) = (ours.Order().ElementAt(Rounds / 2), bare.Order().ElementAt(Rounds / 2));
                Limits.Check(fast / slow >= 0.5,
                    $"  {Size / slow / 1e6:0.0} MB a second, {Size / fast / 1e6:0.0} by the bare loop: " +
                        $"{fast / slow:P0} of its speed (at least 50 %); " +
                        $"{bytes / (Size / 240):N0} bytes allocated for each block, radio and figure included");
            }
            finally { Loop.Quit(); }
        }
    }

    internal static byte[] Image()
    {
        var contents = new byte[Size];
        new Random(1).NextBytes(contents);
        var pack = new StrippedAssetPack(new(11, 0, 0, 0), 0x11, performFormat: true);
        pack.Add(new AssetPackageAddEntry(1, 0, contents, 0, contents.Length));
        return pack.ToOadPackage();
    }

    internal static async Task<double> Upgrade(IZEKODeviceManager manager, ZEKODevice device, byte[] image)
    {
        var watch = Stopwatch.StartNew();
        string? failure = null;
        manager.OnDeviceFlashFailed += Fail;
        manager.FlashFirmware(device.DeviceID, FlashCompletionAction.AdvertiseNewImage, image, device.SystemType,
            device.SystemDeviceNumber, null);
        await Frames.Until(() => manager.FlashState == DeviceFlashState.Idle);
        manager.OnDeviceFlashFailed -= Fail;
        return failure is null ? watch.Elapsed.TotalSeconds : throw new InvalidOperationException(failure);

        void Fail(FlashErrorCode code, string text) => failure = text;
    }

    /// <summary>Sends an image to a figure with as little code as possible.</summary>
    private static async Task<double> HandOver(IBleDevice link, ZEKODevice device, byte[] image)
    {
        const int blockSize = 240;
        var done = false;
        device.SetNoAckParameters(DeviceTypeGroup.AssetTransferParameters.PacketsPerWindow,
            DeviceTypeGroup.AssetTransferParameters.WindowLengthMs);
        device.RequestMTUSize(512);
        var watch = Stopwatch.StartNew();
        link.PacketReceived += Answer;
        Send(OADDefines.OAD_IMAGE_NOTIFY_CHARACTERISTIC, OADImageHeader.Read(image).ToIdentifyPacket());
        Send(OADDefines.OAD_CONTROL_CHARACTERISTIC, [OADDefines.TOAD_CONTROL_CMD_START_OAD_PROCESS]);
        await Frames.Until(() => done);
        link.PacketReceived -= Answer;
        Send(OADDefines.OAD_CONTROL_CHARACTERISTIC, [OADDefines.TOAD_CONTROL_CMD_CANCEL_OAD]);
        return watch.Elapsed.TotalSeconds;

        void Answer(PacketReceivedEventArgs packet)
        {
            if (packet.Data is not [OADDefines.TOAD_CONTROL_CMD_IMAGE_BLOCK_WRITE_CHAR_RESPONSE, var status, ..]) return;
            if (status != 0)
            {
                watch.Stop();
                done = true;
                return;
            }
            var number = BinaryPrimitives.ReadInt32LittleEndian(packet.Data.AsSpan(2));
            var data = image.AsSpan(number * blockSize, Math.Min(blockSize, image.Length - number * blockSize));
            var block = new byte[4 + data.Length];
            BinaryPrimitives.WriteInt32LittleEndian(block, number);
            data.CopyTo(block.AsSpan(4));
            Send(OADDefines.OAD_IMAGE_BLOCK_REQUEST_CHARACTERISTIC, block);
        }

        void Send(string characteristic, byte[] data) =>
            link.SendPacket(OADDefines.OAD_SERVICE, characteristic, data, 0, SendFlags.None, -1);
    }
}
