using Engine.Time;
using ServiceSdk.Configuration;
using ServiceSdk.Http;
using ServiceSdk.Localization;
using ServiceSdk.Native;
using ServiceSdk.Profile;
using ServiceSdk.Sessions;

namespace ServiceSdk.Identity;

/// <summary>Uses the system's browser, which comes back to an address of this machine.</summary>
internal sealed class NativeZEKOIDService : ZEKOIDService
{
    /// <summary>How long pages that have been opened can still be used, in seconds.</summary>
    private const double PageLifetime = 30 * 60;

    private readonly Session session;
    private readonly AsyncProcessor asyncProcessor;

    /// <summary>Completes when the user is back: true with an answer.</summary>
    private TaskCompletionSource<bool>? visit;
    private Func<Task>? takeLate;

    /// <summary>That of the session for which the page was opened.</summary>
    private Task? sessionEnd;
    private double pagesEnd;

    public NativeZEKOIDService(
        IHttpService http, ConfigurationManager configuration, Session session, AuthenticationProvider authentication,
        ProfileService profile, LocalizationManager texts, DialogViewBridge dialogs, AsyncProcessor asyncProcessor)
        : base(http, configuration, session, authentication, profile, texts, dialogs)
    {
        (this.session, this.asyncProcessor) = (session, asyncProcessor);
        asyncProcessor.OnAuthEvent += OnAuthReply;
        asyncProcessor.OnViewClosedEvent += OnAuthViewClosed;
        asyncProcessor.WindowFocused += OnWindowFocused;
    }

    protected override async Task<HttpResponse> OpenBrowser(
        Func<string, Task<string?>> pageFor, Func<Task> takeLate, bool useTimeout, int timeoutInSeconds, CancellationToken isOver)
    {
        if (isOver.IsCancellationRequested) return new(GaveUp);
        OnAuthViewClosed(); // only one page can be answered at a time
        asyncProcessor.OnNativeViewClosed("");
        if (asyncProcessor.OpenWayBack() is not { } address)
            return new(417, Exception: new IOException("The browser has nowhere to come back to."));
        var mine = visit = new();
        (AuthDictionary, SelectedRedirectUri) = (null, address);
        (this.takeLate, sessionEnd, pagesEnd) = (takeLate, session.End, Clock.RealNow + PageLifetime);
        try
        {
            asyncProcessor.OpenNativeBrowserView(() => Open().Unawaited());
            using var end = isOver.Register(CloseNote); // at once, even if the page's address is still on its way
            if (!await Open()) return new(417, Exception: new IOException("The page could not be opened."));
            using var back = new CancellationTokenSource();
            if (useTimeout) await Task.WhenAny(mine.Task, Frames.RealDelay(timeoutInSeconds, back.Token));
            else await mine.Task;
            back.Cancel();
            return mine.Task.IsCompleted
                ? new(200)
                : new(417, Exception: new TimeoutException($"Nobody came back from the browser within {timeoutInSeconds} seconds."));
        }
        finally
        {
            CloseNote();
            mine.TrySetResult(false);
        }

        void CloseNote()
        {
            if (visit == mine) asyncProcessor.OnNativeViewClosed("");
        }

        async Task<bool> Open()
        {
            var url = await pageFor(address);
            if (mine.Task.IsCompleted) return true; // the user has given up meanwhile
            if (url is null) return false;
            log.Info($"Opening url:{url.Split('?', '#')[0]}"); // the rest is private
            return WebBrowser.Open(url) || asyncProcessor.IsBrowserMissing;
        }
    }

    private void OnAuthReply(string response)
    {
        AuthDictionary = Pairs.Decode(response);
        WebBrowser.DismissNativeView();
        // Nobody waits any more, but the answer still counts, unless somebody has signed in or out since.
        if (visit?.TrySetResult(true) == false && sessionEnd == session.End) takeLate!().Unawaited();
    }

    private void OnAuthViewClosed() => visit?.TrySetResult(false);

    /// <summary>Not every page tells what was done on it: some were opened earlier, and others were closed.</summary>
    private void OnWindowFocused()
    {
        if (Clock.RealNow < pagesEnd) CatchUp().Unawaited();
    }
}
