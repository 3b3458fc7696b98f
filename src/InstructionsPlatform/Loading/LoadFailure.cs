using InstructionsLibrary;
using InstructionsPlatform.Loading.Content;
using InstructionsPlatform.Utilities;
using ModelToolkit.Assets;

namespace InstructionsPlatform.Loading;

/// <summary>Chooses the pop-up that explains a failed load.</summary>
public static class LoadFailure
{
    private const string Update = "UpdateAppPopup", Failed = "SkuFailedPopup", Offline = "SkuFailedNoInternetPopup";

    /// <summary>
    /// Returns the name of the pop-up, or null if the load was cancelled. It may take some seconds, because it checks the
    /// network if something could not be downloaded.
    /// </summary>
    public static async Task<string?> GetPopup(Exception failure) => failure switch
    {
        OperationCanceledException => null,
        PlatformLoadingException known => known.PopUpId,
        VersionException => Update,
        RequestOperatorException failed when failed.FailedEntities.Any(IsFromTheWeb) =>
            await NetworkUtils.HasInternetConnection() ? Failed : Offline,
        _ => Failed,
    };

    private static bool IsFromTheWeb(Entity entity) => entity switch
    {
        Asset asset => asset.Args.FullUrl.HasUrlPrefix(),
        CompoundEntity compound => compound.GetAllSubEntities().Exists(IsFromTheWeb),
        _ => false,
    };
}
