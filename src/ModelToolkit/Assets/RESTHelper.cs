using Engine;
using Foundation.Logging;

namespace ModelToolkit.Assets;

public interface IRESTRequestListener
{
    void SendRESTRequest(string guid, string url, string requestType, string? postData);
}

/// <summary>Hands the requests of authenticated assets to a listener outside, and takes its answers.</summary>
public static class RESTHelper
{
    private static readonly Dictionary<string, Asset> assetsInProgress = [];

    public static IRESTRequestListener? RequestListener { get; private set; }

    static RESTHelper() => StaticState.Cleared += Forget;

    private static void Forget()
    {
        assetsInProgress.Clear();
        RequestListener = null;
    }

    /// <summary>The first listener stays.</summary>
    public static void SetRequestListener(IRESTRequestListener listener) => RequestListener ??= listener;

    public static void WrapSendRESTRequest(string url, string? postData, Asset asset)
    {
        var id = Guid.NewGuid().ToString("D");
        assetsInProgress[id] = asset;
        RequestListener?.SendRESTRequest(id, url, asset.Args.OperationType.ToString(), postData);
    }

    /// <summary>The request's id, the status and the text, separated by "|".</summary>
    public static void CompleteRESTRequest(string receivedData)
    {
        var parts = receivedData.Split('|');
        if (!assetsInProgress.Remove(parts[0], out var asset))
        {
            ZEKOLogger.LogWarning("ModelSDK.RESTHelper", "Asset not found in REST Helper. This should never happen");
            return;
        }
        if (asset.EntityStatus != EntityStatus.Progress) return; // stopped meanwhile
        asset.EntityStatus = Enum.TryParse<EntityStatus>(parts.ElementAtOrDefault(1), ignoreCase: true, out var status)
            ? status
            : EntityStatus.None;
        if (status == EntityStatus.Complete && asset is TextAsset document && parts.Length > 2) document.SetText(parts[2]);
        asset.Finish(asset.EntityStatus, RequestOperator.Instance.OnEntityComplete);
    }
}
