using System.Collections;
using Engine;
using Engine.Time;

namespace Foundation.Timing;

/// <summary>The shared promise timer, which counts frame time.</summary>
public static class PromiseTimerAccessor
{
    private static PromiseTimer promiseTimer = new();
    private static Routine? timer;

    static PromiseTimerAccessor() => StaticState.Cleared += static () => (promiseTimer, timer) = (new(), null);

    public static Promise WaitFor(double duration)
    {
        if (timer is not { IsRunning: true })
        {
            promiseTimer = new();
            timer = Routine.Start(Update());
        }
        return promiseTimer.WaitFor(duration);
    }

    /// <summary>
    /// Calls <paramref name="rejectHandle"/> after the duration in any case. Pass the reject method of a promise, which has no effect once
    /// the promise has settled.
    /// </summary>
    public static void Timeout(double duration, Action<Exception> rejectHandle, string? timeoutMessage = null)
    {
        var message = string.IsNullOrEmpty(timeoutMessage) ? "Promise timed out" : timeoutMessage;
        WaitFor(duration).Then(() => rejectHandle(new TimeoutException(message)));
    }

    private static IEnumerator Update()
    {
        while (true)
        {
            promiseTimer.Update(Clock.Delta);
            yield return null;
        }
    }
}
