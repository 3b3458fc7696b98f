using System.Diagnostics;
using Analytics;
using Analytics.Events;
using Analytics.Payloads;
using Analytics.Requests;
using Analytics.Storage;
using Engine;
using Engine.Objects;
using Engine.Storage;
using Engine.Time;
using LocalServices.Analytics;
using LocalServices.Hosting;

namespace Benchmarks.Analytics;

/// <summary>What tracking costs the main thread: the call itself, and ten thousand waiting events being sent.</summary>
internal sealed class TrackerBenchmark : IBenchmark
{
    private const int Waiting = 10_000;

    public void Run()
    {
        var home = Directory.CreateTempSubdirectory().FullName;
        var host = ServiceHost.Start(Path.Combine(home, "services")).GetAwaiter().GetResult();
        using (var run = EngineRun.Start())
        {
            Folders.User = Path.Combine(home, "user");
            JsonSerializer.SetBridge(new JsonSerializerBridge());
            var store = new FileStore(new("events", false));
            for (var i = 0; i < Waiting; i++) store.AddEvent(Stored(i));

            var service = new SceneObject("Tracker").Add<TrackerService>(tracker =>
            {
                (tracker.appId, tracker.appVersion, tracker.isDebugBuild) = ("benchmark", "1", true);
                tracker.devSettings = new(disableCountryCheck: true, forceLiveEndpoint: true);
                tracker.liveEndpoint = new(host.AddressOf("collector")["http://".Length..]);
                tracker.fileStoreConfig = new("events", false);
            });
            var frames = new SceneObject("Frames").Add<FrameWatch>();
            frames.Until(() => frames.Count >= 240, () =>
            {
                frames.Report("nothing to send");
                service.GetTracker("benchmark");
                frames.Until(() => host.Find<CollectorService>().Count >= Waiting, () =>
                {
                    frames.Report($"{Waiting} waiting events being sent");
                    Loop.Quit();
                });
            });
            run.Play();

            var tracker = service.GetTracker("benchmark")!;
            const int calls = 1000;
            var each = Measure.Milliseconds(() =>
            {
                for (var i = 0; i < calls; i++) tracker.Track(new GenericEvent().SetSchema("benchmark").SetValue("n", i));
            }) * 1000 / calls;
            Limits.Check(each <= 20, $"  Track returns after {each:0.0} µs (at most 20)");
        }
        host.DisposeAsync().AsTask().Wait();
        Directory.Delete(home, recursive: true);
    }

    private static TrackerPayload Stored(int number)
    {
        var payload = (TrackerPayload)new SelfDescribing(new("benchmark", new Dictionary<string, int> { ["n"] = number }))
            .SetBase64Encode(true).GetPayload();
        payload.Add(Constants.PLATFORM, "pc");
        payload.Add(Constants.TRACKER_VERSION, global::Analytics.Payloads.Version.VERSION);
        return payload;
    }

    private sealed class FrameWatch : Component
    {
        private const double Frame = 1000.0 / 60;
        private long last;
        private TimeSpan pausedBefore = GC.GetTotalPauseDuration();

        private Func<bool> isOver = () => false;
        private Action then = () => { };

        public int Count;
        public int LateOnes;
        public double Latest;

        public void Until(Func<bool> condition, Action action) => (isOver, then) = (condition, action);

        public void Report(string what)
        {
            var paused = GC.GetTotalPauseDuration() - pausedBefore;
            Console.WriteLine(
                $"  {what}: of {Count} frames {LateOnes} came more than half a frame late, the latest by {Latest:0.0} ms; " +
                    $"memory clean-up took {paused.TotalMilliseconds:0} ms");
            Count = 0;
            LateOnes = 0;
            Latest = 0;
            last = 0;
            pausedBefore = GC.GetTotalPauseDuration();
        }

        protected override void EachFrame()
        {
            if (last != 0)
            {
                var late = Stopwatch.GetElapsedTime(last).TotalMilliseconds - Frame;
                Count++;
                if (late > Frame / 2) LateOnes++;
                Latest = Math.Max(Latest, late);
            }
            last = Stopwatch.GetTimestamp();
            if (isOver()) then();
        }
    }
}
