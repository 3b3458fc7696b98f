/*
 * Measures the processor time of the running loop with 500 objects that have no components added.
 * A routine waits a second, notes the processor time and frame number, and ends the loop five
 * seconds later; Run then works out the differences.
 */
using System.Diagnostics;
using Engine;
using Engine.Objects;
using Engine.Time;

namespace Benchmarks.Engine;

/// <summary>The loop's share of one core while nothing happens, at 60 frames a second.</summary>
internal sealed class StillFrames : IBenchmark
{
    public void Run()
    {
        using var run = EngineRun.Start();
        for (var i = 0; i < 500; i++) _ = new SceneObject("still");
        var (cpu, frames) = (TimeSpan.Zero, 0L);
        Routine.Start(Steps());
        run.Play();
        // The 5 is the routine's second wait in seconds, so the two must change together. The
        // limit allows 0.02 × 5 = 0.1 s of work, summed over all threads.
        var used = (Process.GetCurrentProcess().TotalProcessorTime - cpu).TotalSeconds / 5;
        Limits.Check(used <= 0.02, $"  {(Clock.Frame - frames) / 5} still frames a second take {used:P1} of a core (at most 2 %)");

        System.Collections.IEnumerator Steps()
        {
            yield return Wait.RealSeconds(1); // until everything is compiled
            (cpu, frames) = (Process.GetCurrentProcess().TotalProcessorTime, Clock.Frame);
            yield return Wait.RealSeconds(5);
            Loop.Quit();
        }
    }
}
