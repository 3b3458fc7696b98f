using Engine;
using Engine.Time;
using InstructionsPlatform.Services;
using InstructionsPlatform.Settings;
using InstructionsPlatform.Tracking;

namespace InstructionsPlatform.Tests.Tracking;

public sealed class TrackingTests
{
    private readonly List<TrackingEvent> heard = [];

    [Fact]
    public void Each_screen_names_the_one_before_it()
    {
        var tracking = new TrackingService(new("Parent app", "before"));
        tracking.TrackingEvent += heard.Add;
        tracking.UpdateScreen("Steps");
        tracking.UpdateScreen("Steps");
        var (first, second) = ((ScreenView)heard[0].Event, (ScreenView)heard[1].Event);
        Assert.Equal(("Parent app", "before"), (first.PreviousName, first.PreviousId));
        Assert.Equal(("Steps", first.Id), (second.PreviousName, second.PreviousId));
        Assert.NotEqual(first.Id, second.Id);
        Assert.Equal(second.Id, Assert.IsType<ScreenContext>(Assert.Single(tracking.AllContexts)).Id);
    }

    [Fact]
    public void Events_of_the_builder_contain_the_current_step()
    {
        using var tracking = new TrackingService();
        tracking.TrackingEvent += heard.Add;
        var step = 4;
        tracking.SetContext(new StepTrackingContext(context => context.Index = step));
        tracking.SetContext(new TimelineTrackingContext { TimelineName = "Mill" });
        tracking.TrackInStep("zorv-interaction-zoom");
        Assert.Empty(heard); // the monitor does not know the set yet
        tracking.SetContext(new ProductTrackingContext { Sku = "81301", SubModel = "model" });
        step = 5;
        tracking.TrackInStep("zorv-interaction-zoom", ("more", 1));
        Assert.Equal(["81301", "model", "Mill", "5", 1], Assert.Single(heard).Event.TrackingData().Values);
    }

    [Fact]
    public void A_context_tells_its_marked_values_plainly_and_leaves_out_what_is_missing()
    {
        var data = new StepTrackingContext(static context =>
        {
            (context.Name, context.ElementOverviewCurrentState) = ("Step 3", ElementOverviewState.Open);
            context.MultiBuildState = [new("wheel", 3, 1, 4), new("axle", 2, 2, 2)];
        }).TrackingData();
        Assert.Equal(("Step 3", "Open", false), (data["name"], data["element_overview_current_state"], data.ContainsKey("uuid")));
        var copies = Assert.IsType<object?[]>(data["multi_build_state"]).Cast<Dictionary<string, object?>>();
        Assert.Equal(["wheel", 3, 1, 4, "axle", 2, 2, 2], copies.SelectMany(static copy => copy.Values));
        Assert.Equal([("room", "blue"), ("Hour", 7)], new Visitor().TrackingData().Select(static one => (one.Key, one.Value)));
        Assert.Equal(["de", "a"], (string[])new ButtonClick { Classes = ["de", "a"] }.TrackingData()["classes"]!);
    }

    private class Place() : ReflectedTrackingContext("place")
    {
        [TrackingProperty] private int Hour => 7;
    }

    /// <summary>A context that a host adds.</summary>
    private sealed class Visitor() : Place
    {
        [TrackingProperty("room")] public readonly string Room = "blue";
    }

    [Fact]
    public void The_slowest_frames_of_the_last_thousand_tell_how_smoothly_it_ran()
    {
        using var run = EngineRun.StartByHand();
        using var monitor = new PerformanceMonitor();
        monitor.StartSession();
        Assert.Equal((0, 0), (monitor.GetAverageFps(), monitor.Get1PercentLowFPS()));
        monitor.Sample(0.5f);
        monitor.StartSession(); // a session is already running
        Assert.Equal((2, 2), (monitor.GetMinFps(), monitor.Get1PercentLowFPS()));
        for (var frame = 0; frame < 999; frame++) monitor.Sample(frame < 20 ? 0.1f : 0.02f);
        Assert.Equal((10, 50), (MathF.Round(monitor.Get1PercentLowFPS()), MathF.Round(monitor.GetMaxFps())));
        for (var frame = 0; frame < 1000; frame++) monitor.Sample(0.02f);
        Assert.Equal((50, 2), (MathF.Round(monitor.Get1PercentLowFPS()), monitor.GetMinFps()));
        Assert.InRange(monitor.GetMaxMemoryUsageMB(), 10, 100_000);
        monitor.StopSession();
        HandClock.Advance(1);
        Assert.Equal(49.2f, monitor.GetAverageFps(), 0.5f);
    }
}
