using System.Diagnostics;
using System.Globalization;
using Engine.Storage;
using Engine.Time;

namespace Engine.Machine;

/// <summary>The machine that runs the virtual device: its browser, and the links with which it starts the program.</summary>
public static class Host
{
    private static SingleStart? start;
    private static BrowserDoor? door;

    static Host() => StaticState.Cleared += Forget;

    /// <summary>Raised on the main thread for each link with which the program is started again while it is running.</summary>
    public static event Action<string>? LinkArrived;

    /// <summary>The last link with which the program was started; empty if there was none.</summary>
    public static string Link { get; private set; } = "";

    /// <summary>The language of the machine's user, such as de-DE; empty if unknown. A hand-driven run has no user.</summary>
    public static string Language => Clock.IsHandDriven ? "" : CultureInfo.InstalledUICulture.Name;

    /// <summary>Opens an address that has been checked. A hand-driven run only remembers it.</summary>
    public static Action<Uri> Browser { get; set; } = Show;

    /// <summary>Raised when a page could not be opened, so that the user can be told. Its address is in the clipboard.</summary>
    public static event Action<Uri>? BrowserFailed;

    /// <summary>The last address passed to the browser.</summary>
    public static Uri? Browsed { get; private set; }

    /// <summary>
    /// Opens a web page in the user's browser. Returns false for anything but http and https, and if there is no browser.
    /// </summary>
    public static bool Browse(string address)
    {
        if (!Uri.TryCreate(address, UriKind.Absolute, out var uri) || uri.Scheme != Uri.UriSchemeHttp && uri.Scheme != Uri.UriSchemeHttps)
        {
            EngineLog.Warning($"No web address, and not opened: {address}");
            return false;
        }
        Browsed = uri;
        try
        {
            Browser(uri);
            return true;
        }
        catch (Exception error)
        {
            EngineLog.Error(error, typeof(Host));
            ReportFailure(uri);
            return false;
        }
    }

    /// <summary>
    /// Whether this is the only instance for the user's folder. If not, the link has been passed to the running instance, and this one
    /// should end.
    /// </summary>
    public static bool Claim(string link = "")
    {
        Link = link;
        start = SingleStart.TryClaim(Folders.User, text => Loop.Post(() =>
        {
            Window.ComeForward(); // it may be minimised, or lie behind others
            if (text.Length == 0) return;
            Link = text;
            LinkArrived.Call(text);
        }));
        if (start is null) SingleStart.HandOver(Folders.User, link);
        return start is not null;
    }

    public static void Quit() => Loop.Quit();

    private static void Forget()
    {
        start?.Dispose();
        door?.Dispose();
        start = null;
        door = null;
        LinkArrived = null;
        BrowserFailed = null;
        Link = "";
        Browser = Show;
        Browsed = null;
    }

    private static void Show(Uri uri)
    {
        if (Clock.IsHandDriven) return;
        var program = new ProcessStartInfo(OperatingSystem.IsMacOS() ? "open" : "xdg-open")
        {
            RedirectStandardOutput = true,
            RedirectStandardError = true,
        };
        if (OperatingSystem.IsWindows()) program = new ProcessStartInfo("explorer.exe");
        door?.Dispose();
        door = SecretSegment.IsIn(uri.AbsoluteUri) ? BrowserDoor.To(uri) : null;
        program.ArgumentList.Add((door?.Address ?? uri).AbsoluteUri);
        if (Process.Start(program) is not { } opener) return;
        if (OperatingSystem.IsWindows()) opener.Dispose(); // its result says nothing
        else Watch(opener, uri).Unawaited();
    }

    /// <summary>Reports a failure if the program that looks for a browser soon ends without one.</summary>
    internal static async Task Watch(Process opener, Uri uri)
    {
        using var _ = opener;
        using var work = RealWork.Begin();
        using var patience = new CancellationTokenSource(TimeSpan.FromSeconds(5));
        try { await opener.WaitForExitAsync(patience.Token); }
        catch (OperationCanceledException) { return; } // it may run as long as the browser
        if (opener.ExitCode == 0) return;
        EngineLog.Warning($"No browser opens: {opener.StartInfo.FileName} ended with {opener.ExitCode}.");
        ReportFailure(uri);
    }

    private static void ReportFailure(Uri uri)
    {
        Clipboard.Text = uri.AbsoluteUri;
        BrowserFailed.Call(uri);
    }
}
