using System.Collections;
using App.Data.UserData;
using App.Figures.Connecting;
using App.Toys;
using DeviceSdk.Devices;
using DeviceSdk.FirmwareUpgrade;
using DeviceSdk.Hubs;
using DeviceSdk.Messages;
using Engine.Time;
using Foundation.Logging;
using Foundation.Timing;

namespace App.Figures.Updating;

/// <summary>Sends all images to a figure one after the other, and searches for the figure after its restart.</summary>
internal sealed class FlashingState
{
    /// <summary>The time that the figure needs to unpack an image.</summary>
    private const double SecondsAfterImage = 10.5;
    private const double SecondsUntilSearch = 8, SecondsOfSearch = 10;
    private const double LongestSilence = 30;

    /// <summary>The range of firmware versions that request the same block repeatedly.</summary>
    private static readonly ZEKORevision firstRepeating = new(5, 0, 0, 0), firstPatient = new(5, 1, 5, 0);

    private readonly IMoskLogger logger = new MoskLogger<FlashingState>();
    private readonly StateHandler states;
    private readonly IConnectionStateManager connections;
    private readonly IZEKODeviceManager deviceManager;
    private readonly FigureRoom figures;
    private readonly Action<Promise> onFlashingStarted;
    private Promise flashing = Promise.Resolved();

    public FlashingState(StateHandler states, IConnectionStateManager connections, IZEKODeviceManager deviceManager,
        FigureRoom figures, Action<Promise> onFlashingStarted)
    {
        this.states = states;
        this.connections = connections;
        this.deviceManager = deviceManager;
        this.figures = figures;
        this.onFlashingStarted = onFlashingStarted;
        states.Configure(State.FlashingDevice).SubstateOf(State.EnsuringDeviceVersions)
            // Only the figure's restart needs a search; until then, none may break off the transfer.
            .InternalTransitionIf(Command.Activate, _ => !flashing.IsPending, () => states.TryFire(Command.AwaitPermissions))
            .OnEntryFrom(StateHandler.With<IFigureModel>(Command.FlashDevice), Begin);
    }

    private void Begin(IFigureModel figure)
    {
        logger.Info("FlashingState.OnEntry");
        var isHere = states.Here();
        connections.DisconnectOtherDevices(figure);
        OADFirmwareUpgradeProcess.UpdateMode = OADFirmwareUpgradeProcess.UpdateStartMode.ViaRequestEnterBootMode;
        var process = figure.DeviceFlashingProcess;
        if (process.ShouldRestore) figures.BeginRestoration(figure.DeviceID);
        flashing = Promise.OneByOne(process.Payloads.Select(payload => new Func<Promise>(() => FlashPayload(figure, payload))));
        onFlashingStarted(flashing);
        flashing.Then(() =>
        {
            logger.Info("Full flashing sequence completed");
            // A figure with old firmware gets that first; its restoration continues with the asset pack at the next connection.
            if (process.HasAssetPackPayload) figures.EndRestoration(figure.DeviceID);
            if (process.NeedsManualReboot) (figure.Device as ZEKODevice)?.RequestReboot();
            PromiseTimerAccessor.WaitFor(SecondsUntilSearch).Then(() =>
            {
                // Searches for this figure only, even if another one is nearer. Bluetooth may have been turned off in the meantime.
                if (isHere() || connections.CurrentState is State.AwaitingPermissions or State.Scanning)
                    connections.ConnectToDevice(figure.DeviceID, this, SecondsOfSearch);
            });
        }).Catch(_ =>
        {
            // The screens are notified of the failure first. Without this command, no further search would be possible.
            Loop.Next(Phase.EachFrame, () =>
            {
                if (isHere()) states.TryFire(Command.Cancel);
            });
        });
    }

    private Promise FlashPayload(IFigureModel figure, Payload payload)
    {
        logger.Info($"Flashing {payload.Type}");
        var device = figure.Device;
        if ((device as AbstractZEKODevice)?.OADClient is { } client)
            client.ToggleReducedTransmissionOfDuplicatePackages = AsksTwice(device);
        var sent = new Promise();
        Routine? watch = null;
        var (lastPercentage, lastNews) = (0, Clock.Now);
        deviceManager.OnDeviceFlashStateUpdated += StateUpdated;
        deviceManager.OnFlashProgressPercentageUpdated += ProgressUpdated;
        deviceManager.OnDeviceFlashFailed += Failed;
        watch = Routine.Start(WatchForSilence());
        deviceManager.FlashFirmware(device.DeviceID, FlashCompletionAction.AdvertiseAndAutoConnect, payload.Content, device.SystemType,
            device.SystemDeviceNumber, onCompletion: null);
        return sent.Finally(() =>
        {
            watch?.Stop();
            deviceManager.OnDeviceFlashStateUpdated -= StateUpdated;
            deviceManager.OnFlashProgressPercentageUpdated -= ProgressUpdated;
            deviceManager.OnDeviceFlashFailed -= Failed;
        });

        void StateUpdated(DeviceFlashState state)
        {
            logger.Info($"New flashing state {state}");
            lastNews = Clock.Now;
            if (state != DeviceFlashState.FlashingCompleted) return;
            watch?.Stop();
            PromiseTimerAccessor.WaitFor(SecondsAfterImage).Then(() =>
            {
                logger.Info("Flashing component completed");
                sent.Resolve();
            });
        }

        void ProgressUpdated(float percentage)
        {
            var whole = (int)MathF.Floor(percentage);
            if (whole <= lastPercentage) return;
            logger.Info($"Flashing progress: {whole}");
            (lastPercentage, lastNews) = (whole, Clock.Now);
            sent.ReportProgress(percentage / 100);
        }

        void Failed(FlashErrorCode code, string message)
        {
            logger.Error($"Flashing failed: Error code: {code}, message: {message}");
            sent.Reject(new FlashingException(code, message));
        }

        // A figure may stop responding although it is still connected.
        IEnumerator WatchForSilence()
        {
            while (Clock.Now - lastNews < LongestSilence) yield return null;
            Failed(FlashErrorCode.DisconnectedDuringDownload, "The figure has fallen silent");
            deviceManager.StopFirmwareUpgradeProcess();
        }
    }

    private static bool AsksTwice(IZEKODevice device) =>
        device.DeviceInfo?.FirmwareRevision is { } firmware && firmware >= firstRepeating && !(firmware >= firstPatient);
}
