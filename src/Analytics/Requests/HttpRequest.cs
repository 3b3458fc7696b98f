namespace Analytics.Requests;

public enum HttpMethod { GET = 0, POST = 1 }

public enum HttpProtocol { HTTP = 0, HTTPS = 1 }

/// <param name="Content">The JSON body; null for GET.</param>
public sealed record HttpRequest(HttpMethod Method, Uri? CollectorUri, string? Content);

/// <param name="RowIds">The stored events that the request carried.</param>
public sealed record RequestResult(bool Success, IReadOnlyList<Guid> RowIds);

/// <summary>One request on its way. Whatever happens, it puts exactly one result into the queue.</summary>
/// <param name="oversize">It carries one event too large to be taken: that counts as sent, or it would block the others for ever.</param>
public abstract class AbstractRequest(HttpRequest request, IReadOnlyList<Guid> rowIds, bool oversize,
    ConcurrentQueue<RequestResult> resultQueue)
{
    protected HttpRequest Request { get; } = request;
    protected IReadOnlyList<Guid> RowIds { get; } = rowIds;
    protected bool Oversize { get; } = oversize;

    /// <summary>Blocks until the result is there.</summary>
    public abstract void Send();
    public abstract Task SendAsync();

    internal void Report(bool success) => resultQueue.Enqueue(new(success, RowIds));
}

public interface IHttpClient
{
    AbstractRequest GetRequest(HttpRequest request, IReadOnlyList<Guid> rowIds, bool oversize, ConcurrentQueue<RequestResult> resultQueue);
}
