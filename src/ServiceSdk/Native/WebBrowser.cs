using Engine.Machine;

namespace ServiceSdk.Native;

/// <summary>The system's browser.</summary>
public static class WebBrowser
{
    /// <summary>False if the text is no web address.</summary>
    public static bool Open(string url) => Host.Browse(url);

    /// <summary>Does nothing: the pages in the system's browser are the user's to close.</summary>
    public static void DismissNativeView() { }
}
