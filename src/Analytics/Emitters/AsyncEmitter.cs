using Analytics.Logging;
using Analytics.Payloads;
using Analytics.Requests;
using Analytics.Storage;
using Engine.Motion;
using Engine.Time;

namespace Analytics.Emitters;

/// <summary>
/// Stores and sends on two threads of its own: one moves what is added into the store, one sends what is there. Each
/// start has its own pair, so that an old one that is still asleep never does the work twice.
/// </summary>
public sealed class AsyncEmitter(string? endpoint, IHttpClient httpClient, HttpProtocol protocol, HttpMethod method, int sendLimit,
    long byteLimitGet, long byteLimitPost, IStore? eventStore)
    : AbstractEmitter(endpoint, httpClient, protocol, method, sendLimit, byteLimitGet, byteLimitPost,
        eventStore ?? new EventStore(DefaultDatabase, true))
{
    // Guards every call of the store; sending happens outside it.
    private readonly object emitLock = new();
    private readonly ConcurrentQueue<Added> payloadQueue = new();
    private volatile object? run;

    // While there is something to send, unless the sender pauses, a clock that is driven by hand stands still.
    private RealWork.Count? busy;
    private bool isPausing;

    public override bool Synchronous => false;
    public override bool IsSending => run is not null;

    public override void Add(TrackerPayload payload)
    {
        // Under the same lock as the end of a run: nothing gets into the queue after a stop has emptied it.
        lock (payloadQueue)
            if (IsSending) payloadQueue.Enqueue(new(payload, RealWork.Begin()));
    }

    public override void Start()
    {
        lock (emitLock)
        {
            if (run is not null) return;
            var mine = run = new object();
            isPausing = false;
            new Thread(() => EmitLoop(mine)) { Name = "Analytics sender", IsBackground = true }.Start();
            new Thread(() => ConsumeEvents(mine)) { Name = "Analytics store", IsBackground = true }.Start();
        }
    }

    /// <summary>What was added but not yet stored is stored now: the program may be about to end.</summary>
    public override void Stop()
    {
        lock (emitLock)
        {
            if (run is null) return;
            lock (payloadQueue) run = null;
            foreach (var added in payloadQueue.TakeAll()) Store(added);
            Rest();
            Monitor.PulseAll(emitLock);
        }
        payloadQueue.Wake();
    }

    /// <summary>Forgets everything that has not been sent, also what is still on its way into the store.</summary>
    public void Clear()
    {
        lock (emitLock)
        {
            foreach (var added in payloadQueue.TakeAll()) added.Counted.Dispose();
            EventStore.ClearAllEvents();
        }
    }

    private void ConsumeEvents(object mine)
    {
        Log.Debug("Emitter: Event consumer starting up");
        while (payloadQueue.WaitForItem(() => run != mine))
        {
            lock (emitLock)
            {
                // A call of <see cref="Stop"/> or <see cref="Clear"/> finds each event in the queue or in the store, never in between.
                if (run != mine) break;
                foreach (var added in payloadQueue.TakeAll()) Store(added);
                Monitor.PulseAll(emitLock);
            }
        }
        Log.Debug("Emitter: Event consumer shutting down...");
    }

    private void Store(Added added)
    {
        // On a full disk the event is lost, and nothing else.
        try { EventStore.AddEvent(added.Payload); }
        catch (Exception error) { Log.Error($"Emitter: An event could not be stored: {error.Message}"); }
        if (!isPausing) Work();
        added.Counted.Dispose();
    }

    private void Work() => busy ??= RealWork.Begin();

    private void Rest()
    {
        busy?.Dispose();
        busy = null;
    }

    private void EmitLoop(object mine)
    {
        Log.Debug("Emitter: EmitLoop starting up");
        while (run == mine)
        {
            try
            {
                if (NextEvents(mine) is { Count: > 0 } rows && !Send(rows)) Pause(mine);
            }
            catch (Exception error)
            {
                Log.Error($"Emitter: Sending stumbled: {error}");
                Pause(mine);
            }
        }
        Log.Debug("Emitter: EmitLoop shutting down...");
    }

    private List<EventRow> NextEvents(object mine)
    {
        lock (emitLock)
        {
            while (run == mine && EventStore.GetEventCount() == 0)
            {
                Rest();
                Monitor.Wait(emitLock);
            }
            return run == mine ? EventStore.GetEvents(SendLimit) : [];
        }
    }

    private bool Send(List<EventRow> rows)
    {
        Log.Debug($"Emitter: Event count: {rows.Count}");
        var results = SendRequests(rows);
        lock (emitLock) return Settle(results, "pausing emitter for ten seconds...", "; waiting for more...");
    }

    private void Pause(object mine)
    {
        lock (emitLock)
        {
            isPausing = true;
            // The app's clock ends the pause; this thread only waits for that. The clock may go on once the end is on its way.
            Loop.Post(() => Tween.Later(FAIL_INTERVAL / 1000.0, () => GoOn(mine)).InRealTime());
            Rest();
            while (run == mine && isPausing) Monitor.Wait(emitLock);
        }
    }

    private void GoOn(object mine)
    {
        lock (emitLock)
        {
            if (run != mine) return;
            isPausing = false;
            Work();
            Monitor.PulseAll(emitLock);
        }
    }

    private sealed record Added(TrackerPayload Payload, RealWork.Count Counted);
}
