using Engine.Devices;

namespace ServiceSdk.Native;

/// <summary>The system's browser.</summary>
public static class WebBrowser
{
    /// <summary>False for what is no web address.</summary>
    public static bool Open(string url) => Host.Browse(url);

    /// <summary>The browser's pages are the user's: they close them themselves.</summary>
    public static void DismissNativeView() { }
}
