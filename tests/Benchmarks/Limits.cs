using Engine;
using Engine.Time;

namespace Benchmarks;

/// <summary>Prints results that have a limit, and lists those that missed it at the end of the run.</summary>
internal static class Limits
{
    private static readonly List<string> missed = [];

    /// <param name="result">The line to print; it also tells the limit.</param>
    public static void Check(bool isKept, string result)
    {
        Console.WriteLine(result);
        if (!isKept) missed.Add(result.Trim());
    }

    /// <summary>Runs a benchmark. One that fails does not keep the others from running.</summary>
    public static void Run(IBenchmark benchmark)
    {
        var name = benchmark.GetType().Name;
        Console.WriteLine(name);
        var before = missed.Count;
        GC.Collect(); // what earlier ones have left does not count for this one
        EngineLog.Reported += EndOnException;
        try { benchmark.Run(); }
        catch (Exception error) { Fail($"{error.GetType().Name}: {error.Message}"); }
        finally { EngineLog.Reported -= EndOnException; }
        for (var i = before; i < missed.Count; i++) missed[i] = $"{name}: {missed[i]}";
    }

    public static void Summarise()
    {
        Console.WriteLine(missed.Count == 0 ? "\nAll limits were kept." : $"\n{missed.Count} missed their limit:");
        foreach (var result in missed) Console.WriteLine("  " + result);
    }

    /// <summary>The engine only logs an exception of a frame: the benchmark would wait for ever for what should have followed.</summary>
    private static void EndOnException(LogEntry entry)
    {
        if (entry.Kind == LogKind.Error) Console.Error.WriteLine(entry.Text);
        if (entry.Kind != LogKind.Exception) return;
        Fail(entry.Text);
        Loop.Quit();
    }

    private static void Fail(string why) => Check(isKept: false, $"  It has failed: {why}");
}
