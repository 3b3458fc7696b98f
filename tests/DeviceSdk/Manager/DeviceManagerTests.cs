/*
 * Checks the device manager against a simulated Bluetooth bridge: scanning, the list of devices,
 * the addresses given to them, and firmware upgrades. The nested Bridge records commands and
 * raises adapter and device events when a test tells it to, while Upgrades hands the manager
 * Upgrade objects whose progress, failure and completion the test triggers. Most upgrade tests
 * must set UpgradeProcesses and let a Hub appear before they call Flash. HandClock has to be
 * advanced for whatever the manager or a device does after a delay.
 */
using Bridges.Bluetooth;
using DeviceSdk.Devices;
using DeviceSdk.FirmwareUpgrade;
using DeviceSdk.Manager;
using Engine.Time;

namespace DeviceSdk.Tests.Manager;

public class DeviceManagerTests : DeviceTestBase
{
    private readonly Bridge bridge = new();
    private readonly ZEKODeviceManager manager;

    /// <summary>
    /// Field initialisers run before this body, so the bridge exists when the manager receives it.
    /// xUnit makes a new instance of the class for each test, so no devices or listeners carry over
    /// from one test to the next.
    /// </summary>
    public DeviceManagerTests() => manager = new(new ZEKODeviceConfig(), bridge);

    /// <summary>
    /// Commands are only recorded and change no state. A test can therefore look at the manager
    /// between its request and the adapter's reaction, which it plays itself by setting
    /// AdapterScanState. Events with empty accessors are there because the interface demands them;
    /// they are not raised.
    /// </summary>
    private sealed class Bridge : IBleBridge
    {
        public event Action<AdapterScanState>? AdapterScanStateChanged;
        public event Action<IBleDevice>? DeviceAppeared;
        public event Action<IBleDevice>? DeviceDisappeared;
        public event Action<string?>? ErrorOccurred { add { } remove { } }
        public event Action? PacketSent { add { } remove { } }
        public event Action? PacketReceived { add { } remove { } }
        public event Action? PacketDropped { add { } remove { } }

        public List<bool> Commands { get; } = [];
        /// <summary>
        /// The value is stored before the event goes out, so a listener that reads the property
        /// sees the new state.
        /// </summary>
        public AdapterScanState AdapterScanState { get; set { field = value; AdapterScanStateChanged?.Invoke(value); } }
        public void SetScanState(bool enabled) => Commands.Add(enabled);
        public void Appear(Hub hub) => DeviceAppeared?.Invoke(hub);

        /// <summary>
        /// The hub is made invisible before the manager hears of it, so that a listener which looks
        /// at the hub finds it already gone.
        /// </summary>
        public void Disappear(Hub hub)
        {
            hub.Visibility = DeviceVisibilityState.Invisible;
            hub.Vanish();
            DeviceDisappeared?.Invoke(hub);
        }
    }

    [Fact]
    public void A_scan_is_asked_for_once_and_told_as_it_goes()
    {
        var states = new List<DeviceManagerState>();
        manager.OnScanStateUpdated += states.Add;
        manager.Scan();
        // The second call must not send another command: the bridge ends up with one true and one
        // false.
        manager.Scan();
        Assert.Equal(DeviceManagerState.ScanRequested, manager.ScanState);
        bridge.AdapterScanState = AdapterScanState.TurningOnScanning;
        bridge.AdapterScanState = AdapterScanState.Scanning;
        // StopScanning reaches just StopScanRequested; NotScanning follows when the adapter
        // reports it.
        manager.StopScanning();
        Assert.Equal(DeviceManagerState.StopScanRequested, manager.ScanState);
        bridge.AdapterScanState = AdapterScanState.NotScanning;
        Assert.Equal([true, false], bridge.Commands);
        Assert.Equal(
            [
                DeviceManagerState.ScanRequested, DeviceManagerState.ScanRequested, DeviceManagerState.Scanning,
                DeviceManagerState.StopScanRequested, DeviceManagerState.NotScanning,
            ],
            states);

        manager.Scan();
        Assert.Equal(BluetoothState.On, manager.BluetoothState);
        // Bluetooth going off ends a scan that was merely requested, without a call of
        // StopScanning.
        bridge.AdapterScanState = AdapterScanState.BluetoothDisabled;
        Assert.Equal((BluetoothState.Off, DeviceManagerState.NotScanning), (manager.BluetoothState, manager.ScanState));
    }

    [Fact]
    public void A_device_is_listed_while_its_advertisement_is_whole()
    {
        var changes = new List<string>();
        manager.OnDeviceStateUpdated += (device, old, now) => changes.Add($"{device.DeviceID} {now}");
        // Neither hub can be listed yet: one lacks manufacturer data, the other offers a foreign
        // service. The first is left incomplete on purpose, to show that the manager keeps
        // watching it and lists it as soon as the data arrives.
        Hub hub = new() { ID = "late", ManufacturerData = null }, stranger = new() { ID = "stranger", ServiceGuid = Guid.Empty };
        bridge.Appear(hub);
        bridge.Appear(stranger);
        Assert.Empty(manager.Devices);

        hub.ManufacturerData = [0, 67];
        Assert.Equal(["late DisconnectedAdvertising"], changes);
        Assert.Same(manager.FindZekoDevice("late"), Assert.Single(manager.Devices));

        // The stranger was not listed, so its going away causes no change; the listed hub reports
        // one last state and is then no longer found.
        bridge.Disappear(stranger);
        bridge.Disappear(hub);
        Assert.Equal(["late DisconnectedAdvertising", "late DisconnectedNotAdvertising"], changes);
        Assert.Null(manager.FindZekoDevice("late"));

        hub.ManufacturerData = [0, 68]; // the manager has unsubscribed from a hub that disappeared
        Assert.Equal(2, changes.Count);
    }

    [Fact]
    public void The_nearest_comes_first()
    {
        foreach (var (id, rssi) in new[] { ("a", -70), ("b", -40), ("c", -90) }) bridge.Appear(new Hub { ID = id, RSSI = rssi });
        bridge.Appear(new Hub { ID = "loader", RSSI = -50, ServiceGuid = new(V3BootloaderDevice.V3_BOOTLOADER_SERVICE) });

        // Devices stand in order of appearance until RefreshDeviceList sorts them by signal
        // strength, the highest RSSI first: -40, -50, -70, -90. Both filters below keep that
        // order.
        Assert.Equal(["a", "b", "c", "loader"], Ids(manager.Devices));
        manager.RefreshDeviceList();
        Assert.Equal(["b", "loader", "a", "c"], Ids(manager.Devices));
        Assert.Equal(["b", "a", "c"], Ids(manager.DevicesInState(DeviceState.DisconnectedAdvertising, includeBootLoaderDevices: false)));

        manager.ConnectToDevice(manager.FindZekoDevice("c")!);
        HandClock.Advance(0.1);
        Assert.Equal(["c"], Ids(manager.DevicesConnected(true)));
        Assert.Equal(["b", "loader", "a"], Ids(manager.DevicesConnected(false)));

        static IEnumerable<string> Ids(IEnumerable<IZEKODevice> devices) => devices.Select(device => device.DeviceID);
    }

    [Fact]
    public void Addresses_are_kept_until_another_device_needs_them()
    {
        foreach (var id in new[] { "a", "b", "c", "d" }) bridge.Appear(new Hub { ID = id });
        var book = new DeviceAddressLookup(manager, 2);
        var news = 0;
        book.OnNewAddress += () => news++;
        // The result -1 means that no address could be given. Asking is not a mere look-up, since
        // it assigns an address to a device that has none.
        int AddressOf(string id) => book.TryGetAddressForZEKODevice(manager.FindZekoDevice(id)!, out var address) ? address : -1;

        // Asking for "a" again returns its old address 0, so three questions raise OnNewAddress
        // twice.
        Assert.Equal([0, 1, 0], new[] { "a", "b", "a" }.Select(AddressOf));
        Assert.Equal(2, news);
        manager.ConnectToDevice(manager.FindZekoDevice("a")!);
        HandClock.Advance(0.1);
        // Both addresses are taken, but only "a" is connected, so "c" takes over address 1 from
        // "b". Once "c" is connected as well, nothing is left for "d".
        Assert.Equal(1, AddressOf("c"));
        manager.ConnectToDevice(manager.FindZekoDevice("c")!);
        HandClock.Advance(0.1);
        Assert.Equal(-1, AddressOf("d"));

        book.SetMaxAllowedDevices(9);
        // The wish for 9 is cut to 4, which makes 0 to 3 the valid addresses; "d" now gets the
        // lowest free one, 2.
        Assert.Equal((4, 2), (book.GetMaxAllowedDevices(), AddressOf("d")));
        book.RemoveDevices(["a", "nobody"]);
        Assert.Equal(["c", "d"], book.AllKnownDeviceIds());
        Assert.Equal("Address 5 beyond max assignable address: 3.",
            Assert.Throws<NotSupportedException>(() =>
                book.SetZekoDeviceOrder(new Dictionary<int, string> { [0] = "a", [5] = "b" })).Message);
        // The new order replaces the whole table, so "c" and "d" lose their entries and "b" alone
        // remains.
        book.SetZekoDeviceOrder(new Dictionary<int, string> { [3] = "b" });
        Assert.Equal("b", book.GetZEKODeviceForAddress(3)?.DeviceID);
        Assert.Single(book.AllKnownDeviceIds());
    }

    /// <summary>
    /// A test plays the course of the upgrade by calling Tell, Fail or Complete. Fail and Complete
    /// leave FlashState as it is, so a test that then sees Idle on the manager sees the manager's
    /// own handling of the end.
    /// </summary>
    private sealed class Upgrade(Action<IFirmwareUpgradeProcess> onCompletion) : IFirmwareUpgradeProcess
    {
        public event Action<IFirmwareUpgradeProcess, DeviceFlashState>? OnDeviceFlashStateUpdated;
        public event Action<IFirmwareUpgradeProcess, FlashErrorCode, string>? OnDeviceFlashFailed;
        public event Action<IFirmwareUpgradeProcess, float>? OnFlashProgressPercentageUpdated;

        public bool FailsAtOnce { get; init; }
        public DeviceFlashState FlashState { get; private set; }

        public void StartProcess()
        {
            if (FailsAtOnce) Fail();
            else Go(DeviceFlashState.Flashing);
        }

        public void StopProcess() => Go(DeviceFlashState.Idle);
        public void Tell(float percent) => OnFlashProgressPercentageUpdated?.Invoke(this, percent);
        public void Fail() => OnDeviceFlashFailed?.Invoke(this, FlashErrorCode.TransferFailed, "no luck");
        public void Complete() => onCompletion(this);

        private void Go(DeviceFlashState state)
        {
            // Set before the event, so the state holds even if a listener throws.
            FlashState = state;
            OnDeviceFlashStateUpdated?.Invoke(this, state);
        }
    }

    private sealed class Upgrades : IFirmwareUpgradeProcesses
    {
        public List<(string Way, Upgrade Process)> Made { get; } = [];
        public bool FirstFails { get; init; }

        public IFirmwareUpgradeProcess OverTheAir(AbstractZEKODevice device, byte[] image, Action<IFirmwareUpgradeProcess> onCompletion) =>
            Make("over the air", onCompletion);

        public IFirmwareUpgradeProcess ThroughFlashLoader(
            IZEKODevice device, byte[] image, DeviceType imageType, FlashCompletionAction completionAction,
            Action<IFirmwareUpgradeProcess> onCompletion) =>
            Make("through the flash loader", onCompletion);

        private Upgrade Make(string way, Action<IFirmwareUpgradeProcess> onCompletion)
        {
            // The count is read before Add runs, so FirstFails affects the first process and a
            // retry gets one that works.
            Made.Add((way, new(onCompletion) { FailsAtOnce = FirstFails && Made.Count == 0 }));
            return Made[^1].Process;
        }
    }

    /// <summary>
    /// Only null is replaced by the three sample bytes; an empty array is passed on as it is, which
    /// a test below uses to give an invalid image.
    /// </summary>
    private void Flash(string id, byte[]? image = null) =>
        manager.FlashFirmware(id, FlashCompletionAction.AdvertiseNewImage, image ?? [1, 2, 3], DeviceSystemType.ZEKOSystem1, 3, null);

    [Fact]
    public void An_upgrade_uses_the_devices_method_and_restores_the_radios_settings()
    {
        var upgrades = new Upgrades();
        manager.UpgradeProcesses = upgrades;
        Hub figure = new(68) { ID = "figure" }, hub = new(65) { ID = "hub" };
        bridge.Appear(figure);
        bridge.Appear(hub);
        var heard = new List<string>();
        manager.OnDeviceFlashStateUpdated += state => heard.Add($"{state}");
        manager.OnDeviceFlashFailed += (code, text) => heard.Add($"{code}: {text}");
        manager.OnFlashProgressPercentageUpdated += percent => heard.Add($"{percent}%");

        Flash("figure");
        var (way, process) = upgrades.Made[0];
        process.Tell(50);
        process.Complete();
        process.Tell(60); // the manager has unsubscribed from a completed process
        Assert.Equal("over the air", way);
        Assert.Equal(["Flashing", "50%"], heard);
        // The first pair is set for the transfer and the second when it is over. Kind 65 below
        // starts with other values, yet returns to the same (1, 50) after a failure.
        Assert.Equal([(100, 0), (1, 50)], figure.Windows);

        heard.Clear();
        Flash("hub");
        // This hub is first sent an action and needs time to restart, so no second process exists
        // until the clock has moved on.
        Assert.Equal(["04 00 02 04"], hub.Packets);
        Assert.Single(upgrades.Made);
        HandClock.Advance(1.1);
        Assert.Equal("through the flash loader", upgrades.Made[1].Way);
        upgrades.Made[1].Process.Fail();
        Assert.Equal(["Flashing", "TransferFailed: no luck"], heard);
        Assert.Equal([(10, 100), (1, 50)], hub.Windows);
        Assert.Equal(DeviceFlashState.Idle, manager.FlashState);
    }

    [Fact]
    public void Only_one_upgrade_runs()
    {
        var upgrades = new Upgrades();
        manager.UpgradeProcesses = upgrades;
        bridge.Appear(new Hub(68) { ID = "figure" });
        bridge.Appear(new Hub(65) { ID = "hub" });
        Flash("figure");
        Flash("hub"); // without a listener for failures the running upgrade goes on
        Assert.Equal(DeviceFlashState.Flashing, manager.FlashState);

        var failures = new List<string>();
        manager.OnDeviceFlashFailed += (code, text) => failures.Add($"{code}: {text}");
        // With a listener present, a call that meets a running upgrade reports twice and stops it,
        // but does not start its own. The caller has to ask again.
        Flash("hub");
        Assert.Equal(
            [
                "TransferCancelled: A firmware upgrade has state Flashing. Attempting to stop the existing process.",
                "TransferCancelled: Flashing process was cancelled from the application.",
            ],
            failures);

        // An upgrade that still waits for its hub to restart counts as running, too.
        Flash("hub");
        Flash("figure");
        // Two seconds exceed the wait for the restart, so a cancelled upgrade that still had a
        // timer pending would show up as a second process.
        HandClock.Advance(2);
        Assert.Equal(4, failures.Count);
        Assert.Single(upgrades.Made);
    }

    [Fact]
    public void An_upgrade_that_cannot_begin_says_so()
    {
        bridge.Appear(new Hub(68) { ID = "figure" });
        var failures = new List<string>();
        manager.OnDeviceFlashFailed += (code, text) => failures.Add($"{code}: {text}");
        Flash("figure", []);
        Flash("nobody");
        Flash("figure"); // there is no factory of upgrade processes here
        Assert.Equal(
            ["General: Invalid firmware image data", "General: The device \"nobody\" cannot be found.",
                "General: Error encountered while flashing"],
            failures);
    }

    /// <summary>
    /// The retry comes from inside the failure event, so the manager must have let go of the failed
    /// process by then; otherwise the new call would be treated as a second upgrade and cancelled.
    /// Kind 68 fails within Flash itself, kind 65 only after its restart, and 3 seconds cover two
    /// such waits.
    /// </summary>
    [Theory]
    [InlineData(68)]
    [InlineData(65)]
    public void A_listener_can_retry_an_upgrade_that_fails_at_once(byte type)
    {
        var upgrades = new Upgrades { FirstFails = true };
        manager.UpgradeProcesses = upgrades;
        bridge.Appear(new Hub(type) { ID = "toy" });
        manager.OnDeviceFlashFailed += (code, _) =>
        {
            if (code == FlashErrorCode.TransferFailed) Flash("toy");
        };
        Flash("toy");
        HandClock.Advance(3);
        Assert.Equal(2, upgrades.Made.Count);
        Assert.Equal(DeviceFlashState.Flashing, manager.FlashState);
    }

    [Fact]
    public void No_upgrade_goes_on_unnoticed_after_a_listener_has_failed()
    {
        var upgrades = new Upgrades();
        manager.UpgradeProcesses = upgrades;
        bridge.Appear(new Hub(68) { ID = "figure" });
        // The exception is thrown while the process is starting. It must not escape from Flash,
        // and the process must be stopped as well as forgotten, since otherwise it would go on
        // with nobody listening.
        manager.OnDeviceFlashStateUpdated += _ => throw new InvalidOperationException("a fault of the app");
        Flash("figure");
        Assert.Null(manager.GetFlashProcess());
        Assert.Equal(DeviceFlashState.Idle, upgrades.Made[0].Process.FlashState);
    }
}
