using Microsoft.AspNetCore.Http;

namespace LocalServices.Pages;

/// <summary>A web page in the app's look.</summary>
internal static class Page
{
    private const string Style = """
        * { box-sizing: border-box; }
        body { margin: 0; min-height: 100vh; display: grid; place-items: center; background: #B9DDF4; color: #333; font: 500 20px/1.25 "Quicksand Medium", Quicksand, Nunito, "Noto Sans", sans-serif; }
        h1, label, button, a.button { font-family: Quicksand, Nunito, "Noto Sans", sans-serif; }
        main { margin: 24px; padding: 40px; width: min(560px, calc(100vw - 48px)); background: #fff; border-radius: 32px; box-shadow: 0 8px rgba(0, 77, 126, .16); text-align: center; }
        h1 { margin: 0 0 12px; font-size: 28px; color: #004D7E; }
        p { margin: 0 0 24px; }
        p:last-child { margin: 0; }
        h1 + form { margin-top: 24px; }
        small { color: #7C7C7C; }
        form, .links { display: grid; gap: 16px; margin: 0; }
        form + form, form + .links { margin-top: 16px; }
        label { display: block; text-align: left; font-weight: 700; }
        label.check { display: flex; gap: 16px; align-items: center; padding: 16px 20px; background: #F5F5F5; border-radius: 20px; font: 500 20px/1.25 "Quicksand Medium", Quicksand, Nunito, "Noto Sans", sans-serif; }
        input:not([type=checkbox]):not([type=radio]) { width: 100%; margin-top: 8px; padding: 14px 20px; font: inherit; border: 0; border-radius: 20px; background: #F5F5F5; }
        input[type=checkbox] { width: 28px; height: 28px; accent-color: #009344; flex: none; }
        button, a.button { display: block; width: 100%; min-height: 56px; padding: 14px 24px; border: 0; border-radius: 20px; font: 700 22px/1.25 Quicksand, Nunito, "Noto Sans", sans-serif; text-decoration: none; cursor: pointer; color: #fff; background: #0070B4; box-shadow: 0 6px #004D7E; }
        button.main, a.button.main { color: #333; background: #FFD237; box-shadow: 0 6px #E09A1A; }
        button.quiet { color: #333; background: #F5F5F5; box-shadow: 0 6px #D3D3D3; }
        button.danger { background: #EA3021; box-shadow: 0 6px #9E110D; }
        button:active, a.button:active { transform: translateY(4px); box-shadow: 0 2px rgba(0, 39, 63, .4); }
        :focus-visible { outline: 4px solid #1E5AAB; outline-offset: 2px; }
        button.person { display: flex; align-items: center; gap: 20px; padding: 12px 20px; color: #333; background: #F5F5F5; box-shadow: 0 6px #D3D3D3; text-align: left; }
        button.person img { width: 72px; height: 72px; border-radius: 36px; }
        button.person small { display: block; font: 500 18px/1.25 "Quicksand Medium", Quicksand, Nunito, "Noto Sans", sans-serif; }
        .faces { display: grid; grid-template-columns: repeat(3, 72px); justify-content: center; gap: 16px; }
        .faces input { position: absolute; opacity: 0; width: 0; }
        .faces img { display: block; width: 72px; height: 72px; border-radius: 36px; }
        .faces :checked + img { outline: 4px solid #1E5AAB; outline-offset: 2px; }
        .faces :focus-visible + img { outline: 4px dashed #1E5AAB; outline-offset: 2px; }
        """;

    /// <param name="text">Below the title; none for a page that says it all there.</param>
    public static IResult Show(PageTexts texts, string title, string? text, Markup content = default, int status = StatusCodes.Status200OK)
    {
        var html = Markup.Of($"""
            <!DOCTYPE html>
            <html lang="{texts.Locale}"><head><meta charset="utf-8"><meta name="viewport" content="width=device-width, initial-scale=1"><meta name="referrer" content="no-referrer">
            <title>{title}</title><style>{new Markup(Style)}</style></head>
            <body><main><h1>{title}</h1>{(text is null ? default : Markup.Of($"<p>{text}</p>"))}{content}</main></body></html>
            """).Html;
        return Results.Text(html, "text/html; charset=utf-8", statusCode: status);
    }

    /// <summary>For requests that make no sense: old pages, forged addresses.</summary>
    public static IResult Lost(PageTexts texts) => Show(texts, texts["Lost"], texts["LostText"], status: StatusCodes.Status400BadRequest);

    /// <summary>Sends the browser back to the program, with an answer.</summary>
    public static IResult Return(string address, params (string Name, string? Value)[] answer)
    {
        var query = string.Join('&', answer.Where(pair => pair.Value is not null).Select(pair => $"{pair.Name}={Uri.EscapeDataString(pair.Value!)}"));
        return Results.Redirect(address + (address.Contains('?') ? '&' : '?') + query);
    }

    /// <summary>Programs of this machine are the only ones that get anything back.</summary>
    public static bool IsReturnAddress(string? address, string path) =>
        Uri.TryCreate(address, UriKind.Absolute, out var uri) && uri is { Scheme: "http", Host: "127.0.0.1", UserInfo: "", Query: "", Fragment: "" } && uri.AbsolutePath == path;
}
