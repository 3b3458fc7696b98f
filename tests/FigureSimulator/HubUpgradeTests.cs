using DeviceSdk.BootloaderMessages;
using DeviceSdk.Devices;
using DeviceSdk.Manager;
using Engine;
using Engine.Time;
using FigureSimulator.Hubs;
using FigureSimulator.Toys;

namespace FigureSimulator.Tests;

/// <summary>Sends new firmware from the device manager to a simulated hub, which restarts with it.</summary>
public sealed class HubUpgradeTests : IDisposable
{
    private const int FlashSize = 0x38000;

    private readonly EngineRun run = EngineRun.StartByHand();
    private readonly ToyBox box = new();
    private readonly IZEKODeviceManager manager = ZEKODeviceManager.Initialize();
    private readonly List<string> heard = [];

    public HubUpgradeTests()
    {
        manager.OnDeviceFlashStateUpdated += state => heard.Add($"{state}");
        manager.OnDeviceFlashFailed += (_, text) => heard.Add(text);
        HandClock.Advance(0.1);
    }

    public void Dispose()
    {
        box.Dispose();
        run.Dispose();
    }

    private IZEKODevice Connect(Toy toy)
    {
        toy.SwitchOn();
        manager.Scan();
        Assert.True(HandClock.AdvanceUntil(() => manager.FindZekoDevice(toy.Id) is { State: DeviceState.DisconnectedAdvertising }));
        var device = manager.FindZekoDevice(toy.Id)!;
        manager.ConnectToDevice(device);
        Assert.True(HandClock.AdvanceUntil(() => device.State == DeviceState.InterrogationFinished));
        return device;
    }

    private void Flash(Hub hub, byte[] image, FlashCompletionAction action, DeviceType? type = null)
    {
        type ??= hub.Type;
        manager.FlashFirmware(hub.Id, action, image, type.DeviceSystemType, type.SystemDeviceNumber, _ => heard.Add("called back"));
    }

    private void PlayToTheEnd() => Assert.True(HandClock.AdvanceUntil(() => heard.Contains("called back"), atMost: 120));

    [Fact]
    public void A_hub_comes_back_with_its_name_and_its_network()
    {
        var device = Connect(box.Hub);
        device.UpdateDeviceName("Crane");
        device.SetConnectedNetworkID(9);
        HandClock.Advance(0.5);
        manager.DisconnectDevice(device);
        HandClock.Advance(0.5);
        Connect(box.Hub); // the hub advertises its network address
        var packets = new List<ProgramFlashData>();
        box.TextPassed += text =>
        {
            if (text is { FromApp: true, Text: var sent } && sent.StartsWith("SendPacketNotify"))
                packets.Add((ProgramFlashData)DownstreamMessage.parse(Convert.FromBase64String(sent.Split('|')[4])));
        };
        Flash(box.Hub, HubFirmware.Image(box.Hub.Type, new(2, 0, 0, 1), size: 29), FlashCompletionAction.AdvertiseAndAutoConnect);
        PlayToTheEnd();
        HandClock.Advance(0.5);

        Assert.Equal(
            [
                "WaitingToConnectToBootLoader", "ConnectingToBootLoader", "ConnectedToBootLoader", "Flashing", "FlashingCompleted",
                "WaitingForNewlyFlashedDeviceToAdvertise", "ConnectingToNewlyFlashedDevice", "Idle", "called back",
            ], heard);
        Assert.Equal(("Crane", "2.0.00.0001", true), (box.Hub.Name, box.Hub.Firmware.RevisionString, box.Hub.IsConnected));
        Assert.Equal(9, box.Hub.Advertise().ManufacturerData[3]);
        Assert.Equal([(0x8000u, 14), (0x800Eu, 14), (0x801Cu, 2)], packets.Select(packet => (packet.address, packet.payload.Length)));
        Assert.Equal(0xFF, packets[^1].payload[1]); // images of odd length are padded with a byte
    }

    [Fact]
    public void A_hub_may_take_minutes_as_long_as_it_takes_anything()
    {
        Connect(box.BrokenHub);
        box.BrokenHub.Trouble = new() { BytesPerSecond = 400 };
        Flash(box.BrokenHub, HubFirmware.Image(box.Hub.Type, new(2, 0, 0, 1), size: 40_000), FlashCompletionAction.AdvertiseNewImage);
        HandClock.Advance(90);
        Assert.Equal("Flashing", heard[^1]);
        PlayToTheEnd();
        HandClock.Advance(0.5);
        Assert.Contains("FlashingCompleted", heard);
        Assert.False(box.BrokenHub.IsInFlashLoader);
    }

    [Theory]
    [InlineData(FlashSize, 128, "")]
    [InlineData(FlashSize + 1, 128, "Firmware image does not fit into available address range (which has size 229376)")]
    [InlineData(100, 65, "The firmware image is not appropriate for this device.")]
    public void Only_what_fits_is_sent(int size, byte type, string refusal)
    {
        Connect(box.BrokenHub);
        Flash(box.BrokenHub, HubFirmware.Image(box.Hub.Type, new(2, 0, 0, 1), size), FlashCompletionAction.TurnOff, DeviceType.Of(type));
        PlayToTheEnd();
        HandClock.Advance(0.5);
        Assert.Equal(refusal == ""
            ? ["ConnectedToBootLoader", "Flashing", "FlashingCompleted", "Idle", "called back"]
            : ["ConnectedToBootLoader", "Flashing", refusal, "called back"], heard);
        Assert.Equal((refusal != "", refusal != ""), (box.BrokenHub.IsOn, box.BrokenHub.IsInFlashLoader));
    }

    [Fact]
    public void A_listener_that_throws_at_a_failure_does_not_keep_the_upgrade_from_ending()
    {
        manager.OnDeviceFlashFailed += (_, _) => throw new InvalidOperationException("a fault of the app");
        Connect(box.BrokenHub);
        Flash(box.BrokenHub, HubFirmware.Image(box.Hub.Type, new(2, 0, 0, 1), FlashSize + 1), FlashCompletionAction.TurnOff);
        PlayToTheEnd();
        Assert.Equal((null, DeviceFlashState.Idle), (manager.GetFlashProcess(), manager.FlashState));
        Assert.Contains("a fault of the app", Assert.Single(LoggedErrors.Take()).Text);
    }

    [Fact]
    public void Stopping_an_upgrade_disturbs_no_other_toy_and_the_hub_can_be_tried_again()
    {
        Connect(box.BrokenHub);
        var image = HubFirmware.Image(box.Hub.Type, new(2, 0, 0, 1), 100_000);
        Flash(box.BrokenHub, image, FlashCompletionAction.AdvertiseNewImage);
        Assert.True(HandClock.AdvanceUntil(() => heard.Contains("Flashing")));
        HandClock.Advance(0.9);
        box.Pelto.SwitchOn();
        manager.Scan();
        Assert.True(HandClock.AdvanceUntil(() => manager.FindZekoDevice(box.Pelto.Id) is not null, atMost: 5));
        var pelto = manager.FindZekoDevice(box.Pelto.Id)!;
        manager.ConnectToDevice(pelto);
        Assert.True(HandClock.AdvanceUntil(() => pelto.State == DeviceState.Interrogating));
        manager.StopFirmwareUpgradeProcess();
        Assert.True(HandClock.AdvanceUntil(() => pelto.State == DeviceState.InterrogationFinished, atMost: 10));

        heard.Clear();
        Flash(box.BrokenHub, image, FlashCompletionAction.AdvertiseNewImage);
        PlayToTheEnd();
        HandClock.Advance(0.5);
        Assert.Contains("FlashingCompleted", heard);
        Assert.False(box.BrokenHub.IsInFlashLoader);
    }

    [Fact]
    public void Another_hub_that_waits_for_firmware_can_be_switched_off_meanwhile()
    {
        box.BrokenHub.SwitchOn();
        Connect(box.Hub);
        var other = manager.FindZekoDevice(box.BrokenHub.Id)!;
        Flash(box.Hub, HubFirmware.Image(box.Hub.Type, new(2, 0, 0, 1), FlashSize), FlashCompletionAction.AdvertiseNewImage);
        Assert.True(HandClock.AdvanceUntil(() => heard.Contains("Flashing"), atMost: 10));
        manager.Scan();
        box.BrokenHub.Vanish();
        Assert.True(HandClock.AdvanceUntil(() => other.State == DeviceState.DisconnectedNotAdvertising, atMost: 5));
        Assert.Equal("Flashing", heard[^1]);
        PlayToTheEnd();
        Assert.Contains("FlashingCompleted", heard);
    }
}
