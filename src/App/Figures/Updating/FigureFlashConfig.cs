using DeviceSdk.Devices;
using DeviceSdk.FirmwareUpgrade;

namespace App.Figures.Updating;

/// <summary>The firmware that comes with the app. One image serves all figures.</summary>
public sealed record FigureFlashConfig
{
    public string FirmwarePath { get; init; } = "firmware/figures-5-1-7-0.bin";

    /// <summary>From it every later firmware can be reached.</summary>
    public string BackupFirmwarePath { get; init; } = "firmware/figures-5-1-0-0.bin";
    public ZEKORevision MinimumFirmwareRevisionForAssetPackUpgrades { get; init; } = new(5, 1, 0, 0);
    public ZEKORevision LatestFirmwareRevision { get; init; } = new(5, 1, 7, 0);
    public ZEKORevision BackupFirmwareRevision { get; init; } = new(5, 1, 0, 0);
}

/// <summary>A figure that needs an update, and the two answers to it.</summary>
/// <param name="AssetPackNeedsUpdateAfterFirmware">Its firmware is too old to take the new pack now.</param>
/// <param name="HasWrongBackupFirmware">It is older than the backup firmware.</param>
/// <param name="StartFlashFigure">Does nothing if the figure is gone.</param>
/// <param name="CancelFlashFigure">Says whether the figure is to be disconnected; one that is only restored stays.</param>
public sealed record FigureFlashContainer(IFigureModel FigureToFlash, FigureFlashConfig FigureFlashConfig,
    bool AssetPackNeedsUpdateAfterFirmware, bool HasWrongBackupFirmware, Action StartFlashFigure, Action<bool> CancelFlashFigure)
{
    public bool ReadyForAssetPackUpgradeAfterBackupFirmwareUpgrade =>
        FigureFlashConfig.BackupFirmwareRevision >= FigureFlashConfig.MinimumFirmwareRevisionForAssetPackUpgrades;
}

public sealed class FlashingException(FlashErrorCode flashErrorCode, string flashErrorMessage) : Exception
{
    public FlashErrorCode FlashErrorCode { get; } = flashErrorCode;
    public string FlashErrorMessage { get; } = flashErrorMessage;
}
