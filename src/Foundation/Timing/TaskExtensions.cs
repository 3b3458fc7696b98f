namespace Foundation.Timing;

public static class TaskExtensions
{
    /// <summary>
    /// Reports the task's end on the calling thread, with one of two callbacks; neither is called once the token has been cancelled.
    /// </summary>
    public static void ResultWithCallback<T>(this Task<T> task, Action<T>? onComplete, Action<Exception>? onFail,
        CancellationToken cancellationToken = default) =>
        task.ContinueWith(done =>
        {
            if (done.IsCanceled) onFail?.Invoke(new OperationCanceledException());
            else if (done.Exception is { } error) onFail?.Invoke(error);
            else onComplete?.Invoke(done.Result);
        }, cancellationToken, TaskContinuationOptions.None, TaskScheduler.FromCurrentSynchronizationContext());
}
