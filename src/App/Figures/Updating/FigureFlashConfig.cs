using App.Toys;
using DeviceSdk.Devices;
using DeviceSdk.Messages;

namespace App.Figures.Updating;

/// <summary>The firmware that is included in the app. All figures use the same image.</summary>
public sealed record FigureFlashConfig
{
    public string FirmwarePath { get; init; } = "firmware/figures-5-1-7-0.bin";

    /// <summary>The firmware from which every later version can be installed.</summary>
    public string BackupFirmwarePath { get; init; } = "firmware/figures-5-1-0-0.bin";
    public ZEKORevision MinimumFirmwareRevisionForAssetPackUpgrades { get; init; } = new(5, 1, 0, 0);
    public ZEKORevision LatestFirmwareRevision { get; init; } = new(5, 1, 7, 0);
    public ZEKORevision BackupFirmwareRevision { get; init; } = new(5, 1, 0, 0);
}

/// <summary>A figure that needs an update, with the actions for accepting and declining it.</summary>
/// <param name="AssetPackNeedsUpdateAfterFirmware">Whether the figure's firmware is too old to install the new asset pack now.</param>
/// <param name="HasWrongBackupFirmware">Whether the figure gets the backup firmware now, and the latest one after its restart.</param>
/// <param name="StartFlashFigure">Starts the update; has no effect if the figure has disconnected.</param>
/// <param name="CancelFlashFigure">
/// Declines the update. The parameter tells whether the figure is disconnected; a figure that was only to be restored stays
/// connected.
/// </param>
public sealed record FigureFlashContainer(IFigureModel FigureToFlash, FigureFlashConfig FigureFlashConfig,
    bool AssetPackNeedsUpdateAfterFirmware, bool HasWrongBackupFirmware, Action StartFlashFigure, Action<bool> CancelFlashFigure)
{
    /// <summary>Whether current software is installed again, rather than a newer one.</summary>
    public bool IsRestoration { get; } = FigureToFlash.DeviceFlashingProcess.ShouldRestore;

    public bool ReadyForAssetPackUpgradeAfterBackupFirmwareUpgrade =>
        FigureFlashConfig.BackupFirmwareRevision >= FigureFlashConfig.MinimumFirmwareRevisionForAssetPackUpgrades;
}

public sealed class FlashingException(FlashErrorCode flashErrorCode, string flashErrorMessage) : Exception
{
    public FlashErrorCode FlashErrorCode { get; } = flashErrorCode;
    public string FlashErrorMessage { get; } = flashErrorMessage;
}
