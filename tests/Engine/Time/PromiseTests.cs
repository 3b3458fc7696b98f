using Engine.Time;

namespace Engine.Tests.Time;

public sealed class PromiseTests : IDisposable
{
    private readonly EngineRun run = EngineRun.StartByHand();
    public void Dispose() => run.Dispose();

    [Fact]
    public void Callbacks_run_inside_the_settling_call_in_order_and_only_the_first_settlement_counts()
    {
        var log = new List<string>();
        var promise = new Promise<int>();
        promise.Then(value => log.Add($"first {value}"));
        promise.Then(value => { log.Add($"second {value}"); });
        promise.Resolve(1);
        promise.Resolve(2);
        promise.Reject(new TimeoutException());
        promise.Then(value => { log.Add($"late {value}"); });
        Assert.Equal(["first 1", "second 1", "late 1"], log);
    }

    [Fact]
    public void A_chain_goes_through_returned_promises_and_past_a_caught_error()
    {
        var inner = new Promise<string>();
        var log = new List<string>();
        var start = new Promise<int>();
        start.Then(_ => inner)
            .Then(text => { throw new FormatException(text); })
            .Then(() => log.Add("skipped"))
            .Finally(() => log.Add("finally"))
            .Catch(error => { log.Add(error.Message); })
            .Then(() => { log.Add("on"); });
        start.Resolve(7);
        Assert.Empty(log);
        inner.Resolve("bad");
        Assert.Equal(["finally", "bad", "on"], log);

        var replaced = Promise<int>.Rejected(new FormatException()).Then(Promise<int>.Resolved, _ => Promise<int>.Resolved(5));
        Assert.Equal(5, replaced.Value);
    }

    [Fact]
    public void Only_an_unhandled_failure_reaches_the_hook()
    {
        var unhandled = new List<string>();
        Settlement.Unhandled += error => unhandled.Add(error.Message);

        Promise.Rejected(new FormatException("followed")).Catch(_ => { });
        Promise.Rejected(new FormatException("lost"));
        Promise.Resolved().Then(() => { throw new FormatException("thrown"); });
        HandClock.Advance(HandClock.FrameTime);
        Assert.Equal(["lost", "thrown"], unhandled);
    }

    [Fact]
    public void All_waits_for_every_promise_and_one_by_one_stops_at_the_first_failure()
    {
        var (a, b) = (new Promise(), new Promise());
        var all = Promise.All(a, b);
        a.Resolve();
        Assert.True(all.IsPending);
        b.Resolve();
        Assert.True(all.IsResolved && Promise.All().IsResolved);

        var parts = new[] { new Promise(), new Promise(), new Promise(), new Promise() };
        var begun = 0;
        var progress = new List<float>();
        var row = Promise.OneByOne(parts.Select(part => (Func<Promise>)(() => { begun++; return part; })));
        row.OnProgress(progress.Add).Catch(_ => { });
        parts[0].ReportProgress(0.5f);
        parts[0].Resolve();
        parts[1].ReportProgress(0.5f);
        parts[1].Reject(new TimeoutException());
        Assert.Equal([0.125f, 0.25f, 0.375f], progress);
        Assert.True(row.IsRejected);
        Assert.Equal(2, begun);
    }

    [Fact]
    public void The_timer_counts_from_each_call()
    {
        var timer = new PromiseTimer();
        var early = timer.WaitFor(1.5);
        timer.Update(1);
        Promise? nested = null;
        var late = timer.WaitFor(1);
        early.Then(() => { nested = timer.WaitFor(0); });
        timer.Update(0.5);
        Assert.True(early.IsResolved && late.IsPending && nested!.IsPending);
        timer.Update(0.5);
        Assert.True(late.IsResolved && nested.IsResolved);
    }
}
