using App.Toys;
using DeviceSdk.Devices;
using Engine.Content;
using Foundation.Logging;

namespace App.Figures.Updating;

public enum FlashStepType { BackupFirmware = 0, Firmware = 1, AssetPack = 2 }

/// <param name="BinarySize">The size in bytes; -1 if the file is missing.</param>
public sealed record FlashStepData(FlashStepType FlashStepType, float BinarySize);

/// <summary>The steps of one connection, after which the figure restarts.</summary>
public sealed record FlashingPayload(params IReadOnlyList<FlashStepData> FlashSteps);

/// <summary>Plans the steps of a figure's update over all restarts, and follows them.</summary>
public sealed class DeviceFlashStepProvider
{
    private readonly IMoskLogger logger = new MoskLogger<DeviceFlashStepProvider>();

    public DeviceFlashStepProvider(IZEKODeviceManager deviceManager, IFigureModelManager figureModelManager)
    {
        deviceManager.OnDeviceFlashStateUpdated += FollowTransfer;
        figureModelManager.ConnectedSubscription.Subscribe((id, state) =>
        {
            if (!state.IsConnected) return;
            ConnectedFigureId = id;
            OnFlashStepsFinished?.Invoke();
        });
    }

    /// <summary>Raised when a step begins.</summary>
    public event Action<FlashStepType>? OnFlashStepUpdated;

    /// <summary>Raised when any figure has connected, even without an update.</summary>
    public event Action? OnFlashStepsFinished;

    /// <summary>The last update that a figure has asked for; null if none has since the program started.</summary>
    public FigureUpdate? Update { get; private set; }
    public IReadOnlyList<FlashingPayload> FlashingPayloads => Update?.Payloads ?? [];
    public int FlashStepsCount => Update?.StepCount ?? 0;

    /// <inheritdoc cref="FigureUpdate.PayloadIndex"/>
    public int CurrentPayloadIndex => Update?.PayloadIndex ?? 0;
    public string? ConnectedFigureId { get; private set; }

    /// <inheritdoc cref="FigureUpdate.IsAfterBackup"/>
    public bool IsFlashingAfterBackup() => Update is { IsAfterBackup: true };

    public void InitializeFlashSteps(FigureFlashContainer container) => Update = new(container, Plan(container));

    private IReadOnlyList<FlashingPayload> Plan(FigureFlashContainer container)
    {
        var process = container.FigureToFlash.DeviceFlashingProcess;
        FlashStepData backup = new(FlashStepType.BackupFirmware, SizeOf(container.FigureFlashConfig.BackupFirmwarePath)),
            firmware = new(FlashStepType.Firmware, SizeOf(container.FigureFlashConfig.FirmwarePath)),
            assetPack = new(FlashStepType.AssetPack, SizeOf(container.FigureToFlash.FigureConstants.AssetPackPath));
        var hasFirmware = process.HasFirmwarePayload;
        var hasPack = process.HasAssetPackPayload;
        var packFollows = container.AssetPackNeedsUpdateAfterFirmware;
        logger.Info(
            $"The figure requires:{(container.HasWrongBackupFirmware ? " Backup firmware update and " : "")}"
            + $"{(hasFirmware ? "Firmware update" : "")}{(hasPack ? " and AssetPack update" : "")}");
        if (packFollows) logger.Info("Asset pack may need an update after this firmware update.");

        return (container.HasWrongBackupFirmware, hasFirmware, hasPack || packFollows) switch
        {
            (true, true, true) when packFollows && container.ReadyForAssetPackUpgradeAfterBackupFirmwareUpgrade =>
                [new(backup), new(assetPack, firmware)],
            (true, true, true) => [new(backup), new(firmware), new(assetPack)],
            (true, true, false) => [new(backup), new(firmware)],
            (false, true, true) when packFollows => [new(firmware), new(assetPack)],
            (false, true, true) => [new(assetPack, firmware)],
            (false, true, false) => [new(firmware)],
            (false, false, true) when hasPack => [new(assetPack)],
            _ => throw CannotPlan(),
        };
    }

    private static float SizeOf(string path) => Packaged.File(path) is { } file ? new FileInfo(file).Length : -1;

    private InvalidOperationException CannotPlan()
    {
        const string message = "Cannot determine Flashing configuration.";
        logger.Error(message);
        return new(message);
    }

    /// <summary>Images from other senders on the same device manager are ignored.</summary>
    private void FollowTransfer(DeviceFlashState state)
    {
        if (Update is not { Stage: FigureUpdateStage.Sending } update || update.PayloadIndex == update.Payloads.Count) return;
        if (state == DeviceFlashState.Flashing) OnFlashStepUpdated?.Invoke(update.Step);
        else if (state == DeviceFlashState.FlashingCompleted) update.EndStep();
    }
}
