using Bridges.Bluetooth;
using DeviceSdk.Devices;
using DeviceSdk.FirmwareUpgrade;
using DeviceSdk.OverTheAir;
using Engine.Time;

namespace DeviceSdk.Tests.Devices;

public class DeviceLinkTests : DeviceTestBase
{
    [Theory]
    [InlineData(32, SendStrategy.HardAck)]
    [InlineData(64, SendStrategy.HardAck)]
    [InlineData(65, SendStrategy.HardAck)]
    [InlineData(67, SendStrategy.NoAck)]
    [InlineData(132, SendStrategy.NoAck)]
    [InlineData(128, SendStrategy.SoftAck)]
    public void Each_kind_of_device_acknowledges_in_its_way(byte type, SendStrategy strategy)
    {
        var hub = new Hub(type);
        Connected(hub);
        Assert.Equal(strategy, hub.Strategy);
        Assert.Equal(strategy == SendStrategy.NoAck ? [(1, 50)] : [], hub.Windows);
    }

    [Fact]
    public void An_advertisement_is_read_as_far_as_it_is_complete()
    {
        var hub = new Hub { ManufacturerData = null };
        var device = DeviceOver(hub);
        Assert.Equal((DeviceSystemType.Unknown, -1), (device.SystemType, device.SystemDeviceNumber));

        var records = new List<(ZEKOManufacturerData, ZEKOManufacturerData?)>();
        device.OnManufacturerDataUpdated += (_, old, now) => records.Add((old, now! with { }));
        hub.ManufacturerData = [1, 0x43, 0x0F, 5, 9, 1];
        hub.ManufacturerData = [0, 0x84];

        Assert.Equal((new(), new()
        {
            ButtonState = 1,
            SystemTypeAndDeviceNumber = 0x43,
            Capabilities = 0x0F,
            LastNetwork = 5,
            Status = 9,
            Option = 1,
        }), records[0]);
        Assert.Equal(records[0].Item2, records[1].Item1);
        Assert.Equal(records[0].Item2! with { ButtonState = 0, SystemTypeAndDeviceNumber = 0x84 }, records[1].Item2);
        Assert.Equal(DeviceType.Hub132, device.DeviceType);
        Assert.Equal(5, device.LastConnectedNetworkId);
    }

    [Fact]
    public void Only_devices_updated_over_the_air_have_a_client_for_it()
    {
        var hub = new Hub(67);
        var device = Connected(hub);
        Assert.Equal(OADClientState.Ready, device.OADClient!.State);
        hub.ManufacturerData = [0, 64];
        Assert.Null(device.OADClient);
        hub.ManufacturerData = [0, 69];
        Assert.NotNull(device.OADClient);
    }

    [Fact]
    public void The_reason_of_a_disconnection_is_that_of_this_connection()
    {
        var hub = new Hub();
        var device = Connected(hub);
        var reasons = new List<DeviceDisconnectReason>();
        device.OnDisconnected += (_, reason) => reasons.Add(reason);

        device.Disconnect();
        HandClock.Advance(1);
        device.Disconnect(); // has no effect, as the link is already down
        device.Connect();
        HandClock.Advance(4);
        hub.Connectivity = DeviceConnectionState.Disconnected;
        Assert.Equal([DeviceDisconnectReason.Closed, DeviceDisconnectReason.ConnectionLost], reasons);
    }

    private sealed class Sender : IPacketDropFeedback
    {
        public int Drops { get; private set; }
        public void OnDropped() => Drops++;
    }

    [Fact]
    public void A_sender_hears_when_its_packet_is_dropped()
    {
        var hub = new Hub();
        var device = Connected(hub);
        Sender first = new(), second = new();
        device.SendPacket(Hex.Bytes("04 00 02 05"));
        device.SendPacket(Hex.Bytes("04 00 02 05"), new(7, first));
        device.SendPacket(Hex.Bytes("04 00 02 05"), new(7, second));
        Assert.Equal([(0, -1), (7, 2), (7, 3)], hub.Marks);

        foreach (var id in new[] { 3, 3, -1, 99 }) hub.Drop(id);
        Assert.Equal((0, 1), (first.Drops, second.Drops));

        device.SetDeviceBehaviours([BehaviourType.PacketLoss]);
        device.SendPacket(Hex.Bytes("04 00 02 05"), new(7, first));
        Assert.Equal(3, hub.Marks.Count);
    }

    [Fact]
    public void Senders_of_delivered_packets_are_not_kept_in_memory()
    {
        var map = new PacketDroppedMap();
        var kept = new Sender();
        map.Add(1, kept);
        SendMany();
        GC.Collect();
        map.Add(1000, kept); // adding a packet now enlarges the map, which then removes senders that no longer exist
        Assert.InRange(map.Count, 2, 20);
        Assert.Same(kept, map.TryGetAndRemoveValue(1));

        [System.Runtime.CompilerServices.MethodImpl(System.Runtime.CompilerServices.MethodImplOptions.NoInlining)]
        void SendMany()
        {
            for (var id = 2; id <= 16; id++) map.Add(id, new Sender());
        }
    }

    [Fact]
    public void A_flash_loader_reports_its_device_type_and_revision()
    {
        var hub = new Hub
        {
            ServiceGuid = new(V3BootloaderDevice.V3_BOOTLOADER_SERVICE),
            ManufacturerData = Hex.Bytes("30 00 00 10 41 07"),
        };
        var device = new V3BootloaderDevice(hub, new ZEKODeviceConfig());
        device.Subscribe();
        hub.ManufacturerData = Hex.Bytes("FF FF FF FF 41 07"); // an advertisement without a revision
        Assert.Equal("1.0.00.0030", device.DeviceInfo!.FirmwareRevision.ToString());
        Assert.Equal(DeviceType.Hub65, device.DeviceType);

        device.Connect();
        HandClock.Advance(1);
        Assert.Equal(["55"], hub.Packets);
        Assert.Equal(DeviceState.Interrogating, device.State);
        hub.Deliver(Hex.Bytes("55 34 12 05 21 00 80 00 00 FF FF 00 00 80"), device.BTServiceUUID, device.BTCharacteristicUUID);
        Assert.Equal(DeviceType.Hub128, device.DeviceType);
        HandClock.Advance(2.6);
        Assert.Equal(DeviceState.InterrogationFinished, device.State);
    }
}
