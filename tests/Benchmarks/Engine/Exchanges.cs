/*
 * Counts how many questions a worker thread gets answered in a second by the main thread while
 * that plays frames, and by a bare thread for comparison. The worker posts an action to the loop
 * and waits on a semaphore that the action releases, so only one question is open at a time. After
 * the last run it ends the loop, and the medians are printed.
 */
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
    /// <summary>
    /// Odd, so that the sorted counts have a middle one: index 5 / 2 = 2.
    /// </summary>
    private const int Runs = 5;

    public void Run()
    {
        // Measured before the engine starts, so that its frames don't take time from the two
        // threads.
        var bare = Bare();
        var (counts, frames) = (new long[Runs], new long[Runs]);
        using (var run = EngineRun.Start())
        {
            // Half of each frame's time goes into its work.
            Loop.Every(Phase.Draw, () =>
            {
                // Spins instead of sleeping, which keeps the main thread busy for 8 of the 16.7 ms
                // of a frame.
                var start = Stopwatch.GetTimestamp();
                while (Stopwatch.GetElapsedTime(start).TotalMilliseconds < 8) { }
            });
            var worker = new Thread(() =>
            {
                using var answered = new SemaphoreSlim(0);
                for (var i = 0; i < Runs; i++)
                {
                    var frame = Clock.Frame;
                    counts[i] = InOneSecond(() =>
                    {
                        Loop.Post(() => answered.Release());
                        answered.Wait();
                    });
                    frames[i] = Clock.Frame - frame;
                }
                // Play returns only after this, so the worker has to ask for it.
                Loop.Quit();
            });
            worker.Start();
            run.Play();
            // After the join all counts are written and can be sorted.
            worker.Join();
        }
        Array.Sort(counts);
        Array.Sort(frames);
        // One answer a frame would give only 60 a second; 5,000 need about 83 in each frame.
        Limits.Check(counts[Runs / 2] >= 5000,
            $"  {bare} exchanges a second between two bare threads, {counts[Runs / 2]} with the main thread (at least 5,000), " +
                $"{frames[Runs / 2]} frames a second");
    }

    private static long Bare()
    {
        using var asked = new SemaphoreSlim(0);
        using var answered = new SemaphoreSlim(0);
        var isOver = false;
        var other = new Thread(() =>
        {
            while (true)
            {
                asked.Wait();
                // Looked at after each wake-up, as the last release is no question but the sign to
                // end.
                if (Volatile.Read(ref isOver)) return;
                answered.Release();
            }
        });
        other.Start();
        var count = InOneSecond(() =>
        {
            asked.Release();
            answered.Wait();
        });
        // The flag is set before the release that wakes the other thread; the other way round it
        // could miss the flag, wait again and leave Join hanging.
        Volatile.Write(ref isOver, true);
        asked.Release();
        other.Join();
        return count;
    }

    /// <summary>
    /// Counts whole exchanges. The clock is read before each one, so the last may end a little
    /// after the second.
    /// </summary>
    private static long InOneSecond(Action exchange)
    {
        var (start, count) = (Stopwatch.GetTimestamp(), 0L);
        for (; Stopwatch.GetElapsedTime(start).TotalSeconds < 1; count++) exchange();
        return count;
    }
}
