using Foundation.Logging;
using InstructionsLibrary.Reading;
using InstructionsPlatform.Loading.Content;
using InstructionsPlatform.Utilities;
using ModelToolkit.Assets;

namespace InstructionsPlatform.Loading;

/// <summary>Logs why a load has failed, and chooses the pop-up that explains it.</summary>
public static class LoadFailure
{
    private const string Update = "UpdateAppPopup", Failed = "SkuFailedPopup", Offline = "SkuFailedNoInternetPopup";

    /// <summary>
    /// Returns the name of the pop-up, or null if the load was cancelled. It may take some seconds, because it checks the
    /// network if something could not be downloaded.
    /// </summary>
    public static async Task<string?> GetPopup(Exception failure)
    {
        switch (failure)
        {
            case OperationCanceledException: return null;
            case PlatformLoadingException known:
                Log(known.PopUpId);
                return known.PopUpId;
            case VersionException:
                Log(failure.Message);
                return Update;
            case RequestOperatorException missing:
                // A refused request counts as a failure of the network too, so the entities don't tell whether there is one.
                var isOffline = missing.FailedEntities.Any(IsFromTheWeb) && !await NetworkUtils.HasInternetConnection();
                Log(missing.FailedEntities, isOffline);
                return isOffline ? Offline : Failed;
            default:
                Log($"{failure}");
                return Failed;
        }
    }

    private static bool IsFromTheWeb(Entity entity) => entity switch
    {
        Asset asset => asset.Args.FullUrl.HasUrlPrefix(),
        CompoundEntity compound => compound.GetAllSubEntities().Exists(IsFromTheWeb),
        _ => false,
    };

    private static void Log(IReadOnlyList<Entity> entities, bool isOffline)
    {
        if (entities.FirstOrDefault(static one => one.IsFailed()) is { } failed)
        {
            var asset = failed as Asset;
            var callStack = string.IsNullOrEmpty(asset?.DebugCallStack) ? "" : $"\n callstack:{asset.DebugCallStack}";
            Log($"{failed.EntityStatus} {failed.GetType().FullName} failedNetwork {isOffline} url:{asset?.Args.FullUrl}{callStack}");
            return;
        }
        foreach (var asset in entities.OfType<Asset>())
            ZEKOLogger.LogWarning(ZORVPlatformLogCategories.Loaders, "Optional Asset Load Failed: " + asset.Args.FullUrl);
    }

    private static void Log(string reason) =>
        ZEKOLogger.LogWarning(ZORVPlatformLogCategories.Loaders, "Start experience failed: " + reason);
}
