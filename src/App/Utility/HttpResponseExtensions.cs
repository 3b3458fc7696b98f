/*
 * Tells whether a service's response succeeded, and which text describes a failure.
 */
using System.Net;
using ServiceSdk.Http;

namespace App.Utility;

public static class HttpResponseExtensions
{
    public static bool IsSuccessfulHttpRequest(this HttpResponse response) => response.StatusCode is 200 or 201 or 202;

    /// <summary>
    /// Without an exception this is the status name, such as NotFound for 404; an empty exception
    /// message gives way to the body.
    /// </summary>
    public static string? GetErrorMessage(this HttpResponse response) => response.Exception switch
    {
        null => ((HttpStatusCode)response.StatusCode).ToString(),
        { Message: "" } => response.Data,
        var error => error.Message,
    };
}
