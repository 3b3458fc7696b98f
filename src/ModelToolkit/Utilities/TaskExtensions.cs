namespace ModelToolkit.Utilities;

public static class TaskExtensions
{
    /// <summary>Waits for the task until the token fires. The task itself runs on: give it the token too if it should stop.</summary>
    public static async Task<T> WithCancellation<T>(this Task<T> task, CancellationToken cancellationToken, Action? onCancel = null)
    {
        var cancelled = new TaskCompletionSource();
        using (cancellationToken.Register(() => cancelled.TrySetResult()))
            if (await Task.WhenAny(task, cancelled.Task) == task) return await task;
        onCancel?.Invoke();
        throw new OperationCanceledException(cancellationToken);
    }
}
