using Analytics.Contexts;
using Analytics.Emitters;
using Analytics.Events;
using Analytics.Logging;
using Analytics.Payloads;
using Analytics.Sessions;
using Engine;
using Engine.Time;

namespace Analytics.Tracking;

public interface ITracker
{
    void Track(IEvent newEvent);
}

public interface IDefaultContextProvider
{
    IReadOnlyList<IContext> GetContexts();
}

/// <summary>Turns events into protocol payloads, away from the caller's thread, and hands them to the emitter.</summary>
public sealed class Tracker : ITracker
{
    private readonly IEmitter emitter;
    private readonly string? trackerNamespace, appId;
    private readonly Subject? subject;
    private readonly DevicePlatforms platform;
    private readonly bool base64Encoded;
    private readonly IDefaultContextProvider? defaultContextProvider;
    private volatile ISessionService? session;

    public Tracker(IEmitter emitter, string? trackerNamespace, string? appId, Subject? subject, ISessionService? session,
        DevicePlatforms? platform, bool base64Encoded, IDefaultContextProvider? defaultContextProvider)
    {
        Utils.CheckArgument(emitter is not null, "Emitter cannot be null.");
        this.emitter = emitter!;
        this.trackerNamespace = trackerNamespace;
        this.appId = appId;
        this.subject = subject;
        this.session = session;
        this.platform = platform ?? DevicePlatforms.Mobile;
        this.base64Encoded = base64Encoded;
        this.defaultContextProvider = defaultContextProvider;
    }

    /// <summary>While it is off, events are dropped.</summary>
    public bool TrackingEnabled { get; set; }

    internal ISessionService? Session => session;

    public void StartEventTracking()
    {
        TrackingEnabled = true;
        emitter.Start();
    }

    public void StopEventTracking()
    {
        TrackingEnabled = false;
        emitter.Stop();
    }

    /// <summary>The session used until now is no longer checked.</summary>
    public void SetSession(ISessionService? newSession)
    {
        session?.StopChecker();
        session = newSession;
    }

    public void Track(IEvent newEvent)
    {
        if (!TrackingEnabled) return;
        newEvent.AddCustomContexts(defaultContextProvider?.GetContexts());
        if (emitter.Synchronous) ProcessEvent(newEvent);
        else ThreadPool.UnsafeQueueUserWorkItem(new Work(this, newEvent, RealWork.Begin()), preferLocal: false);
    }

    private void ProcessEvent(IEvent newEvent)
    {
        switch (newEvent.eventType)
        {
            case IEventType.SelfDescribingJson:
                var data = newEvent.GetPayload() as SelfDescribingJson
                    ?? throw new ArgumentException("An event without a schema cannot be sent.");
                ProcessEvent(new SelfDescribing(data).SetCustomContext(newEvent.GetContexts())
                    .SetTimestamp(newEvent.GetTimestamp()).SetEventId(newEvent.GetEventId()).Build());
                break;
            case IEventType.Base64Encoded:
                AddTrackerPayload((TrackerPayload)((SelfDescribing)newEvent).SetBase64Encode(base64Encoded).GetPayload(), newEvent);
                break;
            case IEventType.Normal:
                AddTrackerPayload((TrackerPayload)newEvent.GetPayload(), newEvent);
                break;
        }
    }

    private void AddTrackerPayload(TrackerPayload payload, IEvent newEvent)
    {
        payload.Add(Constants.PLATFORM, platform.Value);
        payload.Add(Constants.APP_ID, appId);
        payload.Add(Constants.NAMESPACE, trackerNamespace);
        payload.Add(Constants.TRACKER_VERSION, Payloads.Version.VERSION);
        payload.AddDict(subject?.GetPayload());

        IReadOnlyList<IContext> contexts = newEvent.GetContexts();
        if (session is { } current) contexts = [.. contexts, current.GetSessionContext(newEvent.GetEventId())];
        if (contexts.Count > 0)
            payload.AddJson(GetFinalContext(contexts).GetDictionary(), base64Encoded, Constants.CONTEXT_ENCODED, Constants.CONTEXT);

        if (Log.WantsVerbose)
        {
            Log.Verbose("Tracker: Sending event to the emitter.");
            Log.Verbose($" + Event: {payload}");
        }
        emitter.Add(payload);
    }

    private static SelfDescribingJson GetFinalContext(IReadOnlyList<IContext> contexts) =>
        new(Constants.SCHEMA_CONTEXTS, contexts.Select(context => context.GetJson().GetDictionary()).ToArray());

    private sealed class Work(Tracker tracker, IEvent newEvent, RealWork.Count counted) : IThreadPoolWorkItem
    {
        public void Execute()
        {
            try { tracker.ProcessEvent(newEvent); }
            catch (Exception error) { EngineLog.Error(error, tracker); }
            finally { counted.Dispose(); }
        }
    }
}
