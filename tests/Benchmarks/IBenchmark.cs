namespace Benchmarks;

/// <summary>One benchmark, found by its type. It prints its results and what they are compared with.</summary>
public interface IBenchmark
{
    void Run();
}

internal static class Measure
{
    /// <summary>
    /// The median time of several runs in milliseconds, without a first run to warm up and without
    /// <paramref name="between"/>.
    /// </summary>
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

    /// <summary>The median times of two actions that take turns, so that other load on the machine slows both.</summary>
    /// <param name="between">Runs before each turn of <paramref name="second"/>.</param>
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
