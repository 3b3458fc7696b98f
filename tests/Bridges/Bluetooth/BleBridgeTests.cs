using Bridges.Bluetooth;
using Bridges.Bluetooth.TextProtocol;

namespace Bridges.Tests.Bluetooth;

public sealed class BleBridgeTests
{
    private readonly NativeToPlovo native = new();
    private readonly BleBridge bridge;
    private readonly List<string> calls = [];

    public BleBridgeTests()
    {
        bridge = new BleBridge(native, new PlovoToNative(new Nowhere()));
        bridge.AdapterScanStateChanged += state => calls.Add($"adapter {state}");
        bridge.DeviceAppeared += device =>
        {
            calls.Add($"{device.ID} appeared as {device.Name}");
            device.Disappeared += () => calls.Add($"{device.ID} gone");
            device.VisibilityStateChanged += () => calls.Add($"{device.ID} {device.Visibility}");
            device.NameChanged += () => calls.Add($"{device.ID} name {device.Name}");
            device.ServiceGuidChanged += () => calls.Add($"{device.ID} service");
            device.ManufacturerDataChanged += () => calls.Add($"{device.ID} data {device.ManufacturerData?.Length}");
            device.RssiChanged += () => calls.Add($"{device.ID} signal {device.RSSI}");
            device.ConnectionStateChanged += () => calls.Add($"{device.ID} {device.Connectivity}");
            device.PacketReceived += packet => calls.Add($"{device.ID} packet {packet.Data![0]}");
        };
        bridge.DeviceDisappeared += device => calls.Add($"{device.ID} disappeared");
        bridge.PacketReceived += () => calls.Add("packet");
    }

    private sealed class Nowhere : AbstractPlovoToNativeBridge
    {
        protected override void SendMessageToNative(string message) { }
    }

    private void See(string id, string? name = null, int signal = 0, byte[]? data = null,
        DeviceVisibilityState visibility = DeviceVisibilityState.Invisible, Guid? service = null) =>
        native.OnDeviceStateChanged(new(id, visibility, name, service, signal, data));

    private string[] Taken()
    {
        var taken = calls.ToArray();
        calls.Clear();
        return taken;
    }

    [Fact]
    public void A_device_tells_only_what_has_changed()
    {
        See("A");
        Assert.Equal(["A appeared as "], Taken());
        See("A", "Pelto", -50, [1, 2], DeviceVisibilityState.Visible, Guid.NewGuid());
        Assert.Equal(["A Visible", "A name Pelto", "A service", "A data 2", "A signal -50"], Taken());
        See("B", "Varno", data: [1]);
        See("B", "Varno", data: [1]);
        Assert.Equal(["B appeared as Varno", "B name Varno", "B data 1"], Taken());
        See("B", "Varno", data: []);
        See("B", "Varno", data: null);
        Assert.Equal(["B data 0", "B data "], Taken());
        native.OnDeviceDisappeared(new("B"));
        native.OnDeviceDisappeared(new("B"));
        See("B");
        Assert.Equal(["B gone", "B disappeared", "B appeared as "], Taken());
    }

    [Fact]
    public void A_failing_subscriber_leaves_the_rest_for_the_next_time()
    {
        var fail = true;
        bridge.DeviceAppeared += device => device.VisibilityStateChanged += () => { if (fail) throw new InvalidOperationException(); };
        See("A", "Pelto", visibility: DeviceVisibilityState.Visible);
        Assert.Equal(["A appeared as Pelto", "A Visible"], Taken());
        Assert.Single(LoggedErrors.Take());
        fail = false;
        See("A", "Pelto", visibility: DeviceVisibilityState.Visible);
        Assert.Equal(["A name Pelto"], Taken());
    }

    [Fact]
    public void Losing_the_adapter_ends_all_links_whatever_subscribers_do_meanwhile()
    {
        bridge.DeviceAppeared += device => device.ConnectionStateChanged += () =>
        {
            if (device is not { ID: "A", Connectivity: DeviceConnectionState.Disconnected }) return;
            See("C");
            throw new InvalidOperationException();
        };
        See("A");
        See("B");
        foreach (var id in (string[])["A", "B", "unknown"])
            native.OnDeviceConnectionStateChanged(new(id, DeviceConnectionState.Connected, null));
        Taken();
        native.OnAdapterScanStateChanged(new(AdapterScanState.BluetoothDisabled));
        Assert.Equal(["adapter BluetoothDisabled", "A Disconnected", "C appeared as ", "B Disconnected"], Taken());
        Assert.Equal(AdapterScanState.BluetoothDisabled, bridge.AdapterScanState);
        Assert.Single(LoggedErrors.Take());
    }

    [Fact]
    public void Packets_of_unknown_devices_are_only_counted()
    {
        See("A");
        Taken();
        native.OnPacketReceived(new("X", "s", "c", [1]));
        native.OnPacketReceived(new("A", "s", "c", [2]));
        Assert.Equal(["packet", "packet", "A packet 2"], Taken());
    }
}
