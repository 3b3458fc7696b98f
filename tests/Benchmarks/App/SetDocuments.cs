using App.Sets;
using Engine.Content;

namespace Benchmarks.App;

/// <summary>Reading the documents of all sets, as the program does once when it starts.</summary>
internal sealed class SetDocuments : IBenchmark
{
    public void Run()
    {
        var start = System.Diagnostics.Stopwatch.GetTimestamp();
        var count = new MoskContentDataStore().LoadAll().Count;
        var first = System.Diagnostics.Stopwatch.GetElapsedTime(start).TotalMilliseconds;
        var again = Measure.Milliseconds(() => new MoskContentDataStore().LoadAll(), between: Packaged.Forget);
        Limits.Check(again <= 100,
            $"  {count} records: {again:0.0} ms (at most 100); " +
                $"{first:0} ms while the runtime still compiles, which happens beside the loading bar");
    }
}
