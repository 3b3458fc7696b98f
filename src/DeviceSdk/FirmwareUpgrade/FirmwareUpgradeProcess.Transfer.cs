using System.Collections;
using DeviceSdk.BootloaderMessages;
using Engine.Time;
using static DeviceSdk.Devices.DeviceFlashState;
using static DeviceSdk.Devices.FlashErrorCode;

namespace DeviceSdk.FirmwareUpgrade;

// The dialogue with the flash loader: it is asked for its data, erases, takes the image, and reports what it has got.
public sealed partial class FirmwareUpgradeProcess : UpstreamMessage_Visitor<Void>
{
    public const double GET_INFO_PATIENCE_SECONDS = 5;
    public const double ERASE_PATIENCE_SECONDS = 20;
    public const double INITIATE_PATIENCE_SECONDS = 10;

    /// <summary>Seconds without a sent packet after which the transfer counts as stalled.</summary>
    public const double PROGRESS_PATIENCE_SECONDS = 25;
    private const double RESPONSE_CHECK_PERIOD_SECONDS = 0.005;
    public const int MAX_DATA_PAYLOAD_SIZE = 14;

    private const int PercentAhead = 2;

    // The last reply of each kind.
    private GetInfoResp? getInfoResponse;
    private EraseFlashResp? eraseFlashResponse;
    private InitiateLoaderResp? initiateLoaderResponse;
    private ProgramFlashDone? programFlashResponse;

    private double progressDeadline;
    private int lastPctFeedbackReceived;

    private IEnumerator SendImage()
    {
        FlashState = Flashing;
        var transferStartTime = Clock.UtcNow;
        yield return DoSendImage();
        log.Info($"Firmware upgrade transfer duration: {(Clock.UtcNow - transferStartTime).TotalMilliseconds:F0}ms");
        FlashState = FlashingCompleted;
    }

    private IEnumerator DoSendImage()
    {
        var loader = flashLoaderDevice!;
        var image = PadFirmware(firmwareData);
        var checksum = CalculateChecksum(image);
        loader.OnPacketSent += DidSendPacket;
        loader.OnReceivedMessage += DidReceiveMessage;
        OnFlashProgressPercentageUpdated?.Invoke(this, 0);

        getInfoResponse = null;
        loader.SendMessage(new GetInfoReq());
        yield return Reply(GET_INFO_PATIENCE_SECONDS, () => getInfoResponse is not null, "Timeout (getting system info)");
        var startingAddress = getInfoResponse!.flashStartAddress;
        CheckTarget(getInfoResponse, image.Length);

        eraseFlashResponse = null;
        loader.SendMessage(new EraseFlashReq());
        yield return Reply(ERASE_PATIENCE_SECONDS, () => eraseFlashResponse is not null, "Timeout (clearing flash memory)");
        if (eraseFlashResponse!.errorCode is not 0 and var eraseError) throw Failure($"Could not clear memory (error code: {eraseError})");

        initiateLoaderResponse = null;
        loader.SendMessage(new InitiateLoaderReq((uint)image.Length));
        yield return Reply(INITIATE_PATIENCE_SECONDS, () => initiateLoaderResponse is not null, "Timeout (initiating loader)");
        if (initiateLoaderResponse!.errorCode is not 0 and var loaderError)
            throw Failure($"Could not initiate loader (error code: {loaderError})");

        var mayUseHardAck = loader.SendStrategyForDevice != Bridges.Bluetooth.SendStrategy.NoAck;
        loader.FirmwareTransferStarted();
        programFlashResponse = null;
        lastPctFeedbackReceived = -1;
        var lastPercentSent = 0;
        for (var offset = 0; offset < image.Length;)
        {
            var end = Math.Min(offset + MAX_DATA_PAYLOAD_SIZE, image.Length);
            var percentage = (int)(end * 100L / image.Length);
            // Keeps the queue short without ever letting it run empty.
            if (percentage > lastPctFeedbackReceived + PercentAhead) yield return null;
            var isNewPercent = percentage > lastPercentSent;
            if (isNewPercent) lastPercentSent = percentage;
            loader.SendMessage(new ProgramFlashData(startingAddress + (uint)offset, image[offset..end]),
                isNewPercent ? percentage : -1, useSoftAck: end < image.Length || !mayUseHardAck);
            offset = end;
        }

        MoveDeadline();
        log.Info($"Transfer initiated ({image.Length} bytes)");
        yield return Await(101 * PROGRESS_PATIENCE_SECONDS, () => programFlashResponse is not null || Clock.Running > progressDeadline,
            General, "Timeout transferring firmware");
        log.Debug("Transfer complete - checking result");
        CheckResult(programFlashResponse, image.Length, checksum);
        log.Info("Transfer completed succesfully :-)");
    }

    private void CheckTarget(GetInfoResp info, int length)
    {
        var (start, end) = (info.flashStartAddress, info.flashEndAddress);
        log.Debug($"Firmware starting address: 0x{start:X8}");
        if (start == 0) throw Failure($"Bad starting address: 0x{start:X8}");
        var size = (long)end - start + 1;
        if (size < length) throw Failure($"Firmware image does not fit into available address range (which has size {(uint)size})");
        if (Devices.DeviceType.Of(info.systemTypeID) != imageType) throw Failure("The firmware image is not appropriate for this device.");
    }

    private static void CheckResult(ProgramFlashDone? result, int length, byte checksum)
    {
        if (result is null) throw Failure("Progress is too slow. Aborting.");
        if (result.byteCount != length)
        {
            log.Error($"Transfer failed - wrong byte count. Actual: {result.byteCount}; expected: {length}");
            throw Failure("Transfer failed :-( (wrong byte count)");
        }
        if (result.checkSum == checksum) return;
        log.Error($"Transfer failed - wrong checksum. Actual: {result.checkSum}; expected: {checksum}");
        throw Failure("Transfer failed :-( (checksum error)");
    }

    /// <summary>Flash memory is written in pairs of bytes.</summary>
    private static byte[] PadFirmware(byte[] image) => image.Length % 2 == 0 ? image : [.. image, 0xFF];

    private static byte CalculateChecksum(byte[] image)
    {
        byte checksum = 0xFF;
        foreach (var part in image) checksum ^= part;
        return checksum;
    }

    private static IEnumerator Reply(double patience, Func<bool> condition, string message) =>
        Await(patience, condition, General, message, RESPONSE_CHECK_PERIOD_SECONDS);

    private static FlashingException Failure(string message) => new(General, message);

    private void MoveDeadline() => progressDeadline = Clock.Running + PROGRESS_PATIENCE_SECONDS;

    private void StopListening()
    {
        if (flashLoaderDevice is null) return;
        flashLoaderDevice.OnPacketSent -= DidSendPacket;
        flashLoaderDevice.OnReceivedMessage -= DidReceiveMessage;
    }

    /// <summary>Called when the first packet of a new percent has left.</summary>
    private void DidSendPacket(int percentage)
    {
        if (percentage < 0) return;
        MoveDeadline();
        if (percentage < lastPctFeedbackReceived) return;
        OnFlashProgressPercentageUpdated?.Invoke(this, percentage);
        lastPctFeedbackReceived = percentage;
    }

    private void DidReceiveMessage(UpstreamMessage message) => message.visitWith(this, default(Void));

    void UpstreamMessage_Visitor<Void>.handle_GetInfoResp(GetInfoResp message, Void arg)
    {
        getInfoResponse = message;
        log.Debug($"Bootloader flash address range: {message.flashStartAddress:X8}-{message.flashEndAddress:X8}");
        log.Debug($"Bootloader system type: {message.systemTypeID:X2}");
        log.Info($"Bootloader flash loader version: {message.flashLoaderVersion}");
    }

    void UpstreamMessage_Visitor<Void>.handle_EraseFlashResp(EraseFlashResp message, Void arg) => eraseFlashResponse = message;
    void UpstreamMessage_Visitor<Void>.handle_InitiateLoaderResp(InitiateLoaderResp message, Void arg) => initiateLoaderResponse = message;
    void UpstreamMessage_Visitor<Void>.handle_ProgramFlashDone(ProgramFlashDone message, Void arg) => programFlashResponse = message;
    void UpstreamMessage_Visitor<Void>.handle_GetChecksumResp(GetChecksumResp message, Void arg) { }
    void UpstreamMessage_Visitor<Void>.handle_GetFlashStateResp(GetFlashStateResp message, Void arg) { }
}
