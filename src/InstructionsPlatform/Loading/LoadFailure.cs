using InstructionsLibrary;
using InstructionsPlatform.Loading.Content;
using ModelToolkit.Assets;

namespace InstructionsPlatform.Loading;

/// <summary>Tells by which pop-up a failed loading is explained.</summary>
public static class LoadFailure
{
    private const string Update = "UpdateAppPopup", Failed = "SkuFailedPopup", Offline = "SkuFailedNoInternetPopup";

    /// <summary>None for a loading that somebody has cancelled. It may take the seconds of a look at the network.</summary>
    public static async Task<string?> GetPopup(Exception failure) => failure switch
    {
        OperationCanceledException => null,
        PlatformLoadingException known => known.PopUpId,
        VersionException => Update,
        RequestOperatorException => await NetworkUtils.HasInternetConnection() ? Failed : Offline,
        _ => Failed,
    };
}
