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
    /// Whether the network is available: any answer proves it, even an error. If there is no address to ask, the program counts
    /// as offline.
    /// </summary>
    /// <param name="timeOut">In seconds of app time.</param>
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
            cancellationToken.IsCancellationRequested
                ? "HasInternetConnection canceled!"
                : $"HasInternetConnection timed out after {timeOut} seconds!");
        return false;
    }

    /// <summary>Converts an address into a file name.</summary>
    public static string CleanUrl(string address)
    {
        var start = address.IndexOf("://", StringComparison.Ordinal);
        return (start < 0 ? address : address[(start + 3)..]).ToValidFileName().Truncate(LongestName)!;
    }
}
