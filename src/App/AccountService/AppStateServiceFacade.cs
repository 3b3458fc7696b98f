using Foundation.Logging;
using Newtonsoft.Json.Linq;
using ServiceSdk.AppState;

namespace App.AccountService;

/// <inheritdoc cref="IAppStateService"/>
public interface IAppStateServiceFacade
{
    Task<bool> UpdateState(string stateName, JObject json, float timeoutInSeconds);

    /// <summary>Throws if there is no valid response.</summary>
    Task<AppStateModel> DownloadState(string stateName, float timeoutInSeconds);
}

public sealed class AppStateServiceFacade(IAppStateService appStateService) : IAppStateServiceFacade
{
    private readonly IMoskLogger logger = new MoskLogger<AppStateServiceFacade>();

    public async Task<bool> UpdateState(string stateName, JObject json, float timeoutInSeconds)
    {
        var succeeded = await appStateService.UpdateState(stateName, json, timeoutInSeconds);
        logger.Verbose($"Updated state. State type: {stateName}, content: {json}, succeeded: {succeeded}.");
        return succeeded;
    }

    public async Task<AppStateModel> DownloadState(string stateName, float timeoutInSeconds)
    {
        var model = await appStateService.DownloadState(stateName, timeoutInSeconds)
            ?? throw new IOException($"The state {stateName} could not be downloaded.");
        logger.Verbose($"Downloaded state. State type: {stateName}, result: {model.Content}.");
        return model;
    }
}
