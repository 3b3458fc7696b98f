using Newtonsoft.Json.Linq;

namespace ServiceSdk.AppState;

/// <summary>Small documents of the signed-in account, by name.</summary>
public interface IAppStateService
{
    void Initialize();

    /// <summary>Whether the service has it now. False may also mean that it has, but could not say so.</summary>
    Task<bool> UpdateState(string stateName, JObject json, float timeoutInSeconds);

    /// <summary>None when there was no proper answer; a model without content when the service has no such state.</summary>
    Task<AppStateModel?> DownloadState(string stateName, float timeoutInSeconds);

    /// <summary>What a friend of the account has under that name; nothing for strangers.</summary>
    Task<IReadOnlyList<AppStateModel>> DownloadFriendsState(string stateName, string friendId, float timeoutInSeconds);
}
