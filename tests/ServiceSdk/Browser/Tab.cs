using Newtonsoft.Json;
using Newtonsoft.Json.Linq;

namespace ServiceSdk.Tests.Browser;

/// <summary>A tab of the browser with a person before it, who presses what can be seen, at the place where it is.</summary>
internal sealed class Tab
{
    /// <summary>Without its pictures a page is shorter, and what is pressed would move.</summary>
    private const string Drawn = """
        (async () => {
            for (const picture of document.images) picture.loading = "eager";
            await Promise.allSettled([...document.images].map(picture => picture.decode()));
            await new Promise(done => requestAnimationFrame(() => requestAnimationFrame(done)));
            return document.readyState === "complete";
        })()
        """;

    private static readonly TimeSpan patience = TimeSpan.FromSeconds(30);

    private readonly Chromium browser;
    private readonly string session;
    private volatile bool isLoading;
    private double aside = 6;

    private Tab(Chromium browser, string session)
    {
        (this.browser, this.session) = (browser, session);
        browser.Happened += (where, what) =>
        {
            if (where == session && what is "Page.frameStartedLoading" or "Page.frameStoppedLoading")
                isLoading = what == "Page.frameStartedLoading";
        };
    }

    public string Text => (string)Run(() => Ask("document.body.innerText"))!;

    /// <summary>Which page of its history the tab shows. The first one is empty.</summary>
    public int Place => (int)Run(History)["currentIndex"]!;

    public static Tab Open(Chromium browser, string address)
    {
        var tab = Run(async () => await Attach(browser, (await browser.Call("Target.createTarget", new { url = "about:blank" }))["targetId"]!));
        tab.Go(address);
        return tab;
    }

    /// <summary>Closes the browser, and opens it again with the page that it had.</summary>
    public static Tab OpenAgain(Chromium browser) => Run(async () =>
    {
        await browser.Restart();
        while (true)
        {
            var targets = (await browser.Call("Target.getTargets"))["targetInfos"]!;
            if (targets.FirstOrDefault(target => $"{target["url"]}".StartsWith("http:")) is not { } found) continue;
            var tab = await Attach(browser, found["targetId"]!);
            await tab.Settle();
            return tab;
        }
    });

    public void Go(string address) => Act(() => Call("Page.navigate", new { url = address }));
    public void Reload() => Act(() => Call("Page.reload"));

    /// <summary>Goes back or forward to a page of the tab's history.</summary>
    public void GoTo(int place) =>
        Act(async () => await Call("Page.navigateToHistoryEntry", new { entryId = (await History())["entries"]![place]!["id"] }));

    public void Type(string text) => Act(() => Call("Input.insertText", new { text }));

    public void Press(string key) => Act(async () =>
    {
        var (windowsVirtualKeyCode, text) = key is "Enter" ? (13, "\r") : (9, "");
        foreach (var type in (string[])["keyDown", "keyUp"])
            await Call("Input.dispatchKeyEvent", new { type, key, code = key, windowsVirtualKeyCode, text });
    });

    /// <summary>Whether there is something to press that says this.</summary>
    public bool Offers(string text) => Find(text) is not null;

    /// <summary>Presses one after the other. The hand moves a little in between, which tells that from a double click.</summary>
    public void Tap(params string[] texts)
    {
        foreach (var text in texts)
        {
            var (x, y) = PlaceOf(text);
            Click((x + (aside = -aside), y), 1);
        }
    }

    /// <summary>Clicks twice at the same place. The second click meets what lies there on the next page.</summary>
    public void DoubleClick(string text)
    {
        var place = PlaceOf(text);
        Click(place, 1);
        Click(place, 2);
    }

    /// <summary>Clicks twice before the next page is there.</summary>
    public void DoubleClickFast(string text) => Click(PlaceOf(text), 1, 2);

    private static async Task<Tab> Attach(Chromium browser, JToken targetId)
    {
        var tab = new Tab(browser, (string)(await browser.Call("Target.attachToTarget", new { targetId, flatten = true }))["sessionId"]!);
        await tab.Call("Page.enable");
        return tab;
    }

    private (double X, double Y) PlaceOf(string text) =>
        Find(text) ?? throw new InvalidOperationException($"Nothing says {text} here:\n{Text}");

    private (double X, double Y)? Find(string text) => Run(() => Ask($$"""
        {
            const found = [...document.querySelectorAll("button, a, summary, label")]
                .find(one => one.innerText.includes({{JsonConvert.ToString(text)}}) && one.checkVisibility() && !one.disabled);
            found?.scrollIntoView({ block: "nearest" });
            const box = found?.getBoundingClientRect();
            box && [box.x + box.width / 2, box.y + box.height / 2];
        }
        """)) is JArray place ? ((double)place[0], (double)place[1]) : null;

    private void Click((double X, double Y) place, params int[] clicks) => Act(() => Task.WhenAll(
        from clickCount in clicks
        from type in (string[])["mousePressed", "mouseReleased"]
        select Call("Input.dispatchMouseEvent", new { type, x = place.X, y = place.Y, button = "left", clickCount })));

    private void Act(Func<Task> action) => Run(async () =>
    {
        await Call("Page.bringToFront");
        await action();
        await Settle();
        return true;
    });

    /// <summary>Waits until the page has been drawn, or the next one if the page has just been left.</summary>
    private async Task Settle()
    {
        while (true)
        {
            try
            {
                if ((bool)(await Ask(Drawn))! && !isLoading) return;
            }
            catch (IOException) { } // the page was left meanwhile
        }
    }

    private async Task<JToken?> Ask(string script)
    {
        var answer = await Call("Runtime.evaluate", new { expression = script, awaitPromise = true, returnByValue = true });
        return answer["exceptionDetails"] is { } fault ? throw new InvalidOperationException($"{fault}") : answer["result"]!["value"];
    }

    private Task<JToken> History() => Call("Page.getNavigationHistory");
    private Task<JToken> Call(string method, object? about = null) => browser.Call(method, about, session);

    private static T Run<T>(Func<Task<T>> action)
    {
        T? result = default;
        ServiceRun.Beside(async () => result = await action().WaitAsync(patience));
        return result!;
    }
}
