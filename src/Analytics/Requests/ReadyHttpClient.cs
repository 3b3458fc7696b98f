using System.Net.Http;
using System.Net.Http.Headers;
using System.Text;
using Analytics.Emitters;
using Engine;
using Engine.Devices;

namespace Analytics.Requests;

/// <summary>Sends the emitters' requests over one shared client.</summary>
public sealed class ReadyHttpClient : IHttpClient
{
    public AbstractRequest GetRequest(HttpRequest request, IReadOnlyList<Guid> rowIds, bool oversize, ConcurrentQueue<RequestResult> resultQueue) =>
        new ReadyRequest(request, rowIds, oversize, resultQueue);
}

public sealed class ReadyRequest(HttpRequest request, IReadOnlyList<Guid> rowIds, bool oversize, ConcurrentQueue<RequestResult> resultQueue)
    : AbstractRequest(request, rowIds, oversize, resultQueue)
{
    // A followed redirect would turn the events into an empty GET, and its answer would delete them unread.
    private static readonly HttpClient client = new(new SocketsHttpHandler { AllowAutoRedirect = false, UseCookies = false }) { Timeout = TimeSpan.FromSeconds(10) };

    public override void Send()
    {
        var status = 400;
        try
        {
            using var message = Message();
            using var answer = client.Send(message, HttpCompletionOption.ResponseHeadersRead);
            status = (int)answer.StatusCode;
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
            using var answer = await client.SendAsync(message, HttpCompletionOption.ResponseHeadersRead).ConfigureAwait(false);
            status = (int)answer.StatusCode;
        }
        catch (Exception error) { Complain(error); }
        AddToResultQueue(status);
    }

    internal void AddToResultQueue(int status) => Report(Oversize || status is >= 200 and <= 299);

    private HttpRequestMessage Message() => new()
    {
        Method = Request.Method == HttpMethod.POST ? System.Net.Http.HttpMethod.Post : System.Net.Http.HttpMethod.Get,
        RequestUri = !Device.HasNetwork ? throw new IOException("There is no network.")
            : Request.CollectorUri ?? throw new InvalidOperationException("The collector has no address."),
        Content = Request.Content is { } body ? new StringContent(body, Encoding.UTF8, new MediaTypeHeaderValue("application/json", "utf-8")) : null,
    };

    private void Complain(Exception error) => EngineLog.Error($"The analytics collector cannot be reached: {error.Message}");
}
