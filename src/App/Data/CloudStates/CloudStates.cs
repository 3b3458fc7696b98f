using App.Data.UserData;
using Newtonsoft.Json;

namespace App.Data.CloudStates;

/// <summary>One kind of progress as the cloud keeps it. What was never written has the values given here.</summary>
public abstract class SynchronizedUserState
{
    /// <summary>When it was made, in UTC.</summary>
    [JsonProperty("timestamp")] public string Timestamp { get; set; } = "";

    /// <summary>-1 for a state that was never written or was reset.</summary>
    [JsonProperty("userstateversion")] public int UserStateVersion { get; set; } = -1;
}

public sealed class MoskSyncCoinState : SynchronizedUserState
{
    [JsonProperty("coins")] public int Coins { get; set; }

    /// <summary>By device, for the <see cref="CloudLedger"/>. None in the states of apps that do not know of it.</summary>
    [JsonProperty("earned", NullValueHandling = NullValueHandling.Ignore)] public Dictionary<string, int>? Earned { get; set; }
}

public sealed class MoskSyncRacingStatsState : SynchronizedUserState
{
    [JsonProperty("lastracecoins")] public int LastRaceCoins { get; set; }
    [JsonProperty("lastracetime")] public string LastRaceTimeStamp { get; set; } = "";
    [JsonProperty("bestracecoins")] public int BestRaceCoins { get; set; }
}

public sealed class MoskSyncTrainingState : SynchronizedUserState
{
    [JsonProperty("exercises")] public List<MoskSyncTrainingExerciseState> Exercises { get; set; } = [];
}

public sealed class MoskSyncTrainingExerciseState
{
    [JsonProperty("uid")] public int UID { get; set; } = -1;
    [JsonProperty("completedtime")] public string CompletedTimestamp { get; set; } = "";
    [JsonProperty("removedtime")] public string RemovedTimestamp { get; set; } = "";
}

public sealed class MoskSyncFavoriteState : SynchronizedUserState
{
    [JsonProperty("favorites")] public List<MoskSyncFavoriteContentState> Favorites { get; set; } = [];
}

public sealed class MoskSyncFavoriteContentState
{
    [JsonProperty("identifier")] public string Identifier { get; set; } = "";
    [JsonProperty("creationtime")] public string CreationTime { get; set; } = "";
}

public sealed class MoskSyncDigitalCollectionState : SynchronizedUserState
{
    [JsonProperty("digitalcollection")] public List<SyncDigitalCollectionState> DigitalCollection { get; set; } = [];
}

public sealed class SyncDigitalCollectionState
{
    [JsonProperty("sku")] public string Sku { get; set; } = "";
    [JsonProperty("addedtime")] public string AddedTimestamp { get; set; } = "";
    [JsonProperty("removedtime")] public string RemovedTimestamp { get; set; } = "";
    [JsonProperty("unboxedtime")] public string UnboxedTimestamp { get; set; } = "";
    [JsonProperty("unboxanimationtime")] public string UnboxAnimationTimestamp { get; set; } = "";
}
