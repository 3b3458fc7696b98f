using Engine;
using Engine.Objects;

namespace Benchmarks.Engine;

/// <summary>The time that the program's start spends on finding installers and templates.</summary>
internal sealed class FindingTypes : IBenchmark
{
    public void Run()
    {
        var watch = System.Diagnostics.Stopwatch.StartNew();
        var count = HouseTypes.All.Count;
        var found = watch.Elapsed.TotalMilliseconds;
        using var run = EngineRun.StartByHand();
        watch.Restart();
        _ = Templates.Find("nothing");
        Console.WriteLine($"  {count} types in {found:0} ms, the templates among them in {watch.Elapsed.TotalMilliseconds:0} ms");
    }
}
