namespace Engine.Time;

/// <summary>Promises that resolve after a time, counted by whoever calls <see cref="Update"/>.</summary>
public sealed class PromiseTimer
{
    private readonly List<Waiting> waits = [];

    /// <summary>Resolves in the first update by which the times since this call add up to these seconds.</summary>
    public Promise WaitFor(double seconds)
    {
        var wait = new Waiting(new Promise(), seconds);
        waits.Add(wait);
        return wait.Promise;
    }

    public void Update(double passed)
    {
        var count = waits.Count; // what a callback asks for counts from the next update on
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
