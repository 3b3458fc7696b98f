namespace Foundation.Timing;

public static class TaskExtensions
{
    /// <summary>
    /// Tells on the calling thread how the task ended, in one of two calls; neither comes once the token has fired.
    /// </summary>
    public static void ResultWithCallback<T>(this Task<T> task, Action<T>? onComplete, Action<Exception>? onFail, CancellationToken cancellationToken = default) =>
        task.ContinueWith(done =>
        {
            if (done.IsCanceled) onFail?.Invoke(new OperationCanceledException());
            else if (done.Exception is { } error) onFail?.Invoke(error);
            else onComplete?.Invoke(done.Result);
        }, cancellationToken, TaskContinuationOptions.None, TaskScheduler.FromCurrentSynchronizationContext());
}
