using Analytics;
using Analytics.Events;
using Analytics.Requests;
using Analytics.Tracking;
using App.Analytics;
using App.Counts;
using App.Tests.AccountService;
using App.Toys;
using AssetPacks;
using DeviceSdk.Messages;

namespace App.Tests.Analytics;

public sealed class AnalyticsTests
{
    private const string Id = "0F8FAD5B-D9CB-469F-A165-70867728950E";

    private sealed class Ears : ITrackerService, ITracker
    {
        public readonly List<string> Heard = [];
        public bool HasConsent { get; set; } = true;
        public ITracker GetTracker(string trackerNamespace) => this;
        public void Track(IEvent newEvent) =>
            Heard.Add(string.Join(" + ", [newEvent.GetPayload().ToString(),
                .. newEvent.GetContexts().Select(context => context.GetJson().ToString())]));
    }

    private static SampleFigure Figure(string name, string firmware, string pack)
    {
        var figure = new SampleFigure(FigureType.Varno,
            name)
        { AssetPackVersion = pack.Length > 0 ? VersionModel.FromUInt32(Convert.ToUInt32(pack, 16)) : null };
        if (firmware.Length > 0) figure.Stub.DeviceInfo = new() { FirmwareRevision = ZEKORevision.parse(Convert.FromHexString(firmware)) };
        return figure;
    }

    private readonly Ears ears = new();
    private readonly GateStub consent = new();
    private readonly MoskAnalytics analytics = new();

    public AnalyticsTests()
    {
        JsonSerializer.SetBridge(new JsonSerializerBridge());
        analytics.InjectDependencies(null!, null!, null!, new(ears, consent));
    }

    private string Last => ears.Heard[^1];

    [Fact]
    public void A_screen_view_names_the_previous_screen_even_if_that_view_was_not_sent()
    {
        analytics.TrackNavigationEvent("intro");
        Assert.DoesNotContain("previousName", Last);
        consent.IsCounted = false;
        analytics.TrackNavigationEvent("gate");
        analytics.TrackNavigationEvent("");
        consent.IsCounted = true;
        analytics.TrackNavigationEvent("home");
        Assert.Equal(2, ears.Heard.Count);
        Assert.Contains("\"previousName\":\"gate\"", Last);
        Assert.Contains("desktop_context", Last);
    }

    [Fact]
    public void Figure_events_carry_its_versions_and_what_an_update_changed()
    {
        var before = Figure("Varno Ab3x_a_r", "34120521", "10000000").ForAnalytics();
        analytics.TrackDeviceConnectionSucceededEvent(before);
        Assert.Contains("""{"status":"success"}""", Last);
        Assert.Contains("""{"fwVersion":"2.1.05.1234","apVersion":"1.0.0.0","figureType":"varno","figureUniqueId":"Ab3x"}""", Last);

        analytics.TrackDeviceDisconnectedEvent(Figure("Varno", "", "").ForAnalytics());
        Assert.DoesNotContain("apVersion", Last);

        foreach (var (firmware, pack, kind) in new[] { ("34120521", "11000000", "ap"), ("35120521", "11000000", "fw_ap"),
            ("35120521", "10000000", "fw"), ("34120521", "10000000", "fw") })
        {
            analytics.TrackFigureFlashedEvent(new(before, Figure("Varno", firmware, pack).ForAnalytics(), 90));
            Assert.Contains($$"""{"index":"{{kind}}","flashingTime":90}""", Last);
        }
    }

    [Theory]
    [InlineData(Id + "_de-DE", true)]
    [InlineData("null", false)]
    [InlineData("", false)]
    [InlineData(null, false)]
    public void Only_valid_challenge_ids_are_sent_and_without_their_suffix(string? challenge, bool isSent)
    {
        analytics.TrackPlayCompleteEvent(new TelemoData(12, 2, LevelPlayCompletionType.TimedOut, challenge));
        Assert.Contains("\"levelPlayCompletionType\":\"timed_out\"", Last);
        Assert.Equal(isSent, Last.Contains($"\"challengeId\":\"{Id.ToLowerInvariant()}\""));
        analytics.TrackSaveUserCreationEvent(new(true, null, 5, challenge, 1, challenge));
        Assert.Equal(isSent, Last.Contains("hallengeId"));
        Assert.DoesNotContain("title", Last);
    }

    [Theory]
    [InlineData("Pelto Ab3x_a_r", "Pelto", "r", "a", "Ab3x")]
    [InlineData("Pelto Ab3x", "Pelto", "", "", "Ab3x")]
    [InlineData("Pelto Ab3x_", "Pelto", "", "", "Ab3x")]
    [InlineData("Pelto Ab3x_ab_cd", "Pelto", "c", "a", "Ab3x")]
    [InlineData("Pelto Ab3x_a_", "Pelto", "", "a", "Ab3x")]
    [InlineData("Pe_to Ab3x_a_r", "Pe_to", "a", "t", "Ab3x")]
    [InlineData("Pelto Ab3x C_x_y", "Pelto", "y", "x", "Ab3x")]
    [InlineData("Pelto Abcde", "Pelto", "", "", "")]
    [InlineData("ZEKO Pelto_ab_c", "Pelto", "c", "ab", "")]
    [InlineData("", "", "", "", "")]
    public void A_figures_name_is_parsed_into_name_colour_symbol_and_id(string text, string name, string color, string icon, string id) =>
        Assert.Equal(new(name, color, icon, id), DeviceInfoSerializer.DeserializedDeviceInfo(text));

    [Theory]
    [InlineData("Pelto", "r", "a", "Pelto Ab3x_a_r")]
    [InlineData("Sunflower", "", "a", "Pelto Ab3x")]
    public void Colour_and_symbol_are_written_together_or_not_at_all(string name, string color, string icon, string expected) =>
        Assert.Equal(expected, DeviceInfoSerializer.SerializedDeviceInfo(new(name, color, icon, "Ab3x")));
}
