using System.Net;
using System.Net.Http;
using System.Net.Http.Headers;
using System.Text;
using Engine;
using Engine.Devices;
using Engine.Web;

namespace Analytics.Requests;

/// <summary>Sends the emitters' requests over one shared client.</summary>
public sealed class ReadyHttpClient : IHttpClient
{
    public AbstractRequest GetRequest(HttpRequest request, IReadOnlyList<Guid> rowIds, bool oversize,
        ConcurrentQueue<RequestResult> resultQueue) =>
        new ReadyRequest(request, rowIds, oversize, resultQueue);
}

public sealed class ReadyRequest(HttpRequest request, IReadOnlyList<Guid> rowIds, bool oversize, ConcurrentQueue<RequestResult> resultQueue)
    : AbstractRequest(request, rowIds, oversize, resultQueue)
{
    private static readonly TimeSpan timeOut = TimeSpan.FromSeconds(10);

    public override void Send()
    {
        var status = 400;
        try
        {
            using var message = Message();
            using var patience = new CancellationTokenSource(timeOut);
            using var answer = WebCall.ClientFor(message.RequestUri!).Send(message, HttpCompletionOption.ResponseHeadersRead,
                patience.Token);
            status = StatusOf(answer);
        }
        catch (Exception error) { Complain(error); }
        AddToResultQueue(status);
    }

    public override async Task SendAsync()
    {
        var status = 400;
        try
        {
            using var message = Message();
            using var patience = new CancellationTokenSource(timeOut);
            using var answer = await WebCall.ClientFor(message.RequestUri!)
                .SendAsync(message, HttpCompletionOption.ResponseHeadersRead, patience.Token).ConfigureAwait(false);
            status = StatusOf(answer);
        }
        catch (Exception error) { Complain(error); }
        AddToResultQueue(status);
    }

    /// <summary>The networks of hotels answer with their own log-in page, which must not delete the events, either.</summary>
    private static int StatusOf(HttpResponseMessage answer) =>
        answer.Content.Headers.ContentType?.MediaType == "text/html" ? (int)HttpStatusCode.BadGateway : (int)answer.StatusCode;

    // A followed redirect would have turned the events into an empty GET: its answer must not delete them unread.
    internal void AddToResultQueue(int status) => Report(Oversize || status is >= 200 and <= 299);

    private HttpRequestMessage Message() => new()
    {
        Method = Request.Method == HttpMethod.POST ? System.Net.Http.HttpMethod.Post : System.Net.Http.HttpMethod.Get,
        RequestUri = !Device.HasNetwork ? throw new IOException("There is no network.")
            : Request.CollectorUri ?? throw new InvalidOperationException("The collector has no address."),
        Content = Request.Content is { } body
            ? new StringContent(body, Encoding.UTF8, new MediaTypeHeaderValue("application/json", "utf-8"))
            : null,
    };

    private void Complain(Exception error) => EngineLog.Error($"The analytics collector cannot be reached: {error.Message}");
}
