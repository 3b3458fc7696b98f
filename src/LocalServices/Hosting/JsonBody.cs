using System.Text;
using Microsoft.AspNetCore.Http;
using Newtonsoft.Json;
using Newtonsoft.Json.Linq;

namespace LocalServices.Hosting;

/// <summary>The document that a request brings. Times in it stay the texts that the app has written.</summary>
internal static class JsonBody
{
    public static async Task<IResult> Read(HttpRequest request, int mostBytes, Func<JObject, IResult> answer)
    {
        if (request.ContentLength is not { } length || length > mostBytes) return Results.StatusCode(StatusCodes.Status413PayloadTooLarge);
        using var body = new StreamReader(request.Body, Encoding.UTF8);
        using var reader = new JsonTextReader(new StringReader(await body.ReadToEndAsync()))
        {
            DateParseHandling = DateParseHandling.None,
            MaxDepth = 32,
        };
        JObject sent;
        try { sent = JObject.Load(reader); }
        catch (JsonException) { return Results.BadRequest(); }
        return answer(sent);
    }
}
