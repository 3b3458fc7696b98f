using Engine.Time;

namespace Foundation.Timing;

/// <summary>
/// Repeats some work until it succeeds or is cancelled. After a failure the next attempt starts at once; the work itself must provide
/// pauses. Only if the work fails within the call that starts it does the next attempt wait for the next frame, or the loop would never
/// leave this one.
/// </summary>
public sealed class PromiseLoop<T>(Func<Promise<T>> loopBody)
{
    // All attempts share one promise: a search of several hours must not build a chain of promises.
    private readonly Promise<T> outcome = new();
    private bool isCancelled;

    /// <summary>Starts the loop. If it is cancelled, it still takes the value of the running attempt.</summary>
    public Promise<T> Start(out Action cancelHandle)
    {
        cancelHandle = () => isCancelled = true;
        Attempt();
        return outcome;
    }

    private void Attempt()
    {
        if (isCancelled)
        {
            outcome.Reject(new OperationCanceledException("Loop cancelled"));
            return;
        }
        var isBeginning = true;
        try { loopBody().Then(outcome.Resolve).Catch(_ => Retry()); }
        catch (Exception error) { outcome.Reject(error); }
        isBeginning = false;

        void Retry()
        {
            if (isBeginning) Loop.Next(Phase.EachFrame, Attempt);
            else Attempt();
        }
    }
}
