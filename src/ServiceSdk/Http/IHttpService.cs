using Engine.Pictures;

namespace ServiceSdk.Http;

/// <summary>
/// Requests to the services. They never fail: what went wrong stands in the answer. The address's own query stays,
/// unless the parameters have the same names.
/// </summary>
/// <remarks>
/// With authenticate the request carries the user's access token, which is renewed before if it has expired. If the user signs out before
/// the answer, there is none any more: status 0 with a <see cref="SessionEndedException"/>. A time-out of 0 waits for as long as it takes.
/// </remarks>
public interface IHttpService
{
    void Initialize();

    Task<HttpResponse> Get(string uri, Pairs? parameters = null, Pairs? headers = null, bool authenticate = false,
        float timeoutInSeconds = 0);
    Task<HttpResponse> Post(
        string uri, string? data, Pairs? form = null, Pairs? parameters = null, Pairs? headers = null, bool authenticate = false,
        float timeoutInSeconds = 0);
    Task<HttpResponse> Delete(string uri, Pairs? parameters = null, Pairs? headers = null, bool authenticate = false,
        float timeoutInSeconds = 0);
    Task<HttpResponse> Put(string uri, string data, Pairs? parameters = null, Pairs? headers = null, bool authenticate = false,
        float timeoutInSeconds = 0);
    Task<HttpResponse> Put(
        string uri, byte[]? data, Pairs? form = null, Pairs? parameters = null, Pairs? headers = null, bool authenticate = false,
        float timeoutInSeconds = 0);
    Task<HttpResponse> Head(string uri, Pairs? parameters = null, Pairs? headers = null, bool authenticate = false,
        float timeoutInSeconds = 0);

    /// <summary>Null if there is no such picture, or none of a sensible size.</summary>
    Task<Texture?> GetTexture(string uri, Pairs? parameters = null, Pairs? headers = null, bool authenticate = false,
        float timeoutInSeconds = 0);

    /// <summary>Null unless the answer is 200.</summary>
    Task<byte[]?> GetBytes(string uri, Pairs? parameters = null, Pairs? headers = null, bool authenticate = false,
        float timeoutInSeconds = 0);
}
