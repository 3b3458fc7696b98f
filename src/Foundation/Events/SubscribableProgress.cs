namespace Foundation.Events;

/// <summary>Hands each report on to whoever listens, on the reporting thread.</summary>
public sealed class SubscribableProgress<T> : IProgress<T>
{
    public event Action<T>? OnReport;

    public void Report(T currentProgress) => OnReport?.Invoke(currentProgress);

    /// <summary>Drops everybody's subscriptions, not only the caller's.</summary>
    public void ClearSubscribers() => OnReport = null;
}
