using Engine.Time;

namespace LocalServices.Hosting;

public static class ServiceClock
{
    /// <summary>
    /// Waits by the app's clock. A hand-driven clock stands still while a web call is under way, so a call whose answer
    /// waits for time to pass does not count as one.
    /// </summary>
    public static Task Delay(double seconds, CancellationToken cancel = default) =>
        ClockDelay.Pass(TimeSpan.FromSeconds(seconds), cancel, setsWorkAside: true);
}
