namespace Engine.Time;

public static class ClockDelay
{
    /// <summary>Waits by the clock that drives the program, for code that runs beside the main thread.</summary>
    public static async Task Pass(TimeSpan time, CancellationToken cancel = default)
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
            over.TrySetResult();
        });
        await over.Task.ConfigureAwait(false);
    }
}
