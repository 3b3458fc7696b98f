using System.Security.Cryptography;
using Engine.Objects;
using Engine.Time;
using ServiceSdk.Configuration;
using ServiceSdk.Http;
using ServiceSdk.Localization;
using ServiceSdk.Native;
using ServiceSdk.Profile;
using ServiceSdk.Sessions;

namespace ServiceSdk.Identity;

/// <summary>Uses the system's browser, which comes back to an address of this machine.</summary>
internal sealed class NativeZEKOIDService(
    IHttpService http, ConfigurationManager configuration, Session session, AuthenticationProvider authentication, ProfileService profile,
    LocalizationManager texts, DialogViewBridge dialogs, AsyncProcessor asyncProcessor)
    : ZEKOIDService(http, configuration, session, authentication, profile, texts, dialogs)
{
    private const int ReturnPorts = 20;

    /// <summary>Completes when the user is back: true with an answer.</summary>
    private TaskCompletionSource<bool>? visit;

    protected override async Task<HttpResponse> OpenBrowser(Func<string, Task<string?>> pageFor, bool useTimeout, int timeoutInSeconds)
    {
        visit?.TrySetResult(false); // only one page can be answered at a time
        var mine = visit = new();
        AuthDictionary = null;
        var page = ReturnPage.Html(Text("ReturnTitle"), Text("ReturnText"));
        using var way = BrowserReturn.Open(FreePorts(), ZekoIdSettings.ReturnPath, query =>
        {
            Scenes.Tell(asyncProcessor.Name, nameof(AsyncProcessor.OnAuthReply), query);
            return Task.FromResult(page);
        });
        if (way is null) return new(417, Exception: new IOException("The browser has nowhere to come back to."));
        SelectedRedirectUri = way.Address;
        asyncProcessor.OnNativeViewClosed("");
        asyncProcessor.OnAuthEvent += OnAuthReply;
        asyncProcessor.OnViewClosedEvent += OnAuthViewClosed;
        try
        {
            asyncProcessor.OpenNativeBrowserView(() => Open().Unawaited());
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
            asyncProcessor.OnAuthEvent -= OnAuthReply;
            asyncProcessor.OnViewClosedEvent -= OnAuthViewClosed;
            if (visit == mine) asyncProcessor.OnNativeViewClosed("");
            mine.TrySetResult(false);
        }

        async Task<bool> Open()
        {
            var url = await pageFor(way.Address);
            if (mine.Task.IsCompleted) return true; // the user has given up meanwhile
            if (url is null) return false;
            log.Info($"Opening url:{url.Split('?', '#')[0]}"); // the rest is private
            return WebBrowser.Open(url) || asyncProcessor.IsBrowserMissing;
        }

        void OnAuthReply(string response)
        {
            AuthDictionary = Pairs.Decode(response);
            WebBrowser.DismissNativeView();
            mine.TrySetResult(true);
        }

        void OnAuthViewClosed() => mine.TrySetResult(false);

        string Text(string term) => Texts.GetText("Browser/" + term);
    }

    /// <summary>Random ports, so that other programs cannot guess where the browser comes back to.</summary>
    private static IEnumerable<int> FreePorts() =>
        Enumerable.Range(0, ReturnPorts).Select(_ => RandomNumberGenerator.GetInt32(49152, 65536));
}
