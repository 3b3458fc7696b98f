using Engine.Devices;
using Engine.Objects;
using Engine.Time;

namespace ServiceSdk.Native;

/// <summary>
/// Hears what comes from outside the program: the browser's answers, as one text each. While people are in the browser,
/// a note in the window says so and lets them give up.
/// </summary>
public sealed class AsyncProcessor : Component
{
    private CancellationTokenSource? _nativeBrowserViewOpened;

    /// <summary>Raised with the query that the browser has brought back.</summary>
    public event Action<string>? OnAuthEvent;

    /// <summary>Raised when the user is back from the browser, with an answer or without.</summary>
    public event Action? OnViewClosedEvent;

    /// <summary>Raised with the next answer, after which its listeners are forgotten.</summary>
    public event Action? OnAppDidBecomeActiveEvent;

    public void OpenNativeBrowserView()
    {
        _nativeBrowserViewOpened?.Cancel();
        var open = _nativeBrowserViewOpened = new();
        Ask().Unawaited();

        async Task Ask()
        {
            // The page can be opened again: browsers lose pages, and people close them.
            while (await Host.Ask(open.Token, Text("Title"), Text("Text"), Text("Cancel"), Text("Again")) == 1)
                WebBrowser.Open($"{Host.Browsed}");
            OnNativeViewClosed("");
        }

        static string Text(string term) => ZEKORoot.LocalizationManager.GetText("Browser/" + term);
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
    }
}
