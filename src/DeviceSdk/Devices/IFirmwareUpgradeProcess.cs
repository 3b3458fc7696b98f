/*
 * Lets a caller start and stop a device's upgrade and follow it through events for state, progress
 * and failure. Each event passes the process itself, so one handler can serve several upgrades.
 */
namespace DeviceSdk.Devices;

/// <summary>One running upgrade of one device.</summary>
public interface IFirmwareUpgradeProcess
{
    event Action<IFirmwareUpgradeProcess, DeviceFlashState>? OnDeviceFlashStateUpdated;
    event Action<IFirmwareUpgradeProcess, FlashErrorCode, string>? OnDeviceFlashFailed;

    /// <summary>0 to 100.</summary>
    event Action<IFirmwareUpgradeProcess, float>? OnFlashProgressPercentageUpdated;

    DeviceFlashState FlashState { get; }
    void StartProcess();
    void StopProcess();
}

/// <summary>
/// No member stands for failure, which has its own event, OnDeviceFlashFailed; a listener that
/// watches states alone would miss it.
/// </summary>
public enum DeviceFlashState
{
    Idle = 0,
    WaitingToConnectToBootLoader = 1,
    ConnectingToBootLoader = 2,
    ConnectedToBootLoader = 3,
    Flashing = 4,
    FlashingCompleted = 5,
    FlashingCompletedWithDisconnect = 6,
    WaitingForNewlyFlashedDeviceToAdvertise = 7,
    ConnectingToNewlyFlashedDevice = 8,
}

/// <summary>What happens after a verified transfer.</summary>
public enum FlashCompletionAction
{
    NotConfigured = 0,
    TurnOff = 1,
    AdvertiseNewImage = 2,
    AdvertiseAndAutoConnect = 3,
}

/// <summary>
/// There is no member for 0, so a default value names no error.
/// </summary>
public enum FlashErrorCode
{
    General = 200,
    TimedOutConnectingToBootLoader = 201,
    TimeOutConnectingToFlashedDevice = 202,
    DisconnectedDuringDownload = 203,
    TransferFailed = 204,
    TransferCancelled = 205,
}
