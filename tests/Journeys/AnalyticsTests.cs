using System.Globalization;
using System.Numerics;
using App.AccountService;
using Engine.Devices;
using Engine.Injection;
using Engine.Input;
using Engine.Storage;
using Engine.Time;
using InstructionsPlatform.Experience.Testing;
using LocalServices.Analytics;
using Newtonsoft.Json.Linq;

namespace Journeys;

public sealed class AnalyticsTests
{
    [Fact]
    public void Events_are_sent_only_while_the_family_consents()
    {
        using var journey = new Journey();
        var collector = journey.BackEnd.Find<CollectorService>();
        journey.Find("Intro/Start");
        Assert.Empty(collector.Events);

        var consent = Services.Current!.Get<IUIManagerFacade>();
        consent.GrantTrackingConsent();
        journey.Tap("Intro/Start");
        journey.WaitFor("a screen is counted",
            () => collector.Events.Any(entry => (string?)entry["event"]!["data"]!["name"] is { Length: > 0 }));
        Assert.Equal(collector.Events.Count, collector.Events.Select(entry => (string?)entry["eid"]).Distinct().Count());

        consent.RevokeTrackingConsent();
        Assert.Empty(Directory.GetFiles(Path.Combine(Folders.Data, "analytics-events")));
        Assert.Empty(Directory.GetFiles(Folders.Data, "Analytics-Session*"));
    }

    /// <summary>The properties that may be sent. Adding one is a decision about children's data.</summary>
    private static readonly string[] known =
    [
        "app_session", "average_fps", "battery_level_end", "battery_level_start", "chosen_model_vxid", "chronological_index",
        "element_overview_current_state", "element_overview_preferred_state",
        "end_step", "end_step_index", "end_time", "exit_type", "guid", "has_alignment_elements", "has_alignment_validation",
        "has_conflicting_elements", "has_customizations", "has_right_vs_wrong",
        "has_special_elements", "help_feature_name", "id", "index", "max_fps", "max_memory_usage", "media_steps", "min_fps", "mission_name",
        "model_name", "multi_build_state", "name", "one_percent_low_fps",
        "path_name", "product_number", "revision", "start_step", "start_step_index", "start_time", "step_count", "step_name", "step_number",
        "step_type", "steps", "submodel", "time_spent", "timeline_name", "uuid",
    ];

    [Fact]
    public void An_hour_of_building_is_tracked_step_by_step_without_personal_data()
    {
        using var journey = new Journey();
        var collector = journey.BackEnd.Find<CollectorService>();
        var driver = TestingInterface.Open();
        var steps = new List<string>();

        Build(until: 2);
        Assert.Empty(collector.Events);
        Assert.False(SavedValues.Has("glimt_guid_key"));

        Services.Current!.Get<IUIManagerFacade>().GrantTrackingConsent();
        steps.Clear();
        Build(until: 30);
        journey.WaitFor("the end is counted", () => Told("zorv-timeline-session").Length > 0);
        Assert.Equal(["3"], Told("zorv-stepviewresume").Select(static one => one["step_number"]));
        steps.RemoveAll(static name => name.Length == 0); // copies side by side, which test drivers do not see as a step
        Assert.Equal(steps, Told("zorv-timespentinstep").Select(static one => (string)one["step_name"]!)
            .Where(static name => !name.EndsWith("_MBO", StringComparison.Ordinal)));
        Assert.Equal(("13", "13"), (One("zorv-interaction-rotate"), One("zorv-reset-camera-clicked")));
        var end = Assert.Single(Told("zorv-timeline-session"));
        Assert.Equal(("81301", "Hill Mill", "ManualExit", 2, 30, 51),
            ((string)end["product_number"]!, (string)end["path_name"]!, (string)end["exit_type"]!, (int)end["start_step_index"]!,
                (int)end["end_step_index"]!, (int)end["step_count"]!));
        Assert.InRange(DateTime.Parse((string)end["end_time"]!, CultureInfo.InvariantCulture)
            - DateTime.Parse((string)end["start_time"]!, CultureInfo.InvariantCulture), TimeSpan.FromHours(0.9), TimeSpan.FromHours(1.1));

        var building = collector.Events.SelectMany(static one => one["contexts"]!.Append(one["event"]!))
            .Where(static one => ((string)one["schema"]!).Contains("biappglobal"));
        Assert.Subset(known.ToHashSet(),
            building.SelectMany(static one => ((JObject)one["data"]!).Properties()).Select(static one => one.Name).ToHashSet());

        void Build(int until)
        {
            BuildTests.Begin(journey);
            steps.Add(driver.GetCurrentStepInfoName());
            while (driver.GetCurrentStepIndex() < until)
            {
                HandClock.Advance(120);
                if (driver.GetCurrentStepIndex() == 12) TurnTheModel();
                BuildTests.Next(journey);
                steps.Add(driver.GetCurrentStepInfoName());
            }
            journey.Tap("TimelineView_CloseButtonId");
            BuildTests.WaitForField(journey);
        }

        void TurnTheModel()
        {
            var middle = Device.Pixels / 2;
            Hand.Press(middle);
            for (var way = 1; way <= 10; way++) Hand.Move(middle + new Vector2(way * 12, 0));
            Hand.Release(middle + new Vector2(120, 0));
            journey.Tap("Reset");
        }

        JObject[] Told(string name) =>
            [.. collector.Events.Select(static one => one["event"]!).Where(one => ((string)one["schema"]!).Contains($"/{name}/"))
                .Select(static one => (JObject)one["data"]!)];

        string One(string name) => (string)Assert.Single(Told(name))["step_number"]!;
    }
}
