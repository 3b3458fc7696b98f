using System.Diagnostics;
using Engine;
using Engine.Time;

namespace Benchmarks.Engine;

/// <summary>
/// Questions and answers between a worker thread and the main thread while it plays 60 frames a second, one after the
/// other, against two threads that do nothing else.
/// </summary>
internal sealed class Exchanges : IBenchmark
{
    private const int Count = 5000;

    public void Run()
    {
        var bare = Measure.Milliseconds(BareExchanges);

        var times = new List<double>();
        var frames = new List<long>();
        using (var run = EngineRun.Start())
        {
            // Half of each frame's time goes into its work.
            Loop.Every(Phase.Draw, () =>
            {
                var start = Stopwatch.GetTimestamp();
                while (Stopwatch.GetElapsedTime(start).TotalMilliseconds < 8) { }
            });
            var worker = new Thread(() =>
            {
                using var answered = new SemaphoreSlim(0);
                for (var i = 0; i < 5; i++)
                {
                    var (start, frame) = (Stopwatch.GetTimestamp(), Clock.Frame);
                    for (var n = 0; n < Count; n++)
                    {
                        Loop.Post(() => answered.Release());
                        answered.Wait();
                    }
                    times.Add(Stopwatch.GetElapsedTime(start).TotalMilliseconds);
                    frames.Add((long)((Clock.Frame - frame) * 1000 / times[^1]));
                }
                Loop.Quit();
            });
            worker.Start();
            run.Play();
            worker.Join();
        }
        times.Sort();
        frames.Sort();
        Console.WriteLine($"  {Count / bare * 1000:0} exchanges a second between two bare threads, {Count / times[2] * 1000:0} with the main thread (at least 5,000), {frames[2]} frames a second");
    }

    private static void BareExchanges()
    {
        using var asked = new SemaphoreSlim(0);
        using var answered = new SemaphoreSlim(0);
        var other = new Thread(() =>
        {
            for (var n = 0; n < Count; n++)
            {
                asked.Wait();
                answered.Release();
            }
        });
        other.Start();
        for (var n = 0; n < Count; n++)
        {
            asked.Release();
            answered.Wait();
        }
        other.Join();
    }
}
