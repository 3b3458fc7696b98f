/*
 * Turns stored rows into HTTP requests, sends them one after another and deletes from the store
 * what was accepted. A subclass decides when to send: it reads up to SendLimit rows from
 * EventStore, passes them to SendRequests or SendRequestsAsync, and gives the results to Settle,
 * whose answer tells it whether to go on. GET makes one request per row, POST packs rows into
 * batches by estimated size. The requests of one call share a result queue, and row ids travel
 * with each request so that Settle knows what to delete.
 */
using System.Globalization;
using Analytics.Logging;
using Analytics.Payloads;
using Analytics.Requests;
using Analytics.Storage;

namespace Analytics.Emitters;

public interface IEmitter
{
    /// <summary>Events are processed on the caller's thread.</summary>
    bool Synchronous { get; }
    void Add(TrackerPayload payload);
    void Start();
    void Stop();
}

/// <summary>Packs stored events into as few requests as the collector's limits allow.</summary>
public abstract class AbstractEmitter : IEmitter
{
    /// <summary>The length of a POST body without events.</summary>
    protected const int POST_WRAPPER_BYTES = 88;

    /// <summary>What the sent time adds to each event.</summary>
    protected const int POST_STM_BYTES = 22;

    /// <summary>Milliseconds to wait after an attempt in which the collector took no event.</summary>
    protected const int FAIL_INTERVAL = 10_000;

    protected const string DefaultDatabase = "tracker_events_lite.db";

    /// <summary>
    /// Null if no endpoint was given; requests are then still built, but without an address.
    /// </summary>
    private readonly Uri? collectorUri;
    private readonly HttpMethod httpMethod;
    /// <summary>
    /// The GET limit just marks a request as oversize; the POST limit also decides where a batch
    /// ends.
    /// </summary>
    private readonly long byteLimitGet, byteLimitPost;
    private readonly IHttpClient httpClient;

    protected AbstractEmitter(string? endpoint, IHttpClient httpClient, HttpProtocol protocol, HttpMethod method, int sendLimit,
        long byteLimitGet, long byteLimitPost, IStore eventStore)
    {
        collectorUri = MakeCollectorUri(endpoint, protocol, method);
        (this.httpClient, httpMethod, SendLimit) = (httpClient, method, sendLimit);
        (this.byteLimitGet, this.byteLimitPost, EventStore) = (byteLimitGet, byteLimitPost, eventStore);
    }

    protected int SendLimit { get; }
    protected IStore EventStore { get; }

    public abstract bool Synchronous { get; }
    public abstract bool IsSending { get; }
    public abstract void Add(TrackerPayload payload);
    public abstract void Start();
    public abstract void Stop();

    /// <summary>
    /// Builds all requests before the first is sent. The results are taken without waiting at the
    /// end, so a request has to report before Send returns, or its rows are missing from the list.
    /// </summary>
    public List<RequestResult> SendRequests(IReadOnlyList<EventRow> rows)
    {
        var results = new ConcurrentQueue<RequestResult>();
        foreach (var request in GetHttpRequests(rows, results))
        {
            try { request.Send(); }
            catch (Exception error)
            {
                Complain(error);
                // An exception ends this request alone: it is reported as failed, and the loop
                // goes on with the next.
                request.Report(success: false);
            }
        }
        return results.TakeAll();
    }

    /// <summary>
    /// Awaits each request before starting the next, so they go out in order and never overlap. The
    /// code after an await may continue on another thread.
    /// </summary>
    public async Task<List<RequestResult>> SendRequestsAsync(IReadOnlyList<EventRow> rows)
    {
        var results = new ConcurrentQueue<RequestResult>();
        foreach (var request in GetHttpRequests(rows, results))
        {
            try { await request.SendAsync().ConfigureAwait(false); }
            catch (Exception error)
            {
                Complain(error);
                request.Report(success: false);
            }
        }
        return results.TakeAll();
    }

    /// <summary>Removes what the collector took from the store. Returns false if it took nothing of what was sent.</summary>
    /// <param name="afterNone">What the log says of the next step then.</param>
    /// <param name="afterAll">The same if the collector took everything.</param>
    protected bool Settle(IReadOnlyCollection<RequestResult> results, string afterNone, string afterAll)
    {
        var accepted = results.Where(static result => result.Success).SelectMany(static result => result.RowIds).ToList();
        // Counts rows, not requests: if a request with 3 rows succeeds and two with 2 and 1 rows
        // fail, accepted and failed are both 3.
        var failed = results.Sum(static result => result.RowIds.Count) - accepted.Count;
        // Rows of failed results stay in the store, where a later read can find them again.
        EventStore.DeleteEvents(accepted);
        Log.Debug("Emitter: event sending results.");
        Log.Debug($" + Successful: {accepted.Count}");
        Log.Debug($" + Failure: {failed}");
        if (failed == 0) Log.Debug("Emitter: All events sent successfully" + afterAll);
        else if (accepted.Count == 0) Log.Error("Emitter: All events failed to send; " + afterNone);
        // Partial success counts as progress, so callers carry on and retry the rest. An empty
        // list of results also gives true, as nothing failed.
        return failed == 0 || accepted.Count > 0;
    }

    /// <summary>
    /// The endpoint must come without a scheme, because one is put in front here. Text that does
    /// not form a valid address makes the Uri constructor throw, and with it the emitter's.
    /// </summary>
    private static Uri? MakeCollectorUri(string? endpoint, HttpProtocol protocol, HttpMethod method)
    {
        if (string.IsNullOrWhiteSpace(endpoint)) return null;
        var path = method == HttpMethod.POST ? Constants.POST_URI_SUFFIX : Constants.GET_URI_SUFFIX;
        return new($"{(protocol == HttpProtocol.HTTPS ? "https" : "http")}://{endpoint}{path}");
    }

    private List<AbstractRequest> GetHttpRequests(IReadOnlyList<EventRow> rows, ConcurrentQueue<RequestResult> results) =>
        httpMethod == HttpMethod.GET ? GetHttpGetRequests(rows, results) : GetHttpPostRequests(rows, results);

    private List<AbstractRequest> GetHttpGetRequests(IReadOnlyList<EventRow> rows, ConcurrentQueue<RequestResult> results)
    {
        var requests = new List<AbstractRequest>();
        foreach (var row in rows)
        {
            // Measured before the sent time is set below, so the constant accounts for it: 1000
            // bytes count as 1022. A size equal to the limit is not oversize.
            var size = row.GetPayload().GetByteSize() + POST_STM_BYTES;
            Log.Debug($"Emitter: Sending GET with byte-size: {size}");
            var entries = row.GetPayload().GetDictionary();
            entries[Constants.SENT_TIMESTAMP] = Now();
            var address = collectorUri is null ? null : new Uri(collectorUri + Utils.ToQueryString(entries));
            requests.Add(httpClient.GetRequest(new(HttpMethod.GET, address, null), [row.GetRowId()], size > byteLimitGet, results));
        }
        return requests;
    }

    /// <summary>
    /// Fills batches greedily in row order: a row joins the open batch unless that would pass the
    /// limit, in which case the batch is closed and the row starts the next.
    /// </summary>
    private List<AbstractRequest> GetHttpPostRequests(IReadOnlyList<EventRow> rows, ConcurrentQueue<RequestResult> results)
    {
        var requests = new List<AbstractRequest>();
        var batch = new List<EventRow>();
        long batchSize = 0;
        foreach (var row in rows)
        {
            var size = row.GetPayload().GetByteSize() + POST_STM_BYTES;
            // A row too big even for a body of its own goes alone, marked as oversize. With a
            // limit of 1000, a payload of 890 bytes just fits (890 + 22 + 88), one of 891 does
            // not. The open batch is left as it is, so this request can precede that of earlier
            // rows.
            if (size + POST_WRAPPER_BYTES > byteLimitPost)
            {
                Log.Debug($"Emitter: Single event exceeds byte limit: {size + POST_WRAPPER_BYTES} is > {byteLimitPost}");
                Log.Debug($"Sending POST with byte-size: {size + POST_WRAPPER_BYTES}");
                requests.Add(GetPOSTRequest([row], oversize: true, results));
                continue;
            }
            var total = batchSize + size + POST_WRAPPER_BYTES + (batch.Count - 1);
            if (total > byteLimitPost)
            {
                Log.Debug($"Emitter: Byte limit reached: {total} is > {byteLimitPost}");
                // The batch has at least one row here, since a row that fits alone cannot pass the
                // limit with an empty batch.
                Close();
            }
            batch.Add(row);
            // Sums the rows alone; the wrapper is added wherever a total is needed, so it is not
            // counted once per row.
            batchSize += size;
        }
        // Sends the last, partly filled batch; without rows there is no request.
        if (batch.Count > 0) Close();
        return requests;

        void Close()
        {
            // The count less one stands for the commas between events: three rows of 100 bytes
            // give 300 + 88 + 2 = 390.
            Log.Debug($"Emitter: Sending POST with byte-size: {batchSize + POST_WRAPPER_BYTES + (batch.Count - 1)}");
            requests.Add(GetPOSTRequest(batch, oversize: false, results));
            (batch, batchSize) = ([], 0);
        }
    }

    private AbstractRequest GetPOSTRequest(List<EventRow> batch, bool oversize, ConcurrentQueue<RequestResult> results)
    {
        // One time for the whole batch, taken when the request is built, which is before any
        // request of this call is sent.
        var sent = Now();
        var events = batch.ConvertAll(row => row.GetPayload().GetDictionary());
        foreach (var entries in events) entries[Constants.SENT_TIMESTAMP] = sent;
        var body = new SelfDescribingJson(Constants.SCHEMA_PAYLOAD_DATA, events).ToString();
        return httpClient.GetRequest(new(HttpMethod.POST, collectorUri, body), batch.ConvertAll(row => row.GetRowId()), oversize, results);
    }

    /// <summary>
    /// The invariant culture keeps the number's text the same whatever the machine's regional
    /// settings.
    /// </summary>
    private static string Now() => Utils.GetTimestamp().ToString(CultureInfo.InvariantCulture);

    private static void Complain(Exception error)
    {
        Log.Debug($"Emitter: caught exception in request: {error.Message}");
        Log.Debug($"Emitter: exception trace: {error.StackTrace}");
    }
}
