using System.Collections.Concurrent;
using PuppeteerSharp;

namespace ServiceSdk.Tests.Browser;

/// <summary>A tab of the browser with a person before it, who presses what can be seen, at the place where it is.</summary>
internal sealed class Tab
{
    /// <summary>
    /// Without its pictures a page is shorter, and what is pressed would move. Before it is seen, browsers take no clicks.
    /// </summary>
    private const string Drawn = """
        (async () => {
            for (const picture of document.images) picture.loading = "eager";
            await Promise.allSettled([...document.images].map(picture => picture.decode()));
            await new Promise(done => requestAnimationFrame(() => requestAnimationFrame(done)));
            return document.readyState === "complete" && performance.getEntriesByType("paint").length > 0;
        })()
        """;

    private static readonly TimeSpan patience = TimeSpan.FromSeconds(30);

    private readonly IPage page;
    private readonly ConcurrentDictionary<IRequest, bool> requests = [];
    private int changes, aside = 6;

    private Tab(IPage page)
    {
        this.page = page;
        page.Request += (_, sent) =>
        {
            if (sent.Request.ResourceType == ResourceType.Ping) return;
            requests[sent.Request] = true;
            Interlocked.Increment(ref changes);
        };
        page.RequestFinished += End;
        page.RequestFailed += End;
        page.FrameNavigated += (_, _) => requests.Clear(); // nobody tells the end of those that the last page has left behind

        void End(object? sender, RequestEventArgs sent)
        {
            if (requests.TryRemove(sent.Request, out _)) Interlocked.Increment(ref changes);
        }
    }

    public string Text => Run(async () =>
    {
        while (true)
        {
            try { return await page.EvaluateExpressionAsync<string>("document.body.innerText"); }
            catch (PuppeteerException) { await Settle(); } // the page was left meanwhile
        }
    });

    /// <summary>Which page of its history the tab shows, from 1.</summary>
    public int Place => Run(() => page.EvaluateExpressionAsync<int>("navigation.currentEntry.index + 1"));

    public static Tab Open(Chromium browser, string address)
    {
        var tab = new Tab(Run(browser.OpenTab));
        tab.Go(address);
        return tab;
    }

    /// <summary>Closes the browser, and opens it again with the page that it had.</summary>
    public static Tab OpenAgain(Chromium browser) => Run(async () =>
    {
        var tab = new Tab(await browser.Restart());
        await tab.Settle();
        return tab;
    });

    public void Go(string address) => Act(() => page.GoToAsync(address));
    public void Reload() => Act(() => page.ReloadAsync());

    /// <summary>Goes back or forward to a page of the tab's history.</summary>
    public void GoTo(int place) => Act(async () =>
    {
        var departure = $"{Guid.NewGuid()}";
        await page.EvaluateFunctionAsync("""
            (place, departure) => {
                window.departure = departure;
                setTimeout(() => history.go(place - 1 - navigation.currentEntry.index));
            }
            """, place, departure);
        await WaitFor($"window.departure !== '{departure}'");
    });

    public void Type(string text) => Act(() => page.Keyboard.TypeAsync(text));
    public void Press(string key) => Act(() => page.Keyboard.PressAsync(key));

    /// <summary>Comes back from another tab.</summary>
    public void LookAt() => Act(static () => Task.CompletedTask);

    /// <summary>Whether there is something to press that says this.</summary>
    public bool Offers(string text) => Find(text) is not null;

    /// <summary>Whether it can be seen without scrolling.</summary>
    public bool Shows(string text)
    {
        var scrolled = ScrolledBy();
        return Offers(text) && ScrolledBy() == scrolled;

        double ScrolledBy() => Run(() => page.EvaluateExpressionAsync<double>("scrollY"));
    }

    /// <summary>Presses one after the other. The hand moves a little in between, which tells that from a double click.</summary>
    public void Tap(params string[] texts) => TapBeside("", texts);

    /// <summary>Presses what stands in the same form as a text.</summary>
    public void TapBeside(string other, params string[] texts)
    {
        foreach (var text in texts)
        {
            var (x, y) = PlaceOf(text, other);
            Act(() => page.Mouse.ClickAsync(x + (aside = -aside), y));
        }
    }

    /// <summary>Clicks twice at the same place. The second click meets what lies there on the next page.</summary>
    public void DoubleClick(string text)
    {
        var (x, y) = PlaceOf(text);
        Act(() => page.Mouse.ClickAsync(x, y));
        Act(() => page.Mouse.ClickAsync(x, y, new() { Count = 2 }));
    }

    /// <summary>Clicks twice before the next page is there.</summary>
    public void DoubleClickFast(string text)
    {
        var (x, y) = PlaceOf(text);
        Act(async () =>
        {
            await page.Mouse.ClickAsync(x, y);
            await page.Mouse.ClickAsync(x, y, new() { Count = 2 });
        });
    }

    private (decimal X, decimal Y) PlaceOf(string text, string other = "") =>
        Find(text, other) ?? throw new InvalidOperationException($"Nothing says {text} here:\n{Text}");

    private (decimal X, decimal Y)? Find(string text, string other = "") => Run(() => page.EvaluateFunctionAsync<decimal[]?>("""
        (text, other) => {
            const found = [...document.querySelectorAll("button, a, summary, label")]
                .find(one => one.innerText.includes(text) && one.checkVisibility() && !one.disabled
                    && (one.closest("form")?.innerText ?? "").includes(other));
            found?.scrollIntoView({ block: "nearest" });
            const box = found?.getBoundingClientRect();
            return box && [box.x + box.width / 2, box.y + box.height / 2];
        }
        """, text, other)) is [var x, var y] ? (x, y) : null;

    private void Act(Func<Task> action) => Run(async () =>
    {
        await page.BringToFrontAsync();
        await action();
        await Settle();
        return true;
    });

    /// <summary>
    /// Waits until the page has been drawn, or the next one if the page has just been left. An answer that has come meanwhile may still
    /// change the page, or lead to another one.
    /// </summary>
    private async Task Settle()
    {
        int before;
        do
        {
            before = Volatile.Read(ref changes);
            await WaitFor(Drawn);
        }
        while (!requests.IsEmpty || Volatile.Read(ref changes) != before);
    }

    private async Task WaitFor(string truth)
    {
        while (true)
        {
            try
            {
                if (await page.EvaluateExpressionAsync<bool>(truth)) return;
            }
            catch (PuppeteerException) { } // the page was left meanwhile
        }
    }

    private static T Run<T>(Func<Task<T>> action)
    {
        T? result = default;
        ServiceRun.Beside(async () => result = await action().WaitAsync(patience));
        return result!;
    }
}
