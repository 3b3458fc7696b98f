using System.Runtime.ExceptionServices;

namespace Engine.Time;

/// <summary>Awaitable frames and app time; everything resumes on the main thread.</summary>
public static class Frames
{
    public static Task Next(CancellationToken cancel = default) => Wait(null, cancel);
    public static Task End(CancellationToken cancel = default) => Wait(Time.Wait.EndOfFrame, cancel);

    /// <summary>Waits until the condition holds; throws if the condition does.</summary>
    public static async Task Until(Func<bool> condition, CancellationToken cancel = default)
    {
        if (condition()) return;
        ExceptionDispatchInfo? failure = null;
        await Wait(Time.Wait.Until(() =>
        {
            try { return condition(); }
            catch (Exception error)
            {
                failure = ExceptionDispatchInfo.Capture(error);
                return true;
            }
        }), cancel);
        failure?.Throw();
    }

    public static Task Delay(double seconds, CancellationToken cancel = default) => Wait(Time.Wait.Seconds(seconds), cancel);
    public static Task RealDelay(double seconds, CancellationToken cancel = default) => Wait(Time.Wait.RealSeconds(seconds), cancel);

    private static Task Wait(Wait? wait, CancellationToken cancel)
    {
        if (cancel.IsCancellationRequested) return Task.FromCanceled(cancel);
        var done = new TaskCompletionSource();
        var routine = Routine.Start(Steps());
        if (cancel.CanBeCanceled)
        {
            var registration = cancel.Register(() =>
            {
                if (done.TrySetCanceled(cancel)) Loop.Post(routine.Stop);
            });
            done.Task.ContinueWith(_ => registration.Dispose(), TaskScheduler.Default);
        }
        return done.Task;

        System.Collections.IEnumerator Steps()
        {
            yield return wait;
            done.TrySetResult();
        }
    }
}

public static class Tasks
{
    /// <summary>Lets a task run without awaiting it; an exception is logged instead of lost.</summary>
    public static async void Unawaited(this Task task)
    {
        try { await task.ConfigureAwait(false); }
        catch (OperationCanceledException) { }
        catch (Exception error) { EngineLog.Error(error, null); }
    }
}
