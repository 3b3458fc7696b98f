namespace ServiceSdk.Http;

/// <summary>What became of a request.</summary>
/// <param name="StatusCode">504 when it took too long, 0 without any answer.</param>
/// <param name="Data">The body, where text was asked for.</param>
/// <param name="RawData">The body, where bytes were asked for.</param>
/// <param name="Exception">What ended the request, if something did.</param>
public sealed record HttpResponse(
    int StatusCode, string? Data = null, byte[]? RawData = null, Exception? Exception = null,
    IReadOnlyDictionary<string, string>? Headers = null)
{
    /// <summary>
    /// Whether the service has understood the request and refused it. Other failures say nothing about what was asked for; with
    /// 404, for example, the service has moved to another address.
    /// </summary>
    internal bool IsRefusal() => StatusCode is >= 400 and < 500 and not (404 or 408 or 429);
}
