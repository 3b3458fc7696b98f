using Engine.Machine;
using ServiceSdk.Localization;

namespace ServiceSdk.Native;

/// <summary>The system's browser.</summary>
public static class WebBrowser
{
    /// <summary>False if the text is no web address.</summary>
    public static bool Open(string url) => Host.Browse(url);

    /// <summary>Opens a page of the services in the app's language, whatever the browser's is.</summary>
    public static bool Open(string url, Locale locale)
    {
        var end = url.IndexOf('#') is >= 0 and var fragment ? fragment : url.Length;
        return Open(url.Insert(end, $"{(url.AsSpan(0, end).Contains('?') ? '&' : '?')}ui_locales={locale.ContentLocale}"));
    }

    /// <summary>Does nothing: the pages in the system's browser are the user's to close.</summary>
    public static void DismissNativeView() { }
}
