using System.Net;
using App.Utility;
using App.Utility.Texts;
using Engine.Pictures;
using Foundation.Logging;
using Newtonsoft.Json;
using Newtonsoft.Json.Linq;
using ServiceSdk.Http;

namespace App.AccountService;

/// <summary>
/// Sends JSON requests in the user's language, optionally with the user's authorization. Methods return null if a request
/// fails.
/// </summary>
public interface IHttpServiceFacade
{
    /// <param name="refused">Called if the service will never take this request, so that it need not be sent again.</param>
    Task<T?> Post<T>(string baseEndPoint, string endPoint, JToken data, bool useAuthorization, Action? refused = null);
    Task<T?> Get<T>(string baseEndPoint, string endPoint, bool useAuthorization);
    Task<Texture?> GetTexture(string url, bool useAuthorization);
}

public sealed class HttpServiceFacade(IHttpService httpService, ISessionFacade sessionFacade) : IHttpServiceFacade
{
    private const float Timeout = 10;
    private const int MaxLogCharacters = 200;

    /// <summary>The characters a second with which a photo still arrives: on a slow network it takes longer than a question.</summary>
    private const int SlowestUpload = 4000;

    /// <summary>These are about what was sent. Others are about who sends it or when, which can change.</summary>
    private static readonly HttpStatusCode[] refusals =
    [
        HttpStatusCode.BadRequest, HttpStatusCode.Conflict, HttpStatusCode.RequestEntityTooLarge, HttpStatusCode.UnsupportedMediaType,
        HttpStatusCode.UnprocessableEntity,
    ];

    private readonly IMoskLogger logger = new MoskLogger<HttpServiceFacade>();

    /// <summary>
    /// Whether requests are authenticated by the service, which renews an expired token first. Without this, sharing would
    /// fail after an hour.
    /// </summary>
    private bool IsSignedIn => sessionFacade.GetAccessToken() is { Length: > 0 };

    public async Task<T?> Get<T>(string baseEndPoint, string endPoint, bool useAuthorization)
    {
        var uri = baseEndPoint + endPoint;
        logger.Verbose($"Sending HTTP Get. URL: {uri}, authorization: {useAuthorization}.");
        return Create<T>(uri, await AskAgainIfSessionEnds(useAuthorization, static answer => !answer.IsSuccessfulHttpRequest(),
            (headers, authenticate) =>
                httpService.Get(uri, headers: headers, authenticate: authenticate, timeoutInSeconds: Timeout)));
    }

    public async Task<T?> Post<T>(string baseEndPoint, string endPoint, JToken data, bool useAuthorization, Action? refused = null)
    {
        var (uri, body) = (baseEndPoint + endPoint, data.ToString());
        logger.Verbose($"Sending HTTP Post. URL: {uri}, authorization: {useAuthorization}, body: {ToShortenedLogString(body)}.");
        var answer = await httpService.Post(uri, body, headers: GenerateHeaders(useAuthorization),
            authenticate: useAuthorization && IsSignedIn, timeoutInSeconds: Timeout + body.Length / SlowestUpload);
        if (refusals.Contains((HttpStatusCode)answer.StatusCode)) refused?.Invoke();
        return Create<T>(uri, answer);
    }

    public async Task<Texture?> GetTexture(string url, bool useAuthorization)
    {
        logger.Verbose($"Sending HTTP GetTexture: URL: {url}, authorization: {useAuthorization}.");
        var texture = await AskAgainIfSessionEnds(useAuthorization, static answer => answer is null, (headers, authenticate) =>
            httpService.GetTexture(url, headers: headers, authenticate: authenticate, timeoutInSeconds: Timeout));
        if (texture is null) logger.Error($"HTTP GetTexture failed. URL: {url}, reason: Unknown.");
        else logger.Debug($"HTTP GetTexture succeeded. URL: {url}.");
        return texture;
    }

    public Pairs GenerateHeaders(bool useAuthorization)
    {
        var headers = new Pairs
        {
            ["Content-Type"] = "application/json",
            ["Accept"] = "application/json",
            ["Accept-Language"] = LocalizationManagerFacade.CurrentLocale.ContentLocale.ToLowerInvariant(),
        };
        if (useAuthorization) headers["Authorization"] = "Bearer " + sessionFacade.GetAccessToken();
        return headers;
    }

    /// <summary>
    /// A session that ends takes the answers to its requests with it. What everybody may see, such as shared photos, comes without one.
    /// </summary>
    private async Task<T> AskAgainIfSessionEnds<T>(bool useAuthorization, Predicate<T> hasFailed, Func<Pairs, bool, Task<T>> ask)
    {
        var isSignedIn = useAuthorization && IsSignedIn;
        var answer = await ask(GenerateHeaders(useAuthorization), isSignedIn);
        return isSignedIn && !IsSignedIn && hasFailed(answer) ? await ask(GenerateHeaders(useAuthorization), false) : answer;
    }

    internal static string ToShortenedLogString(string text) => text.Length > MaxLogCharacters ? text[..MaxLogCharacters] + "..." : text;

    private T? Create<T>(string uri, HttpResponse response)
    {
        if (response.IsSuccessfulHttpRequest())
        {
            logger.Debug($"HTTP succeeded. URL: {uri}, response: {response.Data}.");
            return JsonConvert.DeserializeObject<T>(response.Data ?? "", PrivateSettersContractResolver.Settings);
        }
        logger.Error($"HTTP failed. URL: {uri}, reason: {response.GetErrorMessage()}.");
        return default;
    }
}
