namespace Foundation.Events;

/// <summary>Passes each report to all subscribers, on the reporting thread.</summary>
public sealed class SubscribableProgress<T> : IProgress<T>
{
    public event Action<T>? OnReport;

    /// <summary>The last reported value, for listeners that come later.</summary>
    public T? Current { get; private set; }

    public void Report(T currentProgress)
    {
        Current = currentProgress;
        OnReport?.Invoke(currentProgress);
    }

    /// <summary>Removes all subscriptions, not only the caller's.</summary>
    public void ClearSubscribers() => OnReport = null;
}
