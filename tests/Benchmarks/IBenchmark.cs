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
            times[i] = Once(action);
            between?.Invoke();
        }
        return Middle(times);
    }

    /// <summary>The same for two that take turns, so that whatever else the machine does slows both.</summary>
    /// <param name="between">Done before each turn of the second.</param>
    public static (double First, double Second) InTurns(Action first, Action second, int runs, Action between)
    {
        var (ones, others) = (new double[runs], new double[runs]);
        for (var i = -1; i < runs; i++)
        {
            var one = Once(first);
            between();
            var other = Once(second);
            if (i >= 0) (ones[i], others[i]) = (one, other);
        }
        return (Middle(ones), Middle(others));
    }

    private static double Once(Action action)
    {
        var start = System.Diagnostics.Stopwatch.GetTimestamp();
        action();
        return System.Diagnostics.Stopwatch.GetElapsedTime(start).TotalMilliseconds;
    }

    private static double Middle(double[] times)
    {
        Array.Sort(times);
        return times[times.Length / 2];
    }
}
