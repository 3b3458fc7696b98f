using Engine.Storage;
using Microsoft.AspNetCore.Http;

namespace LocalServices.Pages;

/// <summary>A web page in the app's look.</summary>
internal static class Page
{
    private static string Style => File.ReadAllText(Path.Combine(Folders.Packaged, "service-pages.css"));

    /// <param name="text">Below the title; null for a page that says it all there.</param>
    public static IResult Show(PageTexts texts, string title, string? text, Markup content = default, int status = StatusCodes.Status200OK)
    {
        var html = Markup.Of($"""
            <!DOCTYPE html>
            <html lang="{texts.Locale}"><head><meta charset="utf-8"><meta name="referrer" content="no-referrer">
            <meta name="viewport" content="width=device-width, initial-scale=1"><title>{title}</title>
            <style>{new Markup(Style)}</style></head>
            <body><main><h1>{title}</h1>{(text is null ? default : Markup.Of($"<p>{text}</p>"))}{content}</main></body></html>
            """).Html;
        return Results.Text(html, "text/html; charset=utf-8", statusCode: status);
    }

    /// <summary>For requests that cannot be served: old pages, forged addresses.</summary>
    public static IResult Lost(PageTexts texts) => Show(texts, texts["Lost"], texts["LostText"], status: StatusCodes.Status400BadRequest);

    /// <summary>Sends the browser back to the program, with an answer.</summary>
    public static IResult Return(string address, params (string Name, string? Value)[] answer) =>
        Results.Redirect(AddressWith(address, answer));

    public static string AddressWith(string address, params (string Name, string? Value)[] parameters)
    {
        var query = string.Join('&', parameters.Where(pair => pair.Value is not null)
            .Select(pair => $"{pair.Name}={Uri.EscapeDataString(pair.Value!)}"));
        return address + (address.Contains('?') ? '&' : '?') + query;
    }

    /// <summary>Whether the address is one of this machine: answers go only to programs that run here.</summary>
    public static bool IsReturnAddress(string? address, string path) =>
        Uri.TryCreate(address, UriKind.Absolute, out var uri)
        && uri is { Scheme: "http", Host: "127.0.0.1", UserInfo: "", Query: "", Fragment: "" } && uri.AbsolutePath == path;
}
