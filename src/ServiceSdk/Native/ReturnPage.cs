using System.Net;

namespace ServiceSdk.Native;

/// <summary>What the browser shows when its part is done.</summary>
internal static class ReturnPage
{
    public static string Html(string title, string text) => $$"""
        <!DOCTYPE html>
        <html><head><meta charset="utf-8"><meta name="viewport" content="width=device-width, initial-scale=1"><title>{{WebUtility.HtmlEncode(title)}}</title>
        <style>
        body { margin: 0; min-height: 100vh; display: grid; place-items: center; background: #B9DDF4; color: #333; font: 500 20px/1.25 "Quicksand Medium", Quicksand, Nunito, sans-serif; }
        main { margin: 24px; padding: 40px; max-width: 480px; background: #fff; border-radius: 32px; box-shadow: 0 8px rgba(0, 77, 126, .16); text-align: center; }
        h1 { margin: 0 0 16px; font: 700 28px/1.25 Quicksand, Nunito, sans-serif; color: #004D7E; }
        p { margin: 0; }
        </style></head>
        <body><main><h1>{{WebUtility.HtmlEncode(title)}}</h1><p>{{WebUtility.HtmlEncode(text)}}</p></main></body></html>
        """;
}
