using Engine.Time;

namespace LocalServices.Hosting;

public static class ServiceClock
{
    /// <summary>
    /// Waits by the app's clock. A hand-driven one stands still while a web call is under way, so that call does not
    /// count while its answer waits for time to pass.
    /// </summary>
    public static Task Delay(double seconds, CancellationToken cancel = default) =>
        ClockDelay.Pass(TimeSpan.FromSeconds(seconds), cancel, setsWorkAside: true);
}
