using App.Counts;
using App.Figures.Connecting;
using App.Toys;
using Engine.Time;
using Foundation.Logging;
using Foundation.Timing;

namespace App.Figures.Updating;

/// <summary>Provides the progress of a figure's update for the screens, from the first image to the last reconnection.</summary>
public interface IDeviceFlashManager
{
    /// <summary>Raised when all images for this connection have been sent and the figure restarts.</summary>
    event Action? OnReconnectAttempt;

    /// <summary>Raised with the progress of the current connection's images, from 0 to 1.</summary>
    event Action<float>? OnUpdateProgress;
    event Action<FlashingException>? OnFigureUpdateFailed;

    /// <summary>Raised when the figure has not reconnected in time.</summary>
    event Action? CancelAutoConnectHandle;

    /// <summary>Raised when the figure has reconnected and is up to date.</summary>
    event Action? OnFigureUpdated;

    /// <summary>Starts the update. Returns false if no update is running afterwards, because the figure has disconnected.</summary>
    bool AttemptFlash();
}

public sealed class DeviceFlashManager : IDeviceFlashManager
{
    public const double ReconnectTimeoutPeriod = 30;

    private readonly IMoskLogger logger = new MoskLogger<DeviceFlashManager>();
    private readonly IFigureModelManager figureModelManager;
    private readonly DeviceFlashStepProvider steps;
    private FigureFlashContainer? container;
    private FigureAnalyticsData? figureFrom;
    private Promise? homecoming;
    private double began, took;
    private bool isFlashing;

    public DeviceFlashManager(IConnectionStateManager connectionStateManager, IFigureModelManager figureModelManager,
        DeviceFlashStepProvider steps)
    {
        (this.figureModelManager, this.steps) = (figureModelManager, steps);
        connectionStateManager.OnFlashingStarted += UpdateFlashingProgress;
        connectionStateManager.OnFlashingRequired += required =>
        {
            container = required;
            homecoming?.Resolve(); // the figure is back and needs further images
        };
        connectionStateManager.OnFigureConnected += FigureConnected;
        steps.OnFlashStepsFinished += ReportUpdate;
    }

    public event Action? OnReconnectAttempt;
    public event Action<float>? OnUpdateProgress;
    public event Action<FlashingException>? OnFigureUpdateFailed;
    public event Action? CancelAutoConnectHandle;
    public event Action? OnFigureUpdated;

    private bool IsUnderWay => isFlashing || homecoming is { IsPending: true };

    public bool AttemptFlash()
    {
        if (IsUnderWay || container is null) return IsUnderWay;
        if (steps.CurrentPayloadIndex == 0) (figureFrom, began) = (container.FigureToFlash.ForAnalytics(), Clock.Now);
        container.StartFlashFigure();
        return isFlashing;
    }

    private void UpdateFlashingProgress(Promise flashing)
    {
        isFlashing = steps.IsFollowing = true;
        flashing.OnProgress(done => OnUpdateProgress?.Invoke(done));
        flashing.Then(() =>
        {
            End();
            WaitForReturn();
        }).Catch(error =>
        {
            End();
            figureFrom = null;
            OnFigureUpdateFailed?.Invoke(error as FlashingException
                ?? new(DeviceSdk.Devices.FlashErrorCode.General, error.Message));
        });

        void End() => isFlashing = steps.IsFollowing = false;
    }

    private void WaitForReturn()
    {
        took = Clock.Now - began; // the figure may come back the next day
        OnReconnectAttempt?.Invoke();
        var back = homecoming = new();
        PromiseTimerAccessor.Timeout(ReconnectTimeoutPeriod, back.Reject);
        back.Catch(_ =>
        {
            logger.Warning("The figure did not come back after its update.");
            CancelAutoConnectHandle?.Invoke();
        });
    }

    /// <summary>Called only for figures that need no further update.</summary>
    private void FigureConnected(IFigureModel figure)
    {
        if (homecoming is not { IsPending: true } || figure.DeviceID != container?.FigureToFlash.DeviceID) return;
        homecoming.Resolve();
        OnFigureUpdated?.Invoke();
    }

    /// <summary>Reports the finished update once, when the figure is connected again.</summary>
    private void ReportUpdate()
    {
        if (figureFrom is null || isFlashing || homecoming is { IsPending: true }) return;
        if (figureModelManager.FigureModels.FirstOrDefault(figure =>
            figure.DeviceID == steps.ConnectedFigureId && figure.DeviceID == container?.FigureToFlash.DeviceID) is not { } updated) return;
        AnalyticsEventBus.FigureFlashedEvent.Publish(new(figureFrom, updated.ForAnalytics(), (int)took));
        figureFrom = null;
    }
}
