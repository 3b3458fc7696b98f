using Engine.Storage;
using Microsoft.AspNetCore.Http;

namespace LocalServices.Pages;

/// <summary>A web page in the app's look.</summary>
/// <param name="Text">Below the title; null for a page that says it all there.</param>
internal sealed record Page(PageTexts Texts, string Title, string? Text, Markup Content, int Status) : IResult
{
    /// <summary>
    /// The second click of a double click belongs to the page before: it must not press what has come in its place. Browsers know only the
    /// quick ones.
    /// </summary>
    private static readonly Markup oneClick = new("""
        <script>
        addEventListener("click", event => {
          const { detail, clientX, clientY, target } = event;
          if (detail === 0) return; // a key
          const [time, x, y] = (sessionStorage.click ?? "").split(" ");
          const isAgain = detail > 1 || (Date.now() - time < 700 && Math.hypot(clientX - x, clientY - y) < 5);
          if (detail > 1 || (isAgain && target.closest("button"))) event.preventDefault();
          if (isAgain && !target.closest("input")) // the field has the focus as before the click
            (target.closest("label")?.control ?? document.querySelector("input[autofocus]"))?.focus();
          sessionStorage.click = [Date.now(), clientX, clientY].join(" ");
        }, true);
        </script>
        """);

    /// <summary>
    /// What is typed stays with its page in the browser's history, as many browsers forget it. When somebody comes back there, it is
    /// filled in again, or goes along with the sum that stands before the page then. Browsers without that memory do without.
    /// </summary>
    private static readonly Markup typing = new("""
        <script>
        const remember = state => window.navigation?.updateCurrentEntry({ state }), known = window.navigation?.currentEntry.getState();
        addEventListener("input", ({ target: { form, name } }) => {
          const typed = [...new FormData(form)].filter(([name]) => form.elements[name].type !== "hidden");
          if (name !== "answer") remember(`${new URLSearchParams(typed)}`);
        });
        addEventListener("DOMContentLoaded", () => {
          const [form] = document.forms, typed = known ?? document.querySelector("[data-typed]")?.dataset.typed ?? "";
          remember(typed);
          for (const [name, value] of new URLSearchParams(typed)) {
            const field = form?.elements[name];
            if (!field) form?.append(Object.assign(document.createElement("input"), { type: "hidden", name, value }));
            else if (field.type !== "hidden") field.value = value;
          }
        });
        </script>
        """);

    /// <summary>Null for a page that everybody may see.</summary>
    public PageGuard? Guard { get; init; }

    private static string Style => File.ReadAllText(Path.Combine(Folders.Packaged, "service-pages.css"));

    /// <inheritdoc cref="Page(PageTexts, string, string, Markup, int)"/>
    public static IResult Show(
        PageTexts texts, string title, string? text, Markup content = default, int status = StatusCodes.Status200OK) =>
        new Page(texts, title, text, content, status);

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

    public Task ExecuteAsync(HttpContext http)
    {
        if (Guard is not null) http.Response.Headers.CacheControl = "no-store";
        var html = Markup.Of($"""
            <!DOCTYPE html>
            <html lang="{Texts.Locale}"><head><meta charset="utf-8"><meta name="referrer" content="no-referrer">
            <meta name="viewport" content="width=device-width, initial-scale=1"><title>{Title}</title>
            <style>{new Markup(Style)}</style>{oneClick}{typing}</head>
            <body><main><h1>{Title}</h1>{(Text is null ? default : Markup.Of($"<p>{Text}</p>"))}{Guard?.Around(Content) ?? Content}</main>
            {Guard?.Script ?? default}</body></html>
            """).Html;
        return Results.Text(html, "text/html; charset=utf-8", statusCode: Status).ExecuteAsync(http);
    }
}

/// <summary>Keeps a page from those who find it in the browser later.</summary>
/// <param name="Address">What the browser opens in its place, when somebody goes back to it.</param>
/// <param name="Left">Is told that nobody sees the page any more.</param>
/// <param name="Field">Is sent with each of the page's forms.</param>
/// <param name="Typed">What was typed before, as in an address.</param>
internal sealed record PageGuard(string Address, string Left, Markup Field, string Typed)
{
    /// <summary>Some browsers keep even pages that they must not store, and would show them again as they were.</summary>
    private static readonly Markup code = new("""
        let { address, left } = document.currentScript.dataset;
        addEventListener("pagehide", () => {
          document.body.hidden = true;
          navigator.sendBeacon(left);
        });
        addEventListener("pageshow", event => { if (event.persisted) location.reload(); });
        history.replaceState(null, "", address);
        """);

    public Markup Script => Markup.Of($"""<script data-address="{Address}" data-left="{Left}" data-typed="{Typed}">{code}</script>""");
    public Markup Around(Markup content) => new(content.Html.Replace("</form>", Field.Html + "</form>", StringComparison.Ordinal));
}
