using App.Figures.Updating;

/// <summary>A simulated firmware update, whose events are raised by callers.</summary>
internal sealed class SampleFlashing : IDeviceFlashManager
{
    public event Action? OnReconnectAttempt;
    public event Action<float>? OnUpdateProgress;
    public event Action<FlashingException>? OnFigureUpdateFailed;
    public event Action? CancelAutoConnectHandle;
    public event Action? OnFigureUpdated;

    public int Attempts { get; private set; }

    public bool AttemptFlash() => ++Attempts > 0;
    public void Reconnect() => OnReconnectAttempt?.Invoke();
    public void Progress(float part) => OnUpdateProgress?.Invoke(part);
    public void Fail(FlashingException error) => OnFigureUpdateFailed?.Invoke(error);
    public void StayAway() => CancelAutoConnectHandle?.Invoke();
    public void Update() => OnFigureUpdated?.Invoke();
}
