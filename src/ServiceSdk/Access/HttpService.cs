using System.Text;
using Engine.Pictures;
using Engine.Time;
using Engine.Web;
using Foundation.Logging;
using ServiceSdk.Http;
using ServiceSdk.Identity;

namespace ServiceSdk.Access;

public sealed class HttpService : IHttpService
{
    private const int MostRedirects = 10;
    private const float PictureTimeOut = 30;
    private const string TokenHeader = "Authorization", ContentType = "Content-Type";
    private const string Json = "application/json", Bytes = "application/octet-stream", FormData = "application/x-www-form-urlencoded";

    private static readonly ILog log = LogManager.GetLogger<HttpService>();

    private readonly Func<AuthenticationProvider> findAuthentication;
    private AuthenticationProvider? authentication;

    /// <param name="findAuthentication">Asked when the service is initialized: the session sends requests itself.</param>
    internal HttpService(Func<AuthenticationProvider> findAuthentication) => this.findAuthentication = findAuthentication;

    /// <summary>The access keys of protected hosts; null until they are needed.</summary>
    internal OSTRELProvider? ContentKeys { get; set; }

    public void Initialize() => authentication = findAuthentication();

    public Task<HttpResponse> Get(string uri, Pairs? parameters, Pairs? headers, bool authenticate, float timeoutInSeconds) =>
        Send(new(HttpMethod.Get, uri, parameters, headers, authenticate, timeoutInSeconds));

    public Task<HttpResponse> Post(string uri, string? data, Pairs? form, Pairs? parameters, Pairs? headers, bool authenticate,
        float timeoutInSeconds) =>
        Send(new Request(HttpMethod.Post, uri, parameters, headers, authenticate, timeoutInSeconds).With(form,
            data is null ? null : Encoding.UTF8.GetBytes(data), Json));

    public Task<HttpResponse> Delete(string uri, Pairs? parameters, Pairs? headers, bool authenticate, float timeoutInSeconds) =>
        Send(new(HttpMethod.Delete, uri, parameters, headers, authenticate, timeoutInSeconds));

    public Task<HttpResponse> Put(string uri, string data, Pairs? parameters, Pairs? headers, bool authenticate, float timeoutInSeconds) =>
        Send(new Request(HttpMethod.Put, uri, parameters, headers, authenticate, timeoutInSeconds).With(null,
            Encoding.UTF8.GetBytes(data), Json));

    public Task<HttpResponse> Put(string uri, byte[]? data, Pairs? form, Pairs? parameters, Pairs? headers, bool authenticate,
        float timeoutInSeconds) =>
        Send(new Request(HttpMethod.Put, uri, parameters, headers, authenticate, timeoutInSeconds).With(form, data, Bytes));

    public Task<HttpResponse> Head(string uri, Pairs? parameters, Pairs? headers, bool authenticate, float timeoutInSeconds) =>
        Send(new(HttpMethod.Head, uri, parameters, headers, authenticate, timeoutInSeconds));

    public async Task<Texture?> GetTexture(string uri, Pairs? parameters, Pairs? headers, bool authenticate, float timeoutInSeconds)
    {
        var request = new Request(HttpMethod.Get, uri, parameters, headers, authenticate,
            timeoutInSeconds > 0 ? timeoutInSeconds : PictureTimeOut)
        {
            WantsBytes = true,
            MostBytes = Texture.LargestFile,
        };
        return (await Send(request)).RawData is { } picture ? await Texture.FromFileLater(picture) : null;
    }

    public async Task<byte[]?> GetBytes(string uri, Pairs? parameters, Pairs? headers, bool authenticate, float timeoutInSeconds) =>
        (await Send(new(HttpMethod.Get, uri, parameters, headers, authenticate, timeoutInSeconds) { WantsBytes = true })).RawData;

    private async Task<HttpResponse> Send(Request request)
    {
        if (!Uri.TryCreate(request.Uri, UriKind.Absolute, out var first))
            return new(0, Exception: new CoreNetworkException("Malformed URL"));
        if (!request.Authenticate) return await Exchange(request, first);
        request = request with { SessionEnd = authentication!.SessionEnd };
        if (authentication.IsTokenExpired())
        {
            var refresh = await authentication.RefreshSession();
            if (refresh.StatusCode is not (200 or 201))
            {
                log.Error($"Something went wrong when refreshing the session.  {refresh.StatusCode} : {refresh.Exception?.Message}");
                return refresh;
            }
        }
        var answer = await Exchange(request, first);
        if (answer.StatusCode != 401) return answer;
        // The service does not accept the token. Only the account service can say why: it may renew it, or the account was deleted
        // on another device, and the session ends.
        return await authentication.RefreshSession() switch
        {
            { StatusCode: 200 } => await Exchange(request, first),
            { Exception: SessionEndedException } ended => ended,
            _ => answer,
        };
    }

    private async Task<HttpResponse> Exchange(Request request, Uri first)
    {
        var began = Clock.RealNow;
        var uri = first;
        for (var step = 0; !HasEnded(request); step++)
        {
            var call = new WebCall(request.Method, WithParameters(uri, request.Parameters))
            {
                Body = request.Body,
                FollowsRedirects = false,
                MostBytes = request.MostBytes,
                // The time that earlier redirects took counts, too.
                TimeOut = request.TimeOut > 0 ? Math.Max(MathF.Floor(request.TimeOut) - (Clock.RealNow - began), 0.001) : 0,
            };
            call.Headers.AddRange(HeadersFor(uri, request, isFirstOrigin: SameOrigin(uri, first)));
            // What has left is not taken back at a sign-out: it may carry the last coins. Only its answer has come too late.
            await (request.SessionEnd is { } end ? Task.WhenAny(call.Send(), end) : call.Send());
            if (HasEnded(request)) break;
            if (call.Status is 301 or 302 or 303 or 307 or 308 && call.AnswerHeaders.GetValueOrDefault("Location") is { } location
                && step < MostRedirects && Uri.TryCreate(uri, location, out var next)
                && (next.Scheme == uri.Scheme || next.Scheme == Uri.UriSchemeHttps))
            {
                // The request is repeated at the new address, except after a 303, which only names a page to get.
                if (call.Status == 303 && request.Method != HttpMethod.Head)
                    request = request with { Method = HttpMethod.Get, Body = null };
                // Forms carry the user's credentials: another host must not get them.
                if (request is { Body: not null, BodyType: FormData } && !SameOrigin(next, first)) return Answer(call, request, uri);
                uri = next;
                continue;
            }
            return Answer(call, request, uri);
        }
        return new(0, Exception: new SessionEndedException());
    }

    /// <summary>Whether the user for whom the request was made has signed out: no other one may send it, or get its answer.</summary>
    private bool HasEnded(Request request) => request.SessionEnd is { } end && end != authentication!.SessionEnd;

    private static HttpResponse Answer(WebCall call, Request request, Uri uri)
    {
        // Queries carry codes and people's names, which must not get into logs.
        if (call.TookTooLong)
            return new(504,
                Exception: new TimeoutException(
                    $"Request timed out after {request.TimeOut} seconds. Uri: {uri.GetLeftPart(UriPartial.Path)}"));
        if (call.Status is >= 200 and < 300 && IsWebPage(call))
            return new(502, Exception: new CoreNetworkException("A web page has answered in place of the service"));
        var error = call.Status == 0 || call.Result == WebResult.DataError ? new CoreNetworkException(call.Error) : null;
        return request.WantsBytes
            ? new(call.Status, RawData: call.Status == 200 ? call.Bytes : null, Exception: error, Headers: call.AnswerHeaders)
            : new(call.Status, Data: error is null ? call.Text : null, Exception: error, Headers: call.AnswerHeaders);
    }

    /// <summary>
    /// The networks of hotels and trains answer everything with their own log-in page. Services answer with data, never with
    /// pages.
    /// </summary>
    private static bool IsWebPage(WebCall call) => call.AnswerHeaders.GetValueOrDefault(ContentType) is { } type
        && (type.StartsWith("text/html", StringComparison.OrdinalIgnoreCase) || type.Contains("xhtml", StringComparison.OrdinalIgnoreCase));

    /// <summary>
    /// The headers for one host. Credentials go to no other host than theirs: the user's token to the first host, if the
    /// caller asks for it, and to hosts that have a key; each key to its own host; and credentials that the caller has added
    /// to the first host only.
    /// </summary>
    private IEnumerable<(string, string)> HeadersFor(Uri uri, Request request, bool isFirstOrigin)
    {
        var headers = new OrderedDictionary<string, string>(StringComparer.OrdinalIgnoreCase);
        foreach (var (name, value) in request.Headers ?? [])
        {
            if (name.Length == 0) log.Warn($"For HTTP Request {uri.GetLeftPart(UriPartial.Path)} cannot set empty name key for header.");
            else headers[name] = value;
        }
        if (request.Body is not null) headers.TryAdd(ContentType, request.BodyType);
        if (!isFirstOrigin || uri.Scheme != Uri.UriSchemeHttps && !uri.IsLoopback)
        {
            headers.Remove(TokenHeader);
            headers.Remove(OSTRELProvider.Header);
        }
        var key = ContentKeys?.GetAuthenticationToken(uri) ?? default;
        if (request.Authenticate && isFirstOrigin || key.Value is { Length: > 0 })
        {
            log.Info("Authentication enabled for request.");
            if (authentication!.GetAuthenticationToken(uri) is { Value.Length: > 0 } token) headers[token.Name] = token.Value;
            if (key.Value is { Length: > 0 }) headers[key.Name] = key.Value;
        }
        else log.Info("Authentication disabled for request.");
        return headers.Select(header => (header.Key, header.Value));
    }

    /// <summary>The given parameters, followed by those of the address itself.</summary>
    private static string WithParameters(Uri uri, Pairs? parameters)
    {
        var own = uri.Query.TrimStart('?').Split('&', StringSplitOptions.RemoveEmptyEntries);
        if (parameters is { Count: > 0 })
            own = [parameters.Encode(),
                .. own.Where(pair => !parameters.ContainsKey(Uri.UnescapeDataString(pair.Split('=')[0])))];
        return uri.GetLeftPart(UriPartial.Path) + (own.Length > 0 ? "?" : "") + string.Join('&', own);
    }

    private static bool SameOrigin(Uri a, Uri b) => a.Scheme == b.Scheme && a.Authority == b.Authority;

    private sealed record Request(HttpMethod Method, string Uri, Pairs? Parameters, Pairs? Headers, bool Authenticate, float TimeOut)
    {
        /// <summary>The end of the session to which the request belongs; null if it is nobody's.</summary>
        public Task? SessionEnd { get; init; }
        public byte[]? Body { get; init; }
        public string BodyType { get; init; } = "";
        public bool WantsBytes { get; init; }
        public long MostBytes { get; init; } = 64 << 20;

        public Request With(Pairs? form, byte[]? body, string type) => form is null
            ? this with { Body = body ?? [], BodyType = type }
            : this with { Body = Encoding.UTF8.GetBytes(form.Encode()), BodyType = FormData };
    }
}
