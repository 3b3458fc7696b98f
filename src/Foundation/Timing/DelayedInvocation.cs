using Engine.Time;
using Foundation.Logging;

namespace Foundation.Timing;

/// <summary>A delayed call; starting another one cancels it.</summary>
public interface IDelayedInvocation
{
    void Start(int durationInSeconds, Action? callbackMethod);

    /// <summary>Cancels the call; the wait itself counts as running until its time has passed.</summary>
    void Cancel();

    /// <summary>Restarts the wait with its full duration.</summary>
    void Restart();

    bool IsRunning();
}

public sealed class DelayedInvocation : IDelayedInvocation
{
    private DelayedInvocationAction? delayedAction;

    public void Start(int durationInSeconds, Action? callbackMethod)
    {
        delayedAction?.Cancel();
        delayedAction = new(durationInSeconds, callbackMethod);
        delayedAction.Run().Unawaited();
    }

    public void Cancel() => delayedAction?.Cancel();
    public void Restart() => delayedAction?.Restart();
    public bool IsRunning() => delayedAction is { IsRunning: true };

    private sealed class DelayedInvocationAction(int delay, Action? method)
    {
        private readonly IMoskLogger logger = new MoskLogger<DelayedInvocation>();
        // Not the time of day, which changes when the user sets the clock.
        private double startTime = Clock.RealNow;
        private bool isCancelled;

        public bool IsRunning { get; private set; } = true;
        private double Elapsed => Clock.RealNow - startTime;

        public async Task Run()
        {
            logger.Verbose($"Waiting for {delay}.", "WaitForSecondsAsync");
            await Frames.Until(() => Elapsed >= delay);
            IsRunning = false;
            logger.Verbose($"Done waiting! Waited {Elapsed} seconds. Callback method was {(isCancelled ? "NOT " : "")}invoked.",
                "WaitForSecondsAsync");
            if (!isCancelled) method?.Invoke();
        }

        public void Cancel()
        {
            isCancelled = true;
            logger.Verbose($"Delayed invocation is cancelled with {delay - Elapsed} time left on the timer.");
        }

        public void Restart() => startTime = Clock.RealNow;
    }
}
