using Engine;
using Engine.Objects;
using Engine.Time;

namespace Benchmarks.Engine;

/// <summary>Frames of 10,000 objects with a hook each, against a bare loop over as many virtual calls.</summary>
internal sealed class FrameHooks : IBenchmark
{
    private const int Objects = 10_000, Frames = 200;

    private abstract class Bare
    {
        public abstract void Step();
    }

    private sealed class BareCounter : Bare
    {
        public int Count;
        public override void Step() => Count++;
    }

    private sealed class Counter : Component
    {
        public int Count;
        protected override void EachFrame() => Count++;
    }

    public void Run()
    {
        // Both groups of objects are created in the same way, so that they lie equally far apart in memory.
        var bare = new Bare[Objects];
        for (var i = 0; i < Objects; i++) bare[i] = new BareCounter();

        using var run = EngineRun.StartByHand();
        for (var i = 0; i < Objects; i++) new SceneObject("counter").Add<Counter>();
        // Long enough for the runtime to compile it all in its best form.
        for (var start = Environment.TickCount64; Environment.TickCount64 - start < 600;) HandClock.Advance(1);

        var before = GC.GetAllocatedBytesForCurrentThread();
        HandClock.Advance(Frames * HandClock.FrameTime);
        var allocated = GC.GetAllocatedBytesForCurrentThread() - before;

        var calls = Measure.Milliseconds(() =>
        {
            for (var frame = 0; frame < Frames; frame++)
                foreach (var one in bare) one.Step();
        }) / Frames;
        var frames = Measure.Milliseconds(() => HandClock.Advance(Frames * HandClock.FrameTime)) / Frames;
        Limits.Check(frames / calls <= 5,
            $"  10,000 virtual calls {calls * 1000:0.0} µs, a frame with 10,000 hooks {frames * 1000:0.0} µs: " +
                $"{frames / calls:0.0} × (at most 5), {allocated / Frames} bytes a frame");
    }
}
