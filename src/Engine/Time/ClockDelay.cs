namespace Engine.Time;

public static class ClockDelay
{
    /// <summary>Waits by the program's clock, for code that runs off the main thread.</summary>
    /// <param name="setsWorkAside">
    /// Set it if the main thread waits for the result of the calling code. The hand-driven clock then does not wait for that code during
    /// the delay, and waits for it again as soon as the time has passed. If the two moments did not match exactly, the clock would run
    /// ahead.
    /// </param>
    public static async Task Pass(TimeSpan time, CancellationToken cancel = default, bool setsWorkAside = false)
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
            using var aside = setsWorkAside ? RealWork.WaitForClock() : null;
            await using var givenUp = cancel.Register(() => aside?.Dispose());
            await Frames.RealDelay(time.TotalSeconds);
            aside?.Dispose();
            over.TrySetResult();
        });
        await over.Task.ConfigureAwait(false);
    }
}
