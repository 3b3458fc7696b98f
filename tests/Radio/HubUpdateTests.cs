using Bridges.Bluetooth;
using Bridges.Bluetooth.TextProtocol;
using DeviceSdk.Devices;
using DeviceSdk.Manager;
using Engine;
using Engine.Time;
using FigureSimulator.Hubs;
using Radio;

/// <summary>The whole way of new firmware, from the device manager through the system's Bluetooth to a hub.</summary>
public sealed class HubUpdateTests
{
    [Fact]
    public void A_hub_that_takes_more_than_a_minute_for_its_firmware_gets_all_of_it()
    {
        using var run = EngineRun.StartByHand();
        using var bus = new PrivateBus();
        // At 150 bytes per second, the 10,000 bytes of the image take about 67 seconds: more than
        // a minute, yet within the 200 that Until allows.
        using var hub = new Hub("02:00:00:00:00:0A", "Hub") { Trouble = new() { BytesPerSecond = 150 } };
        using var air = new BluetoothStandIn(bus, hub);
        using var radio = new SystemRadio(ModuleEvents.Tell, bus.Address);
        // Set before the manager is initialized, so that it finds this radio from the start.
        TRILNative.Instance = radio;
        var manager = ZEKODeviceManager.Initialize();
        var failures = new List<string>();
        manager.OnDeviceFlashFailed += (_, text) => failures.Add(text);
        hub.SwitchOn();
        Until(() => manager.BluetoothState == BluetoothState.On, "Bluetooth");
        manager.Scan();
        Until(() => manager.DevicesInState(DeviceState.DisconnectedAdvertising, false).Count == 1, "the hub");
        var device = manager.Devices[0];
        manager.ConnectToDevice(device);
        Until(() => device.State == DeviceState.InterrogationFinished, "the connection");

        var image = HubFirmware.Image(hub.Type, new(2, 0, 0, 1), size: 10_000);
        manager.FlashFirmware(device.DeviceID, FlashCompletionAction.AdvertiseNewImage, image, hub.Type.DeviceSystemType,
            hub.Type.SystemDeviceNumber, null);
        // A failure ends the wait as well, so that the assertion below shows its text instead of a
        // bare timeout.
        Until(() => hub.Firmware.RevisionString == "2.0.00.0001" || failures.Count > 0, "the new firmware");
        Assert.Empty(failures);

        static void Until(Func<bool> condition, string what) =>
            Assert.True(HandClock.AdvanceUntil(condition, 200), $"{what} did not come");
    }
}
