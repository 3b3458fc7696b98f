namespace Engine.Time;

public static class ClockDelay
{
    /// <summary>
    /// Waits by the clock that drives the program, for code that runs beside the main thread. What the caller has set
    /// aside meanwhile counts again in the moment the time is over, or the clock would run on before it gets to work.
    /// </summary>
    public static async Task Pass(TimeSpan time, CancellationToken cancel = default, RealWork.Count? setAside = null)
    {
        if (!Clock.IsHandDriven)
        {
            await Task.Delay(time, cancel).ConfigureAwait(false);
            return;
        }
        var over = new TaskCompletionSource(TaskCreationOptions.RunContinuationsAsynchronously);
        await using var stop = cancel.Register(() => over.TrySetCanceled(cancel)).ConfigureAwait(false);
        Loop.Post(async () =>
        {
            await Frames.RealDelay(time.TotalSeconds);
            setAside?.Dispose();
            over.TrySetResult();
        });
        await over.Task.ConfigureAwait(false);
    }
}
