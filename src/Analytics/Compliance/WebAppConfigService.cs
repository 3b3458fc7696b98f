using System.Collections;
using Engine;
using Engine.Objects;
using Engine.Time;
using Engine.Web;
using Newtonsoft.Json;

namespace Analytics.Compliance;

/// <summary>Asks the back end whether basic statistics are allowed, at the start and then again and again.</summary>
public sealed class WebAppConfigService : AbstractAppConfigService
{
    private const int TimeOut = 5, MostBytes = 10_000;
    private static readonly TimeSpan TrackingExpiresTimeSpan = TimeSpan.FromDays(3);

    [Designed] public string complianceLiveUrl = "";
    [Designed] public float refreshIntervalInSeconds = 10;

    private Routine? refreshing;

    public string AppConfigUrl => complianceLiveUrl;

    protected override void Started() => FetchAppConfiguration().Unawaited();
    protected override void Enabled() => refreshing = Run(AppConfigRefreshLoop());
    protected override void Disabled() => refreshing?.Stop();

    private IEnumerator AppConfigRefreshLoop()
    {
        var interval = Wait.RealSeconds(refreshIntervalInSeconds);
        while (true)
        {
            yield return interval;
            yield return FetchAppConfiguration();
        }
    }

    private async Task FetchAppConfiguration()
    {
        var call = WebCall.Get(complianceLiveUrl);
        (call.TimeOut, call.MostBytes) = (TimeOut, MostBytes);
        await call.Send();
        if (IsGone) return;
        if (call.Result != WebResult.Success)
        {
            // The last answer is valid for a while; after that, tracking is not allowed until a new one has come.
            if (Clock.UtcNow - LastSavedUtcDateTime > TrackingExpiresTimeSpan) SetAppConfig(new(TrackingAllowed: false));
            EngineLog.Info($"[{this}] {call.Error}");
            return;
        }
        try
        {
            if (call.Text is { Length: > 0 } text && JsonConvert.DeserializeObject<Data>(text) is { } answer)
                SetAppConfig(new(answer.basicstats));
        }
        catch (JsonException error) { EngineLog.Warning($"[{this}] The answer cannot be read: {error.Message}"); }
    }

    private sealed record Data(string? country, bool basicstats);
}
