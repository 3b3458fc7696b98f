using Engine.Time;

namespace LocalServices.Hosting;

public static class ServiceClock
{
    /// <summary>
    /// Waits by the app's clock. A hand-driven one stands still while a web call is under way, so that call does not
    /// count while its answer waits for time to pass.
    /// </summary>
    public static async Task Delay(double seconds, CancellationToken cancel = default)
    {
        if (!Clock.IsHandDriven)
        {
            await Task.Delay(TimeSpan.FromSeconds(seconds), cancel);
            return;
        }
        using var passing = RealWork.WaitForClock();
        var over = new TaskCompletionSource(TaskCreationOptions.RunContinuationsAsynchronously);
        await using var stop = cancel.Register(() => over.TrySetCanceled(cancel));
        Loop.Post(async () =>
        {
            await Frames.RealDelay(seconds);
            over.TrySetResult();
        });
        await over.Task;
    }
}
