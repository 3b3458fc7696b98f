using System.Collections;
using Engine.Time;

namespace Engine.Tests.Time;

public sealed class LoopTests : IDisposable
{
    private readonly EngineRun run = EngineRun.StartByHand();
    public void Dispose() => run.Dispose();

    [Fact]
    public void Waits_end_at_the_first_frame_that_reaches_them()
    {
        var log = new List<string>();
        IEnumerator Steps()
        {
            log.Add($"start {Clock.Frame}");
            yield return null;
            log.Add($"next {Clock.Frame}");
            yield return Wait.Seconds(0.5);
            log.Add($"half {Clock.Frame}");
            yield return Wait.EndOfFrame;
            log.Add($"end {Clock.Frame} {Loop.Current}");
            yield return Wait.EndOfFrame;
            log.Add($"end {Clock.Frame} {Loop.Current}");
        }
        var routine = Routine.Start(Steps());
        HandClock.Advance(1);
        Assert.Equal(["start 0", "next 1", "half 31", "end 31 EndOfFrame", "end 32 EndOfFrame"], log);
        Assert.False(routine.IsRunning);
    }

    [Fact]
    public void Stopping_a_routine_also_stops_the_inner_steps_that_it_waits_for()
    {
        var log = new List<string>();
        Routine? selfish = null;
        IEnumerator Outer()
        {
            yield return Inner("inner");
            log.Add("never");
        }
        IEnumerator Inner(string name)
        {
            try
            {
                while (true)
                {
                    log.Add(name);
                    yield return null;
                }
            }
            finally { log.Add("ended"); }
        }
        IEnumerator StopsItself()
        {
            yield return null;
            selfish!.Stop();
            log.Add("last step");
            yield return Inner("never");
        }
        IEnumerator WaitsFor(Routine other)
        {
            yield return other;
        }

        var outer = Routine.Start(Outer());
        HandClock.Advance(HandClock.FrameTime);
        outer.Stop();
        selfish = Routine.Start(StopsItself());
        HandClock.Advance(3 * HandClock.FrameTime);
        Assert.Equal(["inner", "inner", "ended", "last step"], log);

        // A routine that was started separately goes on when a routine that waits for it is stopped.
        var own = Routine.Start(Inner("own"));
        Routine.Start(WaitsFor(own)).Stop();
        Assert.True(own.IsRunning);
    }

    /// <summary>A page change waits for the one before it, and is kept for the next one.</summary>
    [Fact]
    public void A_routine_that_has_ended_keeps_nothing_in_memory()
    {
        var (kept, earlier) = RunOneAfterTheOther();
        GC.Collect();
        Assert.Equal((false, false), (kept.IsRunning, earlier.IsAlive));

        static (Routine Last, WeakReference First) RunOneAfterTheOther()
        {
            var first = Routine.Start(After(null));
            var last = Routine.Start(After(first));
            HandClock.Advance(1);
            return (last, new(first));
        }

        static IEnumerator After(Routine? before)
        {
            yield return null;
            if (before is { IsRunning: true }) yield return before;
        }
    }

    [Fact]
    public void A_routine_whose_condition_fails_still_cleans_up()
    {
        var isClean = false;
        Routine.Start(Steps());
        HandClock.Advance(1);
        Assert.True(isClean);
        Assert.Single(LoggedErrors.Take());

        IEnumerator Steps()
        {
            try { yield return Wait.Until(static () => throw new InvalidOperationException("The condition fails.")); }
            finally { isClean = true; }
        }
    }

    [Fact]
    public async Task Awaiting_resumes_on_the_main_thread_also_after_work_elsewhere()
    {
        var done = Work();
        HandClock.AdvanceUntil(() => done.IsCompleted, atMost: 2);
        Assert.True(await done);

        static async Task<bool> Work()
        {
            await Frames.Delay(0.1);
            var here = Loop.IsMainThread;
            using (RealWork.Begin()) await Task.Run(() => Thread.SpinWait(1000));
            return here && Loop.IsMainThread;
        }
    }

    [Fact]
    public void Work_that_ends_after_its_run_counts_in_no_other()
    {
        var (late, waiting) = (RealWork.Begin(), RealWork.WaitForClock());
        run.Dispose();
        using var next = EngineRun.StartByHand();
        waiting.Dispose();
        Assert.False(RealWork.IsRunning);
        using (RealWork.Begin())
        {
            late.Dispose();
            Assert.True(RealWork.IsRunning);
        }
    }

    [Fact]
    public void Posted_work_keeps_its_order_and_never_runs_inside_the_posting_call()
    {
        var log = new List<int>();
        Loop.Post(() =>
        {
            Loop.Post(() => log.Add(3));
            log.Add(1);
        });
        Loop.Post(() => log.Add(2));
        Assert.Empty(log);
        HandClock.Advance(HandClock.FrameTime);
        Assert.Equal([1, 2, 3], log);
    }
}
