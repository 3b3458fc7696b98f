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

/// <summary>The steps of a figure's update over all restarts, and the current position.</summary>
public sealed class DeviceFlashStepProvider
{
    private readonly IMoskLogger logger = new MoskLogger<DeviceFlashStepProvider>();
    private int currentStepIndex;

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

    public IReadOnlyList<FlashingPayload> FlashingPayloads { get; private set; } = [];
    public int FlashStepsCount => FlashingPayloads.Sum(static payload => payload.FlashSteps.Count);

    /// <summary>The index of the current payload; equal to the number of payloads when all are sent.</summary>
    public int CurrentPayloadIndex { get; private set; }
    public string? ConnectedFigureId { get; private set; }

    /// <summary>Whether the app itself is sending images. Images from other senders on the same device manager are ignored.</summary>
    internal bool IsFollowing { get; set; }

    /// <summary>Returns whether the backup firmware has already been installed.</summary>
    public bool IsFlashingAfterBackup() =>
        CurrentPayloadIndex >= 1 && FlashingPayloads[0].FlashSteps[0].FlashStepType == FlashStepType.BackupFirmware;

    /// <summary>Returns to the first step. Called whenever an update ends.</summary>
    public void ResetPosition() => (CurrentPayloadIndex, currentStepIndex) = (0, 0);

    public void InitializeFlashSteps(FigureFlashContainer container)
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

        FlashingPayloads = (container.HasWrongBackupFirmware, hasFirmware, hasPack || packFollows) switch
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
        ResetPosition();
    }

    private static float SizeOf(string path) => Packaged.File(path) is { } file ? new FileInfo(file).Length : -1;

    private InvalidOperationException CannotPlan()
    {
        const string message = "Cannot determine Flashing configuration.";
        logger.Error(message);
        return new(message);
    }

    private void FollowTransfer(DeviceFlashState state)
    {
        if (!IsFollowing || CurrentPayloadIndex >= FlashingPayloads.Count) return;
        var steps = FlashingPayloads[CurrentPayloadIndex].FlashSteps;
        if (state == DeviceFlashState.Flashing) OnFlashStepUpdated?.Invoke(steps[currentStepIndex].FlashStepType);
        else if (state == DeviceFlashState.FlashingCompleted && ++currentStepIndex == steps.Count)
        {
            CurrentPayloadIndex = CurrentPayloadIndex + 1;
            currentStepIndex = 0;
        }
    }
}
