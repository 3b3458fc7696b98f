using Engine.Time;
using Engine.Web;
using Foundation.Logging;
using Foundation.Text;
using ModelToolkit.Utilities;

namespace InstructionsPlatform.Loading.Content;

public static class NetworkUtils
{
    private const int LongestName = 255;

    /// <summary>
    /// Whether the network is there: any answer proves it, also one that refuses. Without an address to ask, the program is
    /// offline.
    /// </summary>
    /// <param name="timeOut">Seconds of app time.</param>
    public static async Task<bool> HasInternetConnection(double timeOut = 5, CancellationToken cancellationToken = default)
    {
        if (Utils.ConnectivityProbe == "") return false;
        var call = WebCall.Head(Utils.ConnectivityProbe);
        using var ended = CancellationTokenSource.CreateLinkedTokenSource(cancellationToken);
        var asking = call.Send();
        await Task.WhenAny(asking, Frames.Delay(timeOut, ended.Token));
        ended.Cancel();
        if (asking.IsCompleted) return call.Result is WebResult.Success or WebResult.ProtocolError;
        call.Abort();
        ZEKOLogger.LogWarning(ZORVPlatformLogCategories.Loaders,
            cancellationToken.IsCancellationRequested ? "HasInternetConnection canceled!" : $"HasInternetConnection timed out after {timeOut} seconds!");
        return false;
    }

    /// <summary>An address as the name of a file.</summary>
    public static string CleanUrl(string address)
    {
        var start = address.IndexOf("://", StringComparison.Ordinal);
        return (start < 0 ? address : address[(start + 3)..]).ToValidFileName().Truncate(LongestName)!;
    }
}
