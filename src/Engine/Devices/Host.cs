using System.Diagnostics;
using System.Globalization;
using Engine.Objects;
using Engine.Storage;
using Engine.Time;

namespace Engine.Devices;

/// <summary>The machine on which the virtual device stands: its browser, and the links with which it starts the program.</summary>
public static class Host
{
    private static SingleStart? start;

    static Host() => EngineRun.Cleared += Forget;

    /// <summary>Raised on the main thread for each link with which the program is started while it runs already.</summary>
    public static event Action<string>? LinkArrived;

    /// <summary>The last link with which the program was started; empty for none.</summary>
    public static string Link { get; private set; } = "";

    /// <summary>What its user speaks, as de-DE; empty if it does not say so. A run by hand has no user.</summary>
    public static string Language => Clock.IsHandDriven ? "" : CultureInfo.InstalledUICulture.Name;

    /// <summary>Shows an address that has passed the check. A run by hand only remembers it.</summary>
    public static Action<Uri> Browser { get; set; } = Show;

    /// <summary>Raised when a page could not be shown, for somebody to say so.</summary>
    public static event Action<Uri>? BrowserFailed;

    /// <summary>What the browser was last asked for.</summary>
    public static Uri? Browsed { get; private set; }

    /// <summary>Opens a web page in the user's browser. False for anything but http and https, and where there is no browser.</summary>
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
            BrowserFailed.Call(uri);
            return false;
        }
    }

    /// <summary>
    /// Whether this is the only start on the user's folder. If not, the link has gone to the program that runs there, and
    /// this one should end.
    /// </summary>
    public static bool Claim(string link = "")
    {
        Link = link;
        start = SingleStart.TryClaim(Folders.User, text => Loop.Post(() =>
        {
            Link = text;
            LinkArrived.Call(text);
        }));
        if (start is null) SingleStart.HandOver(Folders.User, link);
        return start is not null;
    }

    /// <summary>A question stands in front of everything.</summary>
    public static bool IsAsking => Scenes.FindObject(nameof(Dialog)) is not null;

    /// <summary>Asks in front of everything on the device, and answers with the number of the button.</summary>
    public static Task<int> Ask(string title, string text, params string[] buttons) => Dialog.Ask(title, text, buttons);

    /// <summary>The same, but the question goes away without an answer when it no longer matters.</summary>
    public static Task<int> Ask(CancellationToken over, string title, string text, params string[] buttons) => Dialog.Ask(title, text, buttons, over);

    public static void Quit() => Loop.Quit();

    private static void Forget()
    {
        start?.Dispose();
        (start, LinkArrived, BrowserFailed, Link, Browser, Browsed) = (null, null, null, "", Show, null);
    }

    private static void Show(Uri uri)
    {
        if (Clock.IsHandDriven) return;
        var program = new ProcessStartInfo(OperatingSystem.IsMacOS() ? "open" : "xdg-open") { RedirectStandardOutput = true, RedirectStandardError = true };
        if (OperatingSystem.IsWindows()) program = new ProcessStartInfo("explorer.exe");
        program.ArgumentList.Add(uri.AbsoluteUri);
        Process.Start(program)?.Dispose();
    }
}
