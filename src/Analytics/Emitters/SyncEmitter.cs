/*
 * Two emitters without a permanent thread: each stores an added event first and sends once the
 * store holds SendLimit events. Both loops read a batch, send it and settle it, until the store is
 * empty or the collector took nothing. SyncEmitter runs the loop inside Add or Start, WebGlEmitter
 * in a task of which one at most is active.
 */
using Analytics.Logging;
using Analytics.Payloads;
using Analytics.Requests;
using Analytics.Storage;
using Engine.Time;

namespace Analytics.Emitters;

/// <summary>Sends on the caller's thread as soon as there is enough for a batch.</summary>
public sealed class SyncEmitter(string? endpoint, IHttpClient httpClient, HttpProtocol protocol, HttpMethod method, int sendLimit,
    long byteLimitGet, long byteLimitPost, IStore eventStore)
    : AbstractEmitter(endpoint, httpClient, protocol, method, sendLimit, byteLimitGet, byteLimitPost, eventStore)
{
    public override bool Synchronous => true;
    public override bool IsSending => false;

    public override void Add(TrackerPayload payload)
    {
        EventStore.AddEvent(payload);
        // With a limit of 10, nine events just wait and the tenth sends. After a failure the count
        // stays up, so the next Add tries again.
        if (EventStore.GetEventCount() >= SendLimit) Start();
    }

    /// <summary>
    /// Does not look at the limit, so a direct call also sends a batch that is not yet full.
    /// </summary>
    public override void Start()
    {
        Log.Debug("Emitter: EmitLoop starting...");
        while (EventStore.GetEvents(SendLimit) is { Count: > 0 } rows)
        {
            Log.Debug($"Emitter: Event count: {rows.Count}");
            if (!Settle(SendRequests(rows), "exiting loop.", ", checking for more...")) break;
        }
        Log.Debug("Emitter: EmitLoop ended.");
    }

    public override void Stop() { }
}

/// <summary>Sends like <see cref="SyncEmitter"/>, but without blocking the caller.</summary>
public sealed class WebGlEmitter : AbstractEmitter
{
    /// <summary>
    /// Completed from the beginning, so that the first Start gets past its check.
    /// </summary>
    private Task loop = Task.CompletedTask;

    /// <summary>
    /// The base constructor runs before the endpoint is checked, so a default store has been
    /// created by then.
    /// </summary>
    public WebGlEmitter(string? endpoint, HttpProtocol protocol, HttpMethod method, int sendLimit, long byteLimitGet, long byteLimitPost,
        IStore? eventStore)
        : base(endpoint, new ReadyHttpClient(), protocol, method, sendLimit, byteLimitGet, byteLimitPost,
            eventStore ?? new EventStore(DefaultDatabase, true)) =>
        Utils.CheckArgument(!string.IsNullOrEmpty(endpoint), "Endpoint cannot be null or empty.");

    public override bool Synchronous => false;
    public override bool IsSending => false;

    public override void Add(TrackerPayload payload)
    {
        EventStore.AddEvent(payload);
        if (EventStore.GetEventCount() >= SendLimit) Start();
    }

    public override void Start()
    {
        // The check and the assignment must be one step, or two threads could both find the old
        // loop finished.
        lock (EventStore)
        {
            // One loop sends everything; a second would send it twice.
            if (!loop.IsCompleted) return;
            loop = Task.Run(EmitLoop);
            loop.Unawaited();
        }
    }

    /// <summary>
    /// Does not end a loop that is running; it goes on until its own conditions stop it.
    /// </summary>
    public override void Stop() { }

    private async Task EmitLoop()
    {
        // Held until the loop ends, also by an exception, so the sending counts as work in
        // progress throughout.
        using var counted = RealWork.Begin();
        Log.Debug("Emitter: EmitLoop starting...");
        while (EventStore.GetEvents(SendLimit) is { Count: > 0 } rows)
        {
            Log.Debug($"Emitter: Event count: {rows.Count}");
            if (!Settle(await SendRequestsAsync(rows).ConfigureAwait(false), "exiting loop.", ", checking for more...")) break;
        }
        Log.Debug("Emitter: EmitLoop ended.");
    }
}
