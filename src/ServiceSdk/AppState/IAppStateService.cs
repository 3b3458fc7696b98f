using Newtonsoft.Json.Linq;

namespace ServiceSdk.AppState;

/// <summary>Small documents of the signed-in account, by name.</summary>
public interface IAppStateService
{
    void Initialize();

    /// <summary>
    /// Whether the service has confirmed the new state. It may have stored it even when this is false, if its answer was
    /// lost.
    /// </summary>
    Task<bool> UpdateState(string stateName, JObject json, float timeoutInSeconds);

    /// <summary>Null when there was no proper answer; a model without content when the service has no such state.</summary>
    Task<AppStateModel?> DownloadState(string stateName, float timeoutInSeconds);

    /// <summary>The friend's states of that name; empty for an account that is no friend.</summary>
    Task<IReadOnlyList<AppStateModel>> DownloadFriendsState(string stateName, string friendId, float timeoutInSeconds);
}
