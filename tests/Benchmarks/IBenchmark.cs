namespace Benchmarks;

/// <summary>A measurement of its own, found by type. It prints what it measures against what.</summary>
public interface IBenchmark
{
    void Run();
}

internal static class Measure
{
    /// <summary>The middle of several runs in milliseconds, after one that does not count; nor does what is done between them.</summary>
    public static double Milliseconds(Action action, int runs = 7, Action? between = null)
    {
        action();
        between?.Invoke();
        var times = new double[runs];
        for (var i = 0; i < runs; i++)
        {
            var start = System.Diagnostics.Stopwatch.GetTimestamp();
            action();
            times[i] = System.Diagnostics.Stopwatch.GetElapsedTime(start).TotalMilliseconds;
            between?.Invoke();
        }
        Array.Sort(times);
        return times[runs / 2];
    }
}
