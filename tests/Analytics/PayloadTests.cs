using System.Text;
using Analytics.Contexts;
using Analytics.Contexts.ZEKO;
using Analytics.Events;
using Analytics.Events.ZEKO;
using Analytics.Logging;
using Analytics.Payloads;
using Analytics.Requests;

namespace Analytics.Tests;

public sealed class PayloadTests
{
    public PayloadTests() => JsonSerializer.SetBridge(new JsonSerializerBridge());

    [Fact]
    public void A_payload_keeps_its_order_and_leaves_out_what_is_missing()
    {
        var payload = new TrackerPayload();
        payload.Add("a", "1");
        payload.Add("b", HubConnectionEvent.Status.DeviceLost);
        payload.Add("", "x");
        payload.Add("c", "");
        payload.Add("d", null);
        payload.Add("a", "é+");
        payload.AddDict(new TrackerPayload("""{"e":"2026-12-22T10:00:00Z","f":3,"g":{"h":1}}""").GetDictionary());
        Assert.Equal("""{"a":"é+","b":"device_lost","e":"2026-12-22T10:00:00Z"}""", payload.ToString());
        Assert.Equal(Encoding.UTF8.GetByteCount(payload.ToString()), payload.GetByteSize());
        Assert.Equal("?a=%C3%A9%2B&b=device_lost&e=2026-12-22T10%3A00%3A00Z", Utils.ToQueryString(payload.GetDictionary()));
        Assert.Equal("?", Utils.ToQueryString([]));
        Assert.Equal("Schema cannot be null or empty.", Assert.Throws<ArgumentException>(() => new SelfDescribingJson("", null)).Message);
    }

    public static TheoryData<string, IEvent> Events => new()
    {
        { """{"schema":"iglu:com.snowplowanalytics.mobile/screen_view/jsonschema/1-0-0","data":""" +
            """{"name":"home","id":"x","previousName":"intro"}}""",
            new ScreenViewEvent("home", "x").WithPreviousName("intro") },
        { """{"schema":"iglu:orvant/account_flow_entry/jsonschema/1-0-0","data":{"adultExperience":false}}""",
            new AccountFlowEntryEvent { adultExperience = false } },
        { """{"schema":"iglu:orvant/hub_connection/jsonschema/1-0-0","data":{}}""", new HubConnectionEvent(null) },
        { """{"schema":"s","data":{"inner":{"schema":"t","data":{"n":1}},"list":[{"n":1},{}]}}""",
            new GenericEvent().SetSchema("s").SetValue("inner", new GenericEvent().SetSchema("t").SetValue("n", 1))
                .SetValue("list", new[] { new GenericEvent().SetSchema("t").SetValue("n", 1), null, new GenericEvent() }) },
    };

    [Theory]
    [MemberData(nameof(Events))]
    public void Events_describe_themselves(string expected, IEvent given) => Assert.Equal(expected, given.GetPayload().ToString());

    [Fact]
    public void Contexts_say_what_they_lack()
    {
        var error = Assert.Throws<ArgumentException>(() => new SessionContext().SetPreviousSessionId(null).Build());
        Assert.Equal("Session Context requires 'userId'.", error.Message);
        Assert.Equal("Desktop Context requires 'osVersion'.",
            Assert.Throws<ArgumentException>(() => new DesktopContext().SetOsType("x").Build()).Message);
    }

    private sealed class Ears : List<string>, ILogBridge
    {
        public void Error(string message) => Add(message);
        public void Debug(string message) { }
        public void Verbose(string message) { }
    }

    [Fact]
    public void A_failed_check_is_logged_and_stops_nothing()
    {
        var heard = new Ears();
        Log.SetBridge(heard);
        Log.SetLogLevel(1);
        new ExperienceContext().WithLanguage("eng").WithVersion(new string('1', 21)).Build().GetJson();
        new ScreenViewEvent(null, "no-uuid").Build();
        Log.SetLogLevel(0);
        new ScreenViewEvent(null, null).Build();
        Assert.Equal(
        [
            "ExperienceContext - 'language': Did not pass the Regex expression match!",
            "ExperienceContext - 'version': Length of '21' is not in the range [1, 20]",
            "ScreenViewEvent - 'name':  is required!",
            "ScreenViewEvent - 'id': Did not pass the Regex expression match!",
        ], heard);
        Assert.Equal("(-∞, 5]", new IntRange(int.MinValue, true, 5, false).ToString());
    }
}
