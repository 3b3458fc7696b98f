using Engine.Time;

namespace Foundation.Timing;

/// <summary>
/// Repeats some work until it succeeds or is cancelled. The next attempt follows a failure at once: pauses are the
/// work's own business. Only work that fails before it has begun waits for the next frame, or it would hold this one for
/// good.
/// </summary>
public sealed class PromiseLoop<T>(Func<Promise<T>> loopBody)
{
    // One promise for all attempts: a search of hours must not leave a chain behind that settles link by link.
    private readonly Promise<T> outcome = new();
    private bool isCancelled;

    /// <summary>A cancelled loop still takes the value of the running attempt.</summary>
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
