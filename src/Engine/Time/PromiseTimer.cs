namespace Engine.Time;

/// <summary>Promises that resolve after a time, which is counted by calls of <see cref="Update"/>.</summary>
public sealed class PromiseTimer
{
    private readonly List<Waiting> waits = [];

    /// <summary>Resolves in the first update in which the time since this call has reached <paramref name="seconds"/>.</summary>
    public Promise WaitFor(double seconds)
    {
        var wait = new Waiting(new Promise(), seconds);
        waits.Add(wait);
        return wait.Promise;
    }

    public void Update(double passed)
    {
        var count = waits.Count; // waits added by callbacks count from the next update on
        for (var i = 0; i < count; i++)
        {
            var wait = waits[i];
            wait.Passed += passed;
            if (wait.Passed >= wait.Seconds) wait.Promise.Resolve();
        }
        waits.RemoveAll(static wait => !wait.Promise.IsPending);
    }

    private sealed class Waiting(Promise promise, double seconds)
    {
        public readonly Promise Promise = promise;
        public readonly double Seconds = seconds;
        public double Passed;
    }
}
