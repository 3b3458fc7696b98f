using Engine;
using Engine.Time;
using Foundation.Timing;

namespace Foundation.Tests.Timing;

public sealed class TimingTests : IDisposable
{
    private readonly EngineRun run = EngineRun.StartByHand();
    private readonly List<string> calls = [];
    public void Dispose() => run.Dispose();

    [Fact]
    public void Tasks_tell_their_end_on_the_main_thread_and_loops_stop_when_told()
    {
        void Tell(string name, Task<int> task, CancellationToken cancel = default) => task.ResultWithCallback(
            result => calls.Add($"{name} {result} {Loop.IsMainThread}"), error => calls.Add($"{name} {error.GetType().Name}"), cancel);
        Tell("good", Task.FromResult(7));
        Tell("bad", Task.FromException<int>(new IOException()));
        Tell("left", Task.FromCanceled<int>(new(canceled: true)));
        Tell("unheard", new TaskCompletionSource<int>().Task, new(canceled: true));
        HandClock.AdvanceUntil(() => calls.Count == 3);
        Assert.Equal(["bad AggregateException", "good 7 True", "left OperationCanceledException"], calls.Order());

        calls.Clear();
        using var updater = new FrameLoopUpdater();
        updater.StartUpdating(() => calls.Add("never"), Phase.Late);
        updater.StartUpdating(() => calls.Add("late"), Phase.Late);
        HandClock.Advance(0.05);
        updater.StopUpdating();
        HandClock.Advance(0.05);
        Assert.Equal(["late", "late", "late"], calls);
    }

    [Fact]
    public void A_loop_goes_on_after_failures_until_one_attempt_succeeds()
    {
        var attempts = new List<Promise<int>>();
        var loop = new PromiseLoop<int>(() =>
        {
            attempts.Add(new());
            return attempts[^1];
        });
        var outcome = loop.Start(out _);
        for (var i = 0; i < 3; i++) attempts[i].Reject(new IOException());
        Assert.True(outcome.IsPending);
        attempts[3].Resolve(7);
        Assert.Equal((4, 7), (attempts.Count, outcome.Value));
    }

    [Fact]
    public void A_loop_whose_work_fails_at_once_leaves_room_for_everything_else()
    {
        var count = 0;
        var outcome = new PromiseLoop<int>(() => ++count == 10_000
            ? throw new InvalidOperationException("too often")
            : Promise<int>.Rejected(new IOException())).Start(out var cancel);
        HandClock.Advance(0.1);
        Assert.InRange(count, 2, 10);
        cancel();
        HandClock.Advance(0.1);
        Assert.True(outcome.IsRejected);
        Assert.Single(LoggedErrors.Take());
    }

    [Theory, InlineData(true), InlineData(false)]
    public void A_cancelled_loop_still_takes_the_running_attempt(bool succeeds)
    {
        var attempt = new Promise<int>();
        var count = 0;
        var outcome = new PromiseLoop<int>(() =>
        {
            count++;
            return attempt;
        }).Start(out var cancel);
        cancel();
        Assert.True(outcome.IsPending);
        if (succeeds) attempt.Resolve(1);
        else attempt.Reject(new IOException());
        outcome.Catch(error => calls.Add(error.Message));
        Assert.Equal(succeeds ? [] : ["Loop cancelled"], calls);
        Assert.Equal((succeeds, 1), (outcome.IsResolved, count));
    }

    [Fact]
    public void The_shared_timer_serves_every_run_of_the_engine()
    {
        Wait();
        run.Dispose();
        using var next = EngineRun.StartByHand();
        Wait();

        void Wait()
        {
            calls.Clear();
            PromiseTimerAccessor.WaitFor(1.5).Then(() => calls.Add($"{Clock.Now:0.00}"));
            PromiseTimerAccessor.Timeout(2, error => calls.Add(error.Message), "");
            PromiseTimerAccessor.Timeout(3, error => calls.Add(error.Message), "No answer");
            HandClock.Advance(4);
            Assert.Equal(["1.50", "Promise timed out", "No answer"], calls);
        }
    }

    [Fact]
    public void A_delayed_call_can_be_replaced_restarted_and_cancelled()
    {
        var delayed = new DelayedInvocation();
        delayed.Cancel();
        delayed.Restart();
        Assert.False(delayed.IsRunning());

        Action Say(string what) => () => calls.Add($"{what} {Clock.RealNow:0}");
        delayed.Start(0, Say("at once"));
        delayed.Start(3, Say("replaced"));
        HandClock.Advance(1);
        delayed.Start(3, Say("restarted"));
        HandClock.Advance(2);
        delayed.Restart();
        HandClock.Advance(4);
        delayed.Start(2, Say("cancelled"));
        delayed.Cancel();
        Assert.True(delayed.IsRunning());
        HandClock.Advance(3);
        Assert.False(delayed.IsRunning());
        Assert.Equal(["at once 0", "restarted 6"], calls);
    }

    [Fact]
    public void Routines_wait_for_frames_and_for_each_other()
    {
        var shown = new[] { Routine.Start(After(2)), Routine.Start(After(5)) };
        Routine.Start(All());
        HandClock.Advance(1);
        Assert.Equal(["2", "5", "all 5"], calls);

        System.Collections.IEnumerator After(int frames)
        {
            yield return new WaitForFrames(frames);
            calls.Add($"{Clock.Frame}");
        }
        System.Collections.IEnumerator All()
        {
            yield return shown.WaitForMultipleRoutines();
            calls.Add($"all {Clock.Frame}");
        }
    }
}
