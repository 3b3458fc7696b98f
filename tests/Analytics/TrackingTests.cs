using Analytics.Compliance;
using Analytics.Events;
using Analytics.Sessions;
using Analytics.Tracking;
using Engine;
using Engine.Objects;
using Engine.Storage;
using Engine.Time;
using LocalServices.Analytics;
using LocalServices.Hosting;
using Newtonsoft.Json.Linq;

namespace Analytics.Tests;

/// <summary>Sends events from the tracker to a real collector service.</summary>
public sealed class TrackingTests : IAsyncLifetime
{
    private readonly string home = Directory.CreateTempSubdirectory().FullName;
    private EngineRun run = null!;
    private ServiceHost host = null!;
    private TrackerService service = null!;
    private string language = "en";

    private CollectorService Collector => host.Find<CollectorService>();
    private string EventFolder => Path.Combine(Folders.Data, "events");

    public async ValueTask InitializeAsync()
    {
        host = await ServiceHost.Start(Path.Combine(home, "services")).ConfigureAwait(false);
        Folders.User = Path.Combine(home, "user");
    }

    public async ValueTask DisposeAsync()
    {
        await host.DisposeAsync().ConfigureAwait(false);
        Directory.Delete(home, recursive: true);
    }

    /// <summary>The engine belongs to the thread that starts it, so each test starts it on its own thread.</summary>
    private void Play(Action test)
    {
        run = EngineRun.StartByHand();
        try
        {
            Open();
            test();
        }
        finally { run.Dispose(); }
    }

    private ITracker Open()
    {
        service = Lifecycle.Build(() =>
        {
            var home = new SceneObject("Tracker");
            var compliance = home.Add<WebAppConfigService>(c =>
            {
                c.complianceLiveUrl = host.AddressOf("compliance");
                c.refreshIntervalInSeconds = 60;
            });
            return home.Add<TrackerService>(t =>
            {
                t.liveEndpoint = new(host.AddressOf("collector")["http://".Length..]);
                t.appId = "test";
                t.appVersion = "1.2";
                t.language = () => language;
                t.appConfigService = compliance;
                t.fileStoreConfig = new("events", false);
            });
        });
        HandClock.Advance(0.1);
        Assert.True(HandClock.AdvanceUntil(() =>
            service.appConfigService!.Config.TrackingAllowed || !host.Find<ComplianceService>().IsAllowed));
        return service.GetTracker("tests")!;
    }

    private void Track(int from, int count)
    {
        var tracker = service.GetTracker("tests")!;
        for (var i = from; i < from + count; i++) tracker.Track(new GenericEvent().SetSchema("test").SetValue("n", i));
    }

    private int[] Arrived => [.. Collector.Events.Select(entry => (int)entry["event"]!["data"]!["n"]!).Order()];

    [Fact]
    public void Events_arrive_once_with_their_contexts() => Play(() =>
    {
        Track(0, 49);
        language = "de";
        Track(49, 1);
        Assert.True(HandClock.AdvanceUntil(() => Collector.Events.Count >= 50));
        HandClock.Advance(1);
        Assert.Equal(Enumerable.Range(0, 50), Arrived);
        Assert.True(HandClock.AdvanceUntil(() => Directory.GetFiles(EventFolder).Length == 0));

        var languages = Collector.Events.ToLookup(static entry => (string?)entry["contexts"]![0]!["data"]!["language"]);
        Assert.Equal((49, 1), (languages["en"].Count(), languages["de"].Count()));
        var first = Collector.Events[0];
        Assert.Equal(["e", "eid", "dtm", "p", "aid", "tna", "tv", "uid", "stm", "event", "contexts"],
            first.Properties().Select(member => member.Name));
        Assert.Equal(["iglu:orvant/experience/jsonschema/1-0-0", "iglu:com.snowplowanalytics.snowplow/client_session/jsonschema/1-0-1"],
            first["contexts"]!.Select(context => (string?)context["schema"]));
        Assert.Single(Collector.Events.Select(entry => (string?)entry["contexts"]![1]!["data"]!["firstEventId"]).Distinct());
    });

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void Without_the_collector_events_are_kept_and_arrive_once_also_after_a_restart(bool isInHotel) => Play(() =>
    {
        var fault = host.Faults.On("collector", "", isInHotel ? new Fault.LogInPage() : new Fault.Status(500));
        Track(0, 30);
        HandClock.Advance(5);
        Assert.True(HandClock.AdvanceUntil(() => Directory.GetFiles(EventFolder, "*.dat").Length == 30));

        service.Object.DestroyNow();
        Open();
        Track(30, 5);
        HandClock.Advance(1);
        fault.Dispose();
        Assert.True(HandClock.AdvanceUntil(() => Collector.Events.Count >= 35));
        HandClock.Advance(15);
        Assert.Equal(Enumerable.Range(0, 35), Arrived);
    });

    [Fact]
    public void A_lost_answer_does_not_duplicate_events() => Play(() =>
    {
        // The collector takes the events, but its answer is cut off before the app receives it.
        host.Faults.On("collector", "", new Fault.Cut(AfterBytes: 0), times: 1);
        Track(0, 10);
        Assert.True(HandClock.AdvanceUntil(() => Directory.GetFiles(EventFolder).Length == 0 && Collector.Events.Count > 0));
        Assert.Equal(Enumerable.Range(0, 10), Arrived);
        Assert.Contains("cannot be reached", Assert.Single(LoggedErrors.Take()).Text);
    });

    [Fact]
    public void An_old_permission_ends_where_nobody_can_be_asked() => Play(() =>
    {
        var compliance = (WebAppConfigService)service.appConfigService!;
        compliance.complianceLiveUrl = "";
        foreach (var isAllowed in (bool[])[true, false])
        {
            HandClock.Turn(TimeSpan.FromDays(2));
            HandClock.Advance(61);
            Assert.Equal(isAllowed, compliance.Config.TrackingAllowed);
        }
    });

    [Theory]
    [InlineData("by the country")]
    [InlineData("by the user")]
    public void When_tracking_is_forbidden_nothing_is_left_and_nothing_leaves(string byWhom) => Play(() =>
    {
        void Allow(bool isAllowed)
        {
            if (byWhom == "by the user")
            {
                service.HasConsent = isAllowed;
                return;
            }
            host.Find<ComplianceService>().IsAllowed = isAllowed;
            Assert.True(HandClock.AdvanceUntil(() => service.appConfigService!.Config.TrackingAllowed == isAllowed, atMost: 120));
        }

        host.Faults.On("collector", "", new Fault.Status(500));
        Track(0, 10);
        Assert.True(HandClock.AdvanceUntil(() => Directory.GetFiles(EventFolder).Length == 10));

        // The last events are still being written to the store when tracking is forbidden.
        Track(10, 5);
        Allow(false);
        Track(15, 5);
        host.Faults.Clear();
        HandClock.Advance(30);
        Assert.Empty(Directory.GetFiles(EventFolder));
        Assert.Empty(Collector.Events);
        Assert.Empty(Directory.GetFiles(Folders.Data, "Analytics-Session*"));

        Allow(true);
        Track(20, 1);
        Assert.True(HandClock.AdvanceUntil(() => Collector.Events.Count > 0));
        Assert.Equal([20], Arrived);
    });

    [Fact]
    public void While_the_disk_cannot_be_written_only_the_events_of_that_time_are_lost() => Play(() =>
    {
        service.GetTracker("tests");
        Directory.Delete(EventFolder);
        File.WriteAllText(EventFolder, "in the way");
        Track(0, 5);
        HandClock.Advance(1);
        File.Delete(EventFolder);
        Directory.CreateDirectory(EventFolder);
        Track(5, 5);
        Assert.True(HandClock.AdvanceUntil(() => Collector.Events.Count >= 5));
        Assert.Equal(Enumerable.Range(5, 5), Arrived);
    });

    [Fact]
    public void A_session_ends_after_silence_and_with_the_program() => Play(() =>
    {
        JObject Context(AbstractSessionService sessions, string id) =>
            JObject.Parse(sessions.GetSessionContext(id).GetJson().ToString())["data"]!.ToObject<JObject>()!;
        var sessions = new PlovoSessionService("s.dat", 600, 300, 15);
        sessions.StartChecker();
        var first = Context(sessions, "a");
        Assert.Equal((1, "a", null), ((int)first["sessionIndex"]!, (string?)first["firstEventId"], (string?)first["previousSessionId"]));

        HandClock.Advance(310);
        Assert.Equal(first, Context(sessions, "b"));
        sessions.SetBackground(true);
        HandClock.Advance(320);
        var second = Context(sessions, "c");
        Assert.Equal((2, "c", (string?)first["sessionId"]),
            ((int)second["sessionIndex"]!, (string?)second["firstEventId"], (string?)second["previousSessionId"]));

        var third = Context(new PlovoSessionService("s.dat", 600, 300, 15), "d");
        Assert.Equal((3, (string?)first["userId"], (string?)second["sessionId"]),
            ((int)third["sessionIndex"]!, (string?)third["userId"], (string?)third["previousSessionId"]));
        sessions.StopChecker();
    });
}
