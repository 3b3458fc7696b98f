using DeviceSdk.FirmwareUpgrade;
using DeviceSdk.Manager;
using Engine.Content;
using Foundation.Logging;

namespace App.Figures.Updating;

public enum FlashStepType { BackupFirmware = 0, Firmware = 1, AssetPack = 2 }

/// <param name="BinarySize">In bytes; -1 if the file is missing.</param>
public sealed record FlashStepData(FlashStepType FlashStepType, float BinarySize);

/// <summary>What is sent during one connection: after it the figure restarts.</summary>
public sealed record FlashingPayload(params IReadOnlyList<FlashStepData> FlashSteps);

/// <summary>The plan of a figure's update, over all restarts, and how far it has come.</summary>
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

    /// <summary>A step is being sent.</summary>
    public event Action<FlashStepType>? OnFlashStepUpdated;

    /// <summary>Some figure has connected; comes outside updates, too.</summary>
    public event Action? OnFlashStepsFinished;

    public IReadOnlyList<FlashingPayload> FlashingPayloads { get; private set; } = [];
    public int FlashStepsCount => FlashingPayloads.Sum(static payload => payload.FlashSteps.Count);

    /// <summary>The number of payloads when all are done.</summary>
    public int CurrentPayloadIndex { get; private set; }
    public string? ConnectedFigureId { get; private set; }

    /// <summary>Others send images through the same device manager; only the app's own count.</summary>
    internal bool IsFollowing { get; set; }

    /// <summary>The figure has its backup firmware already.</summary>
    public bool IsFlashingAfterBackup() => CurrentPayloadIndex >= 1 && FlashingPayloads[0].FlashSteps[0].FlashStepType == FlashStepType.BackupFirmware;

    /// <summary>Whichever way an update ends, the next one begins anew.</summary>
    public void ResetPosition() => (CurrentPayloadIndex, currentStepIndex) = (0, 0);

    public void InitializeFlashSteps(FigureFlashContainer container)
    {
        var process = container.FigureToFlash.DeviceFlashingProcess;
        FlashStepData backup = new(FlashStepType.BackupFirmware, SizeOf(container.FigureFlashConfig.BackupFirmwarePath)),
            firmware = new(FlashStepType.Firmware, SizeOf(container.FigureFlashConfig.FirmwarePath)),
            assetPack = new(FlashStepType.AssetPack, SizeOf(container.FigureToFlash.FigureConstants.AssetPackPath));
        var (hasFirmware, hasPack, packFollows) = (process.HasFirmwarePayload, process.HasAssetPackPayload, container.AssetPackNeedsUpdateAfterFirmware);
        logger.Info($"The figure requires:{(container.HasWrongBackupFirmware ? " Backup firmware update and " : "")}{(hasFirmware ? "Firmware update" : "")}{(hasPack ? " and AssetPack update" : "")}");
        if (packFollows) logger.Info("Asset pack may need an update after this firmware update.");

        FlashingPayloads = (container.HasWrongBackupFirmware, hasFirmware, hasPack || packFollows) switch
        {
            (true, true, true) when packFollows && container.ReadyForAssetPackUpgradeAfterBackupFirmwareUpgrade => [new(backup), new(assetPack, firmware)],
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
        else if (state == DeviceFlashState.FlashingCompleted && ++currentStepIndex == steps.Count) (CurrentPayloadIndex, currentStepIndex) = (CurrentPayloadIndex + 1, 0);
    }
}
