/*
 * Compares what a log call costs when its level is switched off, for three ways of logging, and
 * what an event with ten listeners costs. Each case is a loop of ten million calls that Print runs
 * once for its allocations and then hands to Measure for its time.
 */
using Foundation.Events;
using Foundation.Logging;

namespace Benchmarks.Foundation;

/// <summary>The cost of log calls without listeners, and of events with some.</summary>
internal sealed class LogBenchmark : IBenchmark
{
    private const int Calls = 10_000_000;

    public void Run()
    {
        LogManager.RootLevel = LogLevel.OFF;
        var log = LogManager.GetLogger<LogBenchmark>();
        IMoskLogger app = new MoskLogger<LogBenchmark>();
        // The volatile read keeps the compiler from removing the loop, which is the baseline for
        // the others.
        Print("an empty loop", () => { for (var i = 0; i < Calls; i++) Volatile.Read(ref i); });
        Print("suppressed, class logger", () => { for (var i = 0; i < Calls; i++) log.Debug($"packet {i} of {Calls}"); });
        Print("suppressed, app logger", () => { for (var i = 0; i < Calls; i++) app.Debug($"packet {i} of {Calls}"); });
        Print("suppressed, category", () =>
        {
            for (var i = 0; i < Calls; i++) ZEKOLogger.LogDebug("Some.Category", $"packet {i} of {Calls}");
        });

        var raised = new Event<int>();
        var sum = 0L;
        for (var i = 0; i < 10; i++) raised.Subscribe(value => sum += value);
        Print("event with ten listeners", () => { for (var i = 0; i < Calls; i++) raised.Publish(i); });
    }

    private static void Print(string what, Action work)
    {
        var before = GC.GetAllocatedBytesForCurrentThread();
        work();
        var bytes = GC.GetAllocatedBytesForCurrentThread() - before;
        // A millisecond is 1e6 ns: 50 ms for 10,000,000 calls print as 5.00 ns.
        Console.WriteLine($"  {what,-26} {Measure.Milliseconds(work) * 1e6 / Calls,6:0.00} ns a call, {(double)bytes / Calls:0.##} bytes");
    }
}
