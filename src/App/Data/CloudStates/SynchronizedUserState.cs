using Newtonsoft.Json;

namespace App.Data.CloudStates;

/// <summary>One topic as the cloud keeps it. What was never written, and what a reset writes, are a new one's values.</summary>
public abstract class SynchronizedUserState
{
    /// <summary>When it was made, in UTC.</summary>
    [JsonProperty("timestamp")] public string Timestamp { get; set; } = "";

    /// <summary>-1 for a state that was never written or was reset.</summary>
    [JsonProperty("userstateversion")] public int UserStateVersion { get; set; } = -1;
}
