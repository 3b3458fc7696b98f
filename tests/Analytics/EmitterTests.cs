using Analytics.Emitters;
using Analytics.Payloads;
using Analytics.Requests;
using Analytics.Storage;
using HttpMethod = Analytics.Requests.HttpMethod;

namespace Analytics.Tests;

public sealed class EmitterTests
{
    public EmitterTests() => JsonSerializer.SetBridge(new JsonSerializerBridge());

    private sealed class Client(Func<int, bool> answer) : IHttpClient
    {
        public readonly List<(HttpRequest Request, int Events, bool Oversize)> Sent = [];

        public AbstractRequest GetRequest(HttpRequest request, IReadOnlyList<Guid> rowIds, bool oversize,
            ConcurrentQueue<RequestResult> queue) =>
            new Call(this, request, rowIds, oversize, queue, answer);

        private sealed class Call(Client client, HttpRequest request, IReadOnlyList<Guid> rowIds, bool oversize,
            ConcurrentQueue<RequestResult> queue, Func<int, bool> answer)
            : AbstractRequest(request, rowIds, oversize, queue)
        {
            public override void Send()
            {
                client.Sent.Add((Request, RowIds.Count, Oversize));
                Report(answer(client.Sent.Count));
            }

            public override Task SendAsync() => throw new InvalidOperationException("no line");
        }
    }

    private static SyncEmitter Emitter(Client client, IStore store, HttpMethod method = HttpMethod.POST) =>
        new("collector.test", client, HttpProtocol.HTTPS, method, sendLimit: 20, byteLimitGet: 500, byteLimitPost: 52_000, store);

    private static TrackerPayload Sized(int bytes)
    {
        var payload = new TrackerPayload();
        payload.Add("x", new string('x', bytes - 8));
        return payload;
    }

    [Fact]
    public void Events_share_a_request_up_to_its_limit_and_oversized_events_are_sent_alone()
    {
        var client = new Client(_ => true);
        var store = new InMemoryEventStore(100);
        foreach (var size in new[] { 25_000, 60_000, 25_000, 25_000, 1_000 }) store.AddEvent(Sized(size));
        Emitter(client, store).Start();

        Assert.Equal([(1, true), (2, false), (2, false)], client.Sent.Select(sent => (sent.Events, sent.Oversize)));
        Assert.All(client.Sent.Skip(1), sent => Assert.True(sent.Request.Content!.Length <= 52_000));
        Assert.Equal("https://collector.test/com.snowplowanalytics.snowplow/tp2", client.Sent[0].Request.CollectorUri!.ToString());
        Assert.Equal(0, store.GetEventCount());
    }

    [Fact]
    public void Only_accepted_events_are_removed_from_the_store()
    {
        var client = new Client(sent => sent == 2);
        var store = new InMemoryEventStore(100);
        for (var i = 0; i < 3; i++) store.AddEvent(Sized(100 + i));
        Emitter(client, store, HttpMethod.GET).Start();

        // The three events are sent, and one is accepted. The other two are sent again and refused.
        Assert.Equal(5, client.Sent.Count);
        Assert.Equal(2, store.GetEventCount());
        Assert.All(client.Sent, sent => Assert.Contains("&stm=", sent.Request.CollectorUri!.Query));
    }

    [Fact]
    public async Task A_request_that_throws_counts_as_refused()
    {
        var emitter = Emitter(new Client(_ => true), new InMemoryEventStore(1));
        var row = new EventRow(Guid.NewGuid(), Sized(50));
        var result = Assert.Single(await emitter.SendRequestsAsync([row]));
        Assert.False(result.Success);
        Assert.Equal([row.GetRowId()], result.RowIds);
    }
}
