using Bridges.Bluetooth;
using DeviceSdk.Hubs;
using DeviceSdk.OverTheAir;
using Engine.Time;
using static DeviceSdk.OverTheAir.OADClientState;

namespace DeviceSdk.Tests.OverTheAir;

public sealed class OADClientTests : DeviceTestBase
{
    private readonly Hub figure = new(67);
    private readonly ZEKODevice device;
    private readonly List<OADClientState> notices = [];
    private readonly List<OADClientProgressValues> progress = [];

    public OADClientTests()
    {
        device = Connected(figure);
        Client.OnProcessStateChanged += (_, state) => notices.Add(state);
        Client.OnProgressUpdated += (_, values) => progress.Add(values);
    }

    private OADClient Client => (OADClient)device.OADClient!;

    /// <summary>An image whose bytes are a tenth of their position, so that its parts can be told apart.</summary>
    private static byte[] Image(int length) => [.. Enumerable.Range(0, length).Select(i => (byte)(i / 10))];

    private void Control(string packet) =>
        figure.Deliver(Hex.Bytes(packet), OADDefines.OAD_SERVICE.ToUpperInvariant(), OADDefines.OAD_CONTROL_CHARACTERISTIC);
    private void Identify(string packet) =>
        figure.Deliver(Hex.Bytes(packet), OADDefines.OAD_SERVICE, OADDefines.OAD_IMAGE_NOTIFY_CHARACTERISTIC);
    private void Ask(int block, int status = 0) => Control($"12 {status:X2} {block:X2} 00 00 00");

    /// <summary>All packets written since the last call.</summary>
    private string[] Written()
    {
        string[] written = [.. figure.Packets];
        figure.Packets.Clear();
        return written;
    }

    private void Begin(int length, ImageDataType type = ImageDataType.Firmware, string blockSize = "0E 00")
    {
        Client.StartOAD(new OADImageReader(Image(length)), type);
        Control("10 AA BB CC DD");
        Control($"01 {blockSize}");
        Identify("00");
        Written();
    }

    [Fact]
    public void A_device_gets_an_image_block_by_block_and_listeners_hear_of_each_step()
    {
        Client.StartOAD(new OADImageReader(Image(64)), ImageDataType.Firmware);
        Assert.Equal(["10"], Written());
        Control("10 AA BB CC DD");
        Assert.Equal(0xAABBCCDD, Client.OADDeviceID);
        Assert.Equal(["01"], Written());
        Control("01 1C 00"); // 28 bytes, 24 of them of the image
        // The packet holds the image bytes 0 to 7, 12, 13, 16 to 19, 24 to 27 and 32 to 35.
        Assert.Equal(["00 00 00 00 00 00 00 00 01 01 01 01 01 01 02 02 02 02 03 03 03 03"], Written());
        Identify("00");
        Assert.Equal(["03"], Written());
        Ask(0);
        Ask(2);
        Ask(2);
        Assert.Equal(1, Client.RepeatCounter);
        Assert.Equal(
            [
                "00 00 00 00 " + Hex.Text(Image(64)[..24]),
                "02 00 00 00 " + Hex.Text(Image(64)[48..]), // the rest of the image
                "02 00 00 00 " + Hex.Text(Image(64)[48..]),
            ], Written());
        Assert.Empty(notices); // listeners are never notified inside the calls of the radio
        HandClock.Advance(HandClock.FrameTime);
        Assert.Equal((2u, 48u, 64u, 75f),
            (progress[^1].TotalBlocks, progress[^1].CurrentByte, progress[^1].TotalBytes, progress[^1].PercentProgress));
        Ask(3, status: 14);
        Assert.Equal(["04"], Written());
        Control("04 00");
        figure.Connectivity = DeviceConnectionState.Disconnected;
        HandClock.Advance(HandClock.FrameTime);
        Assert.Equal(
            [
                GetDeviceTypeResponseReceived, BlockSizeRequestSent, GotBlockSizeResponse, HeaderSent, OADProcessStartCommandSent,
                ImageTransfer,
                ImageTransferOK, CompleteFeedbackOK, OADCompleteIncludingDisconnect,
            ], notices);
    }

    [Fact]
    public void After_an_asset_pack_the_device_is_told_to_leave_the_download_mode()
    {
        Begin(20, ImageDataType.Assetpack);
        Ask(0);
        Ask(1);
        Written();
        Ask(2, status: 14);
        Assert.Equal(["04", "05"], Written());
        Control("04"); // an incomplete answer: the client keeps waiting
        Control("04 00");
        HandClock.Advance(HandClock.FrameTime);
        Assert.Equal([ImageTransferOK, CompleteFeedbackOK], notices[^2..]);
    }

    public static TheoryData<string, OADClientState> Failures => new()
    {
        { "block size 4", ImageTransferFailed },
        { "header", HeaderFailed },
        { "unknown header status", HeaderFailed },
        { "block status", ImageTransferFailed },
        { "block behind the image", ImageTransferFailed },
        { "block whose place overflows", ImageTransferFailed },
        { "start", CompleteFeedbackFailed },
        { "link", DisconnectedDuringDownload },
    };

    [Theory]
    [MemberData(nameof(Failures))]
    public void A_failed_transfer_ends_and_a_new_one_can_begin(string failure, OADClientState end)
    {
        using var log = new HeardLog();
        Client.StartOAD(new OADImageReader(Image(100)), ImageDataType.Firmware);
        Control("10 00 00 00 00");
        Control(failure == "block size 4" ? "01 04 00" : "01 0E 00");
        Identify(failure switch { "header" => "0B", "unknown header status" => "63", _ => "00" });
        switch (failure)
        {
            case "block status": Ask(0, status: 2); break;
            case "block behind the image": Ask(10); break;
            case "block whose place overflows": Control("12 00 9A 99 99 19"); break; // times 10 this number exceeds 32 bits by 4
            case "start":
                Ask(10, status: 14);
                Control("04 02");
                break;
            case "link": figure.Connectivity = DeviceConnectionState.Disconnected; break;
        }
        HandClock.Advance(HandClock.FrameTime);
        Assert.Equal(end, notices[^1]);
        Assert.Contains(log.Texts, line =>
            line.StartsWith("Peripheral ") || line.StartsWith("Image transfer failed") || line.StartsWith("Download to peripheral"));

        Written();
        Ask(0); // requests after the failure are not answered
        Assert.Empty(Written());
        Begin(20);
        Ask(0);
        Assert.Single(Written());
    }

    [Fact]
    public void A_cancelled_transfer_is_not_brought_back_by_late_answers()
    {
        Client.StartOAD(new OADImageReader(Image(100)), ImageDataType.Firmware);
        Client.CancelOAD();
        Assert.Equal(["10", "05"], Written());
        Control("10 AA BB CC DD");
        Control("01 0E 00");
        Identify("00");
        Ask(0);
        Control("04 00");
        HandClock.Advance(HandClock.FrameTime);
        Assert.Empty(Written());
        Assert.Equal([ImageTransferCancelled], notices);
    }

    [Fact]
    public void Where_devices_ask_twice_a_block_that_has_left_is_not_sent_for_the_second_request()
    {
        Client.ToggleReducedTransmissionOfDuplicatePackages = true;
        Begin(100);
        Ask(0);
        Ask(0); // the block is still being sent
        Assert.Single(Written());
        HandClock.Advance(HandClock.FrameTime);
        Ask(0);
        Assert.Empty(Written());
        Ask(0); // asked for twice after the block was sent: it must have got lost
        Assert.Single(Written());
        HandClock.Advance(HandClock.FrameTime);

        Begin(100); // the next image has blocks with the same numbers
        Ask(0);
        Assert.Single(Written());
    }

    [Fact]
    public void Foreign_or_incomplete_packets_change_nothing()
    {
        Client.StartOAD(new OADImageReader(Image(100)), ImageDataType.Firmware);
        figure.Deliver(Hex.Bytes("10 00 00 00 00"), "other", OADDefines.OAD_CONTROL_CHARACTERISTIC);
        figure.Deliver(Hex.Bytes("10 00 00 00 00"), OADDefines.OAD_SERVICE, OADDefines.OAD_STATUS_CHARACTERISTIC);
        figure.Deliver([], OADDefines.OAD_SERVICE, OADDefines.OAD_CONTROL_CHARACTERISTIC);
        foreach (var cut in (string[])["10 00 00", "01 0E", "12 00 00", "04"]) Control(cut);
        Assert.Equal(GetDeviceTypeCommandSent, Client.State);
    }
}
