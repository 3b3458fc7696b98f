using Analytics.Compliance;
using Analytics.Contexts;
using Analytics.Contexts.ZEKO;
using Analytics.Emitters;
using Analytics.Logging;
using Analytics.Payloads;
using Analytics.Requests;
using Analytics.Sessions;
using Analytics.Storage;
using Analytics.Tracking;
using Engine.Objects;
using Engine.Storage;

namespace Analytics;

public interface ITrackerService
{
    /// <summary>One tracker for each namespace; null for an empty one.</summary>
    ITracker? GetTracker(string trackerNamespace);

    /// <summary>Whether the user allows tracking. Taking that back works like a ban.</summary>
    bool HasConsent { get; set; }
}

/// <summary>
/// Wires the tracker together at its first use, and keeps all trackers in line with what is allowed: when tracking is
/// forbidden, sending ends and the session and every stored event are deleted.
/// </summary>
public sealed class TrackerService : Component, ITrackerService
{
    private const string subjectUserIdKey = "Analytics-Subject-UserId";

    [Designed] public LiveEndpoint liveEndpoint = new("");
    [Designed] public DevEndpoint devEndpoint = new(HttpProtocol.HTTPS, "");
    [Designed] public DevSettings devSettings = new();

    /// <summary>Whether the developers' endpoint and settings count.</summary>
    [Designed] public bool isDebugBuild;
    [Designed] public string appId = "";
    [Designed] public string appVersion = "";

    /// <summary>Tells the language's two-letter code, which may change at any time.</summary>
    [Designed] public Func<string> language = static () => "en";
    [Designed] public FileStoreConfig? fileStoreConfig;
    [Designed] public AbstractAppConfigService? appConfigService;

    private readonly Dictionary<string, Tracker> trackers = [];
    private readonly Subject subject = new();
    private readonly DefaultContextProvider defaultContextProvider = new();
    private AsyncEmitter? emitter;
    private PlovoSessionService? sessionService;

    public bool HasConsent
    {
        get;
        set
        {
            if (field == value) return;
            field = value;
            if (emitter is not null) ProcessAppConfig(default);
        }
    } = true;

    private bool TrackingAllowed =>
        HasConsent && (isDebugBuild && devSettings.disableCountryCheck || appConfigService is { Config.TrackingAllowed: true });

    public ITracker? GetTracker(string trackerNamespace)
    {
        if (emitter is null) Initialize();
        if (string.IsNullOrEmpty(trackerNamespace)) return null;
        if (trackers.TryGetValue(trackerNamespace, out var known)) return known;
        var tracker = new Tracker(emitter!, trackerNamespace, appId, subject, sessionService, GetDevicePlatform(), base64Encoded: true,
            defaultContextProvider);
        ProcessTracker(tracker, TrackingAllowed);
        return trackers[trackerNamespace] = tracker;
    }

    public void SetAppConfigService(AbstractAppConfigService? service)
    {
        if (appConfigService is not null) appConfigService.OnConfigurationChanged -= ProcessAppConfig;
        appConfigService = service;
        if (emitter is null) return; // the set-up at the first use subscribes
        if (service is not null) service.OnConfigurationChanged += ProcessAppConfig;
        ProcessAppConfig(default);
    }

    protected override void Paused(bool paused) => sessionService?.SetBackground(paused);

    protected override void Destroyed()
    {
        foreach (var tracker in trackers.Values) tracker.StopEventTracking();
        if (appConfigService is not null) appConfigService.OnConfigurationChanged -= ProcessAppConfig;
        sessionService?.StopChecker();
    }

    private void Initialize()
    {
        JsonSerializer.SetBridge(new JsonSerializerBridge());
        Log.SetBridge(new LogBridge());
        Log.SetLogLevel(isDebugBuild ? 2 : 0);
        subject.SetUserId(UserId());

        // A failure here, such as a folder that cannot be made, leaves everything to the next call.
        var store = new FileStore(fileStoreConfig ?? throw new InvalidOperationException("The tracker has no settings for its store."));
        var environment = !isDebugBuild || devSettings.forceProductionEnvironment
            ? ExperienceContext.Environment.Production : ExperienceContext.Environment.Development;
        if (defaultContextProvider.GetContexts().Count == 0)
            defaultContextProvider.AddContext(() => new ExperienceContext().WithEnvironment(environment).WithLanguage(language())
                .WithVersion(appVersion).Build());
        IEndpoint endpoint = !isDebugBuild || devSettings.forceLiveEndpoint ? liveEndpoint : devEndpoint;
        emitter = new(endpoint.CollectorUrl, new ReadyHttpClient(), endpoint.HttpProtocol, HttpMethod.POST,
            sendLimit: 20, byteLimitGet: 52_000, byteLimitPost: 52_000, store);
        if (appConfigService is not null) appConfigService.OnConfigurationChanged += ProcessAppConfig;
        ConfigureSessionAndStore(TrackingAllowed);
    }

    private static string UserId()
    {
        if (SavedValues.Text(subjectUserIdKey) is { Length: > 0 } known) return known;
        var fresh = Utils.GetGUID();
        SavedValues.Set(subjectUserIdKey, fresh);
        SavedValues.Flush();
        return fresh;
    }

    /// <summary>Stops the trackers before everything is deleted, so that no event can be added afterwards.</summary>
    private void ProcessAppConfig(AppConfig _)
    {
        var allowed = TrackingAllowed;
        if (allowed) ConfigureSessionAndStore(allowed);
        foreach (var tracker in trackers.Values) ProcessTracker(tracker, allowed);
        if (!allowed) ConfigureSessionAndStore(allowed);
    }

    private void ConfigureSessionAndStore(bool allowed)
    {
        sessionService ??= new($"Analytics-Session-{appId}.dat", foregroundTimeout: 600, backgroundTimeout: 300, checkInterval: 15);
        if (allowed)
        {
            sessionService.StartChecker();
            return;
        }
        sessionService.StopChecker();
        sessionService.ClearSessionData();
        sessionService = null;
        emitter!.Clear();
    }

    private void ProcessTracker(Tracker tracker, bool allowed)
    {
        if (allowed)
        {
            // Giving it the session that it has would end that session's checks.
            if (tracker.Session != sessionService) tracker.SetSession(sessionService);
            tracker.StartEventTracking();
            return;
        }
        tracker.SetSession(null);
        tracker.StopEventTracking();
    }

    private static DevicePlatforms GetDevicePlatform() =>
        OperatingSystem.IsLinux() || OperatingSystem.IsWindows() || OperatingSystem.IsMacOS() ? DevicePlatforms.Desktop
        : OperatingSystem.IsAndroid() || OperatingSystem.IsIOS() ? DevicePlatforms.Mobile
        : DevicePlatforms.General;
}

/// <summary>The contexts that every event gets.</summary>
public sealed class DefaultContextProvider : IDefaultContextProvider
{
    private readonly List<Func<IContext>> defaultContexts = [];

    /// <param name="context">Called for each event.</param>
    public void AddContext(Func<IContext> context) => defaultContexts.Add(context);
    public IReadOnlyList<IContext> GetContexts() => defaultContexts.ConvertAll(static context => context());
}

/// <summary>For places that must not track: its trackers drop everything.</summary>
public sealed class DummyTrackerService : ITrackerService
{
    public bool HasConsent { get; set; }
    public ITracker GetTracker(string trackerNamespace) => new DummyTracker();
}

public sealed class DummyTracker : ITracker
{
    public void Track(Events.IEvent newEvent) { }
}
