using System.Security.Cryptography;
using Engine.Controls;
using Engine.Machine;
using Engine.Objects;
using Engine.Time;
using ServiceSdk.Localization;
using ServiceSdk.Sessions;

namespace ServiceSdk.Native;

/// <summary>
/// Hears what comes from outside the program: the browser's answers, as one text each. While people are in the browser,
/// a note in the window says so and lets them give up.
/// </summary>
public sealed class AsyncProcessor : Component
{
    private const int ReturnPorts = 20;

    private CancellationTokenSource? _nativeBrowserViewOpened;
    private Action? openAgain;
    private BrowserReturn? wayBack;

    internal LocalizationManager Texts { get; set; } = null!;

    /// <summary>Raised with the query that the browser has brought back.</summary>
    public event Action<string>? OnAuthEvent;

    /// <summary>Raised when the user is back from the browser, with an answer or without.</summary>
    public event Action? OnViewClosedEvent;

    /// <summary>Raised with the next answer, after which its listeners are forgotten.</summary>
    public event Action? OnAppDidBecomeActiveEvent;

    /// <summary>Raised when the user comes back to the window.</summary>
    internal event Action? WindowFocused;

    /// <summary>Whether no browser has opened. The user may still open the page in another way, and come back from there.</summary>
    public bool IsBrowserMissing { get; private set; }

    /// <summary>
    /// Gives the address to which the browser is to come back; null if there is none. It stays open when nobody waits for that any more,
    /// because people take their time on the pages, until the next one takes its place.
    /// </summary>
    internal string? OpenWayBack()
    {
        wayBack?.Dispose();
        var page = ReturnPage.Html(Text("ReturnTitle"), Text("ReturnText"));
        // Random ports, so that other programs cannot guess where the browser comes back to.
        wayBack = BrowserReturn.Open(Enumerable.Range(0, ReturnPorts).Select(_ => RandomNumberGenerator.GetInt32(49152, 65536)),
            ZekoIdSettings.ReturnPath, query =>
            {
                Scenes.Tell(Name, nameof(OnAuthReply), query);
                return Task.FromResult(page);
            });
        return wayBack?.Address;
    }

    /// <param name="openAgain">Opens the page again: browsers lose pages, and people close them.</param>
    public void OpenNativeBrowserView(Action? openAgain = null)
    {
        (this.openAgain, IsBrowserMissing) = (openAgain, false);
        Ask("Title", "Text", "Again");
    }

    /// <summary>Changes the note, if it is open: no browser has opened the page.</summary>
    public void ReportMissingBrowser()
    {
        if (_nativeBrowserViewOpened is null) return;
        IsBrowserMissing = true;
        Ask("MissingTitle", "MissingText", "TryAgain");
    }

    public void OnAuthReply(string response)
    {
        OnAuthEvent?.Invoke(response);
        var waiting = OnAppDidBecomeActiveEvent;
        OnAppDidBecomeActiveEvent = null;
        waiting?.Invoke();
        OnNativeViewClosed("");
    }

    public void OnNativeViewClosed(string response)
    {
        if (_nativeBrowserViewOpened is not { } open) return;
        _nativeBrowserViewOpened = null;
        open.Cancel();
        OnViewClosedEvent?.Invoke();
    }

    protected override void Created()
    {
        Scenes.Answer(this, nameof(OnAuthReply), OnAuthReply);
        Scenes.Answer(this, nameof(OnNativeViewClosed), OnNativeViewClosed);
        Host.BrowserFailed += OnBrowserFailed;
    }

    protected override void FocusChanged(bool focused)
    {
        if (focused) WindowFocused?.Invoke();
    }

    protected override void Destroyed()
    {
        Host.BrowserFailed -= OnBrowserFailed;
        wayBack?.Dispose();
    }

    private void OnBrowserFailed(Uri address) => ReportMissingBrowser();

    /// <summary>Shows the note with other texts.</summary>
    private void Ask(string title, string text, string again)
    {
        _nativeBrowserViewOpened?.Cancel();
        var open = _nativeBrowserViewOpened = new();
        Wait().Unawaited();

        async Task Wait()
        {
            if (await Dialog.Ask(open.Token, Text(title), Text(text), Text("Cancel"), Text(again)) == 0)
            {
                OnNativeViewClosed("");
                return;
            }
            OpenNativeBrowserView(openAgain);
            openAgain?.Invoke();
        }
    }

    private string Text(string term) => Texts.GetText("Browser/" + term);
}
