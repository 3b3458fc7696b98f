using Newtonsoft.Json;

namespace App.Data.CloudStates;

/// <summary>
/// The data of one room as it is stored in the cloud. Missing values, and all values after a reset, are the initial ones.
/// </summary>
public abstract class SynchronizedUserState
{
    /// <summary>The time at which the state was created, in UTC.</summary>
    [JsonProperty("timestamp")] public string Timestamp { get; set; } = "";

    /// <summary>The version of the user's data; -1 for a state that was never written or was reset.</summary>
    [JsonProperty("userstateversion")] public int UserStateVersion { get; set; } = -1;
}
