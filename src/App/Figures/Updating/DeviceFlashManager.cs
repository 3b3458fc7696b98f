using App.Counts;
using App.Figures.Connecting;
using App.Toys;
using Engine.Time;
using Foundation.Logging;
using Foundation.Timing;

namespace App.Figures.Updating;

/// <summary>Provides a figure's update for the screens, from the question about it to the last reconnection.</summary>
public interface IDeviceFlashManager
{
    /// <inheritdoc cref="DeviceFlashStepProvider.Update"/>
    FigureUpdate? Update { get; }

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

    public DeviceFlashManager(IConnectionStateManager connectionStateManager, IFigureModelManager figureModelManager,
        DeviceFlashStepProvider steps)
    {
        (this.figureModelManager, this.steps) = (figureModelManager, steps);
        connectionStateManager.OnFlashingRequired += FlashingRequired;
        connectionStateManager.OnStateChanged += EndQuestion;
        connectionStateManager.OnFlashingStarted += Follow;
        connectionStateManager.OnFigureConnected += FigureConnected;
        steps.OnFlashStepsFinished += ReportUpdate;
    }

    public event Action? OnReconnectAttempt;
    public event Action<float>? OnUpdateProgress;
    public event Action<FlashingException>? OnFigureUpdateFailed;
    public event Action? CancelAutoConnectHandle;
    public event Action? OnFigureUpdated;

    public FigureUpdate? Update => steps.Update;

    public bool AttemptFlash()
    {
        if (Update is { IsUnderWay: false } update) update.Question.StartFlashFigure();
        return Update is { IsUnderWay: true };
    }

    private void FlashingRequired(FigureFlashContainer container)
    {
        if (Update is { } update && update.GoesOnWith(container)) update.GoOn(container);
        else steps.InitializeFlashSteps(container);
    }

    /// <summary>A figure waits for its answer in a single state: whatever follows, the question is over.</summary>
    private void EndQuestion(State next)
    {
        if (Update is { Stage: FigureUpdateStage.Asked } update) update.Stage = FigureUpdateStage.Over;
    }

    private void Follow(Promise flashing)
    {
        var update = Update!;
        update.Stage = FigureUpdateStage.Sending;
        if (update.PayloadIndex == 0) (update.Before, update.Began) = (update.Figure.ForAnalytics(), Clock.Now);
        flashing.OnProgress(done => OnUpdateProgress?.Invoke(done));
        flashing.Then(() => WaitForReturn(update)).Catch(error =>
        {
            (update.Stage, update.Before) = (FigureUpdateStage.Over, null);
            OnFigureUpdateFailed?.Invoke(error as FlashingException
                ?? new(DeviceSdk.Devices.FlashErrorCode.General, error.Message));
        });
    }

    private void WaitForReturn(FigureUpdate update)
    {
        var question = update.Question;
        (update.Stage, update.Took) = (FigureUpdateStage.Restarting, Clock.Now - update.Began); // the figure may come back the next day
        OnReconnectAttempt?.Invoke();
        PromiseTimerAccessor.WaitFor(ReconnectTimeoutPeriod).Then(() =>
        {
            if (update.Stage != FigureUpdateStage.Restarting || update.Question != question) return;
            logger.Warning("The figure did not come back after its update.");
            update.Stage = FigureUpdateStage.Over;
            CancelAutoConnectHandle?.Invoke();
        });
    }

    /// <summary>Called only for figures that need no further update.</summary>
    private void FigureConnected(IFigureModel figure)
    {
        if (Update is not { Stage: FigureUpdateStage.Restarting } update || figure.DeviceID != update.Figure.DeviceID) return;
        update.Stage = FigureUpdateStage.Over;
        OnFigureUpdated?.Invoke();
    }

    /// <summary>Reports the finished update once, when the figure is connected again.</summary>
    private void ReportUpdate()
    {
        if (Update is not { IsUnderWay: false, Before: { } before } update || steps.ConnectedFigureId != update.Figure.DeviceID
            || figureModelManager.FigureModels.FirstOrDefault(figure => figure.DeviceID == steps.ConnectedFigureId) is not { } updated) return;
        AnalyticsEventBus.FigureFlashedEvent.Publish(new(before, updated.ForAnalytics(), (int)update.Took));
        update.Before = null;
    }
}
