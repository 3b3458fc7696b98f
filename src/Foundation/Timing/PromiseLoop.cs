using Engine.Time;

namespace Foundation.Timing;

/// <summary>
/// Repeats some work until it succeeds or is cancelled. The next attempt follows a failure at once: pauses are the
/// work's own business.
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
        try { loopBody().Then(outcome.Resolve).Catch(_ => Attempt()); }
        catch (Exception error) { outcome.Reject(error); }
    }
}
