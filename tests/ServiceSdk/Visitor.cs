using System.Net;
using System.Text.RegularExpressions;

namespace ServiceSdk.Tests;

/// <summary>A simulated user at the browser: reads pages, fills in forms and taps buttons by their text.</summary>
internal sealed partial class Visitor
{
    private readonly HttpClient client = new(new SocketsHttpHandler { UseProxy = false, AllowAutoRedirect = false });
    private readonly Dictionary<string, string> filled = [];
    private readonly Stack<(Uri Address, string Page)> before = [];

    public Uri Address { get; private set; } = null!;
    public string Page { get; private set; } = "";
    public HttpStatusCode Status { get; private set; }
    public bool HasScripts { get; set; } = true;

    public async Task Open(string page) => await Take(await client.GetAsync(Address = new(page)));

    /// <summary>Returns to the page on which the visitor last tapped something. The browser still has it.</summary>
    public void Back() => (Address, Page) = before.Pop();

    /// <summary>Fills in a field of the next form that is sent; "on" ticks a box, an empty text clears the field.</summary>
    public void Fill(string field, string value) => filled[field] = value;

    /// <summary>Presses the button or follows the link with this text.</summary>
    public async Task Tap(string text)
    {
        foreach (Match link in Links().Matches(Page))
        {
            if (!Says(link.Groups["text"].Value)) continue;
            await Open(WebUtility.HtmlDecode(link.Groups["to"].Value));
            return;
        }
        foreach (Match form in Forms().Matches(Page))
            foreach (Match button in Buttons().Matches(form.Value))
            {
                if (!Says(button.Groups["text"].Value)) continue;
                await Send(form.Value, button.Groups["about"].Value);
                return;
            }
        throw new InvalidOperationException($"Nothing says {text} here:\n{Page}");

        bool Says(string html) => WebUtility.HtmlDecode(Tags().Replace(html, " ")).Contains(text, StringComparison.Ordinal);
    }

    /// <summary>Solves the sum that keeps small children out.</summary>
    public Task ProveGrownUp()
    {
        Fill("answer", AnswerTo(Page));
        return Tap("Continue");
    }

    /// <summary>The answer to the sum on the page.</summary>
    public static string AnswerTo(string page)
    {
        var sum = Sums().Match(page);
        var (a, b) = (int.Parse(sum.Groups["a"].Value), int.Parse(sum.Groups["b"].Value));
        return $"{(sum.Groups["sign"].Value == "x" ? a * b : a / b)}";
    }

    public string LinkOf(string text) =>
        WebUtility.HtmlDecode(Links().Matches(Page).First(link => link.Groups["text"].Value.Contains(text)).Groups["to"].Value);

    private async Task Send(string form, string button)
    {
        var values = new List<KeyValuePair<string, string>>();
        foreach (Match input in Inputs().Matches(form))
        {
            var about = input.Groups["about"].Value;
            var (name, type) = (Value(about, "name"), Value(about, "type"));
            var value = filled.GetValueOrDefault(name);
            if (type is "checkbox") value ??= about.Contains(" checked") ? "on" : "";
            if (type is "radio")
            {
                if (value is null ? about.Contains(" checked") : value == Value(about, "value"))
                    values.Add(new(name, Value(about, "value")));
                continue;
            }
            if (HasScripts && Value(about, "data-from") is "fragment") value = Uri.UnescapeDataString(Address.Fragment.TrimStart('#'));
            if (type is not "checkbox" || value is not "") values.Add(new(name, value ?? Value(about, "value")));
        }
        if (Value(button, "name") is { Length: > 0 } chosen) values.Add(new(chosen, Value(button, "value")));
        filled.Clear();
        before.Push((Address, Page));
        var to = Value(button, "formaction") is { Length: > 0 } own ? own : Value(form[..(form.IndexOf('>') + 1)], "action");
        await Take(await client.PostAsync(Address = new(Address, to), new FormUrlEncodedContent(values)));
    }

    private async Task Take(HttpResponseMessage answer)
    {
        using (answer)
        {
            (Status, Page) = (answer.StatusCode, await answer.Content.ReadAsStringAsync());
            if (answer.Headers.Location is not { } next) return;
            Address = new(Address, next);
        }
        await Open(Address.AbsoluteUri);
    }

    private static string Value(string tag, string name) =>
        WebUtility.HtmlDecode(Regex.Match(tag, $"\\b{name}=\"([^\"]*)\"").Groups[1].Value);

    [GeneratedRegex("<a [^>]*href=\"(?<to>[^\"]*)\"[^>]*>(?<text>.*?)</a>", RegexOptions.Singleline)]
    private static partial Regex Links();

    [GeneratedRegex(@"(?<a>\d+) (?<sign>[x/]) (?<b>\d+) =")]
    private static partial Regex Sums();

    [GeneratedRegex("<form.*?</form>", RegexOptions.Singleline)]
    private static partial Regex Forms();

    [GeneratedRegex("<button(?<about>[^>]*)>(?<text>.*?)</button>", RegexOptions.Singleline)]
    private static partial Regex Buttons();

    [GeneratedRegex("<input(?<about>[^>]*)>")]
    private static partial Regex Inputs();

    [GeneratedRegex("<[^>]*>")]
    private static partial Regex Tags();
}
