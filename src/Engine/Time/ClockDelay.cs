namespace Engine.Time;

public static class ClockDelay
{
    /// <summary>Waits by the clock that drives the program, for code that runs beside the main thread.</summary>
    /// <param name="setsWorkAside">
    /// For code that somebody waits for: its work does not count from the moment the wait begins to the moment the time is
    /// over. Any sooner or later, and the clock would run ahead of it.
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
