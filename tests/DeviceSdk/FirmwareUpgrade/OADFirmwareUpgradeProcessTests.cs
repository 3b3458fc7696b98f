using DeviceSdk.Devices;
using DeviceSdk.FirmwareUpgrade;
using DeviceSdk.Hubs;
using DeviceSdk.Messages;
using DeviceSdk.OverTheAir;
using Engine.Time;
using static DeviceSdk.FirmwareUpgrade.OADFirmwareUpgradeProcess;

namespace DeviceSdk.Tests.FirmwareUpgrade;

public sealed class OADFirmwareUpgradeProcessTests : DeviceTestBase
{
    private readonly Hub figure = new(67);
    private readonly ZEKODevice device;
    private readonly List<string> heard = [];

    public OADFirmwareUpgradeProcessTests() => device = Connected(figure);

    public override void Dispose()
    {
        UpdateMode = UpdateStartMode.ViaDirectOADMode;
        base.Dispose();
    }

    private OADFirmwareUpgradeProcess Start(UpdateStartMode mode, int length = 100)
    {
        UpdateMode = mode;
        var process = new OADFirmwareUpgradeProcess(device, device.OADClient!, new byte[length], _ => heard.Add("called back"));
        process.OnDeviceFlashStateUpdated += (_, state) => heard.Add($"{state}");
        process.OnDeviceFlashFailed += (_, code, text) => heard.Add($"{(int)code} {text}");
        process.OnFlashProgressPercentageUpdated += (_, percent) => heard.Add($"{percent}%");
        process.StartProcess();
        return process;
    }

    private void Answer(string packet, string characteristic = OADDefines.OAD_CONTROL_CHARACTERISTIC)
    {
        figure.Deliver(Hex.Bytes(packet), OADDefines.OAD_SERVICE, characteristic);
        HandClock.Advance(HandClock.FrameTime);
    }

    private int TransfersBegun => figure.Packets.Count(packet => packet == "10");

    [Fact]
    public void An_image_arrives_and_long_packets_are_given_back()
    {
        Start(UpdateStartMode.ViaDirectOADMode);
        Assert.Equal(["ConnectingToBootLoader", "ConnectedToBootLoader", "Flashing"], heard);
        Assert.Equal([512], figure.Mtus);
        Answer("10 00 00 00 00");
        Answer("01 36 00");
        Answer("00", OADDefines.OAD_IMAGE_NOTIFY_CHARACTERISTIC);
        Answer("12 00 01 00 00 00");
        heard.Clear();
        Answer("12 0E 02 00 00 00");
        Answer("04 00");
        Answer("12 00 00 00 00 00"); // the client can be used by another process now
        Assert.Equal(["50%", "100%", "FlashingCompleted", "Idle"], heard);
        Assert.Equal([512, 23], figure.Mtus);
        Assert.Equal(OADClientState.Ready, device.OADClient!.State);
        device.Disconnect();
        HandClock.Advance(0.1);
        Assert.Equal("Idle", heard[^1]); // the process ignores a link that is lost afterwards
    }

    [Fact]
    public void A_listener_that_fails_ends_an_upgrade_at_its_start_and_delays_no_end()
    {
        var process = Start(UpdateStartMode.ViaRequestEnterBootMode);
        process.OnDeviceFlashStateUpdated += (_, state) =>
        {
            if (state == DeviceFlashState.Flashing) throw new InvalidOperationException("a fault of the app");
        };
        process.OnDeviceFlashFailed += (_, _, _) => throw new InvalidOperationException("another one");
        HandClock.Advance(2);
        Assert.Equal(["Flashing", "204 Flashing of OAD device failed with: ImageTransferFailed", "Idle"], heard[^3..]);
        Assert.Equal(2, LoggedErrors.Take().Length);
        Assert.Equal(DeviceFlashState.Idle, process.FlashState);
    }

    [Fact]
    public void After_an_image_the_next_can_begin_although_a_listener_fails_at_the_end()
    {
        var process = Start(UpdateStartMode.ViaDirectOADMode);
        process.OnDeviceFlashStateUpdated += (_, _) => throw new InvalidOperationException("a fault of the app");
        Answer("10 00 00 00 00");
        Answer("01 36 00");
        Answer("00", OADDefines.OAD_IMAGE_NOTIFY_CHARACTERISTIC);
        Answer("12 00 00 00 00 00");
        Answer("12 0E 02 00 00 00");
        Answer("04 00");
        Assert.Equal((DeviceFlashState.Idle, OADClientState.Ready), (process.FlashState, device.OADClient!.State));
        Assert.All(LoggedErrors.Take(), static error => Assert.Contains("a fault of the app", error.Text));
    }

    [Fact]
    public void A_device_is_asked_for_its_boot_mode_and_the_transfer_begins_once()
    {
        Start(UpdateStartMode.ViaRequestEnterBootMode);
        Assert.Equal((0, true), (TransfersBegun, figure.Heard[^1] is MessageFirmwareBootMode));
        HandClock.Advance(1);
        figure.Send(new MessageHubAction(0, HubAction.WILL_GO_INTO_BOOT_MODE));
        HandClock.Advance(0.1);
        Assert.Equal((1, true), (TransfersBegun, device.IsBootLoader));
        figure.Send(new MessageHubAction(0, HubAction.WILL_GO_INTO_BOOT_MODE));
        HandClock.Advance(3);
        Assert.Equal(1, TransfersBegun);
        device.Disconnect();
        HandClock.Advance(0.1);
        Assert.False(device.IsBootLoader); // the device runs its firmware again, and can be found
    }

    [Fact]
    public void Without_an_answer_the_transfer_begins_after_a_moment()
    {
        Start(UpdateStartMode.ViaRequestEnterBootMode);
        HandClock.Advance(1.4);
        Assert.Equal(0, TransfersBegun);
        HandClock.Advance(0.2);
        Assert.Equal(1, TransfersBegun);
        figure.Send(new MessageHubAction(0, HubAction.WILL_GO_INTO_BOOT_MODE));
        HandClock.Advance(0.1);
        Assert.Equal(1, TransfersBegun);
    }

    [Fact]
    public void A_stopped_upgrade_says_so_once()
    {
        var process = Start(UpdateStartMode.ViaRequestEnterBootMode);
        HandClock.Advance(0.5);
        heard.Clear();
        process.StopProcess();
        process.StopProcess();
        HandClock.Advance(3);
        Assert.Equal(["205 Flashing of OAD device failed with: ImageTransferCancelled", "Idle"], heard);
        Assert.Equal(0, TransfersBegun);
    }

    [Fact]
    public void Firmware_is_known_by_its_pattern()
    {
        var image = new byte[300];
        Assert.Equal(ImageDataType.Assetpack, KindOf(image));
        FirmwarePattern.CopyTo(image.AsMemory(PatternOffset));
        Assert.Equal(ImageDataType.Firmware, KindOf(image));
        Assert.Equal(ImageDataType.Assetpack, KindOf(image.AsSpan(0, PatternOffset + FirmwarePattern.Length - 1)));
        Assert.Equal(ImageDataType.Assetpack, KindOf(image.AsSpan(0, 20)));
    }

    [Fact]
    public void A_device_that_has_just_gone_is_not_waited_for()
    {
        device.Disconnect();
        HandClock.Advance(0.1);
        Start(UpdateStartMode.ViaDirectOADMode);
        Assert.Equal(["200 Flashing of OAD device failed with: PeripheralNotConnected", "Idle"], heard[^2..]);
    }
}
