namespace ServiceSdk.Http;

/// <summary>What became of a request.</summary>
/// <param name="StatusCode">
/// 504 when it took too long, 502 when something else answered in the service's place, 0 without any answer.
/// </param>
/// <param name="Data">The body, where text was asked for.</param>
/// <param name="RawData">The body, where bytes were asked for.</param>
/// <param name="Exception">What ended the request, if something did.</param>
public sealed record HttpResponse(
    int StatusCode, string? Data = null, byte[]? RawData = null, Exception? Exception = null,
    IReadOnlyDictionary<string, string>? Headers = null);
