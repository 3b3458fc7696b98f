using App.ZEKORootFacades;
using Engine.Injection;
using Engine.Storage;
using LocalServices.Analytics;

namespace Journeys;

public sealed class AnalyticsTests
{
    [Fact]
    public void Only_a_family_that_agreed_is_counted_and_only_as_long_as_it_does()
    {
        using var journey = new Journey();
        var collector = journey.BackEnd.Find<CollectorService>();
        journey.Find("Intro/Start");
        Assert.Empty(collector.Events);

        var consent = Services.Current!.Get<IUIManagerFacade>();
        consent.GrantTrackingConsent();
        journey.Tap("Intro/Start");
        journey.WaitFor("a screen is counted", () => collector.Events.Any(entry => (string?)entry["event"]!["data"]!["name"] is { Length: > 0 }));
        Assert.Equal(collector.Events.Count, collector.Events.Select(entry => (string?)entry["eid"]).Distinct().Count());

        consent.RevokeTrackingConsent();
        Assert.Empty(Directory.GetFiles(Path.Combine(Folders.Data, "analytics-events")));
        Assert.Empty(Directory.GetFiles(Folders.Data, "Analytics-Session*"));
    }
}
