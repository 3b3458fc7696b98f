using System.Net;
using Engine.Storage;

namespace ServiceSdk.Native;

/// <summary>What the browser shows when its part is done.</summary>
internal static class ReturnPage
{
    private static string Style => File.ReadAllText(Path.Combine(Folders.Packaged, "service-pages.css"));

    public static string Html(string title, string text) => $$"""
        <!DOCTYPE html>
        <html><head><meta charset="utf-8"><meta name="viewport" content="width=device-width, initial-scale=1">
        <title>{{WebUtility.HtmlEncode(title)}}</title><style>{{Style}}</style></head>
        <body><main><h1>{{WebUtility.HtmlEncode(title)}}</h1><p>{{WebUtility.HtmlEncode(text)}}</p></main></body></html>
        """;
}
