using App.Data.CloudStates;
using App.Utility;
using Engine.Time;
using Newtonsoft.Json;

namespace App.Data.UserData;

/// <summary>The results of the user's races.</summary>
public sealed class RaceRoom(UserStateFile file)
    : SyncedRoom<MoskSyncRacingStatsState>(file, new("RacingStats", "moskracingstate", "Syncing State. State: RacingStats."))
{
    /// <summary>Raised with the new results.</summary>
    public event Action<RacingStats>? OnRacingStatsChanged;

    public RacingStats GetRacingStats() => Get<State>().RacingStats;

    /// <summary>Notifies listeners, but does not save.</summary>
    public void SaveRaceStats(int raceCoins)
    {
        var now = Clock.UtcNow;
        Change<State>(kept =>
        {
            var stats = kept.RacingStats;
            stats.LastRaceCoins = raceCoins;
            stats.LastRaceTimeStamp = DateTimeUtility.DateToString(DateTimeUtility.After(now,
                DateTimeUtility.StringToNullableDate(stats.LastRaceTimeStamp)));
            stats.BestRaceCoins = Math.Max(stats.BestRaceCoins, raceCoins);
        });
        OnRacingStatsChanged.Call(GetRacingStats());
    }

    public void ResetRacingStats()
    {
        Change<State>(static kept => (kept.RacingStats.LastRaceCoins, kept.RacingStats.BestRaceCoins) = (0, 0));
        OnRacingStatsChanged.Call(new());
    }

    /// <summary>Keeps the best race of both states as the best one, and the later race as the last one.</summary>
    public void ReconcileRacingStats(RacingStats remote) => Change<State>(kept =>
    {
        var local = kept.RacingStats;
        var localTime = DateTimeUtility.StringToNullableDate(local.LastRaceTimeStamp);
        var remoteTime = DateTimeUtility.StringToNullableDate(remote.LastRaceTimeStamp);
        var last = localTime is not null && (remoteTime is null || remoteTime <= localTime) ? local : remote;
        kept.RacingStats = new(last.LastRaceCoins, last.LastRaceTimeStamp, Math.Max(local.BestRaceCoins, remote.BestRaceCoins));
    });

    protected override Merged Merge(MoskSyncRacingStatsState? remote, string account)
    {
        var before = GetRacingStats().Clone();
        if (remote is not null) ReconcileRacingStats(new(remote.LastRaceCoins, remote.LastRaceTimeStamp, remote.BestRaceCoins));
        return new(IsLocalOutdated: !GetRacingStats().Equals(before));
    }

    protected override MoskSyncRacingStatsState ForCloud()
    {
        var stats = GetRacingStats();
        return new()
        {
            LastRaceCoins = stats.LastRaceCoins,
            LastRaceTimeStamp = stats.LastRaceTimeStamp,
            BestRaceCoins = stats.BestRaceCoins,
        };
    }

    private sealed class State : IKept
    {
        [JsonProperty("_racingStats", Order = 22)] public RacingStats RacingStats = new();
    }
}

public sealed class MoskSyncRacingStatsState : SynchronizedUserState
{
    [JsonProperty("lastracecoins")] public int LastRaceCoins { get; set; }
    [JsonProperty("lastracetime")] public string LastRaceTimeStamp { get; set; } = "";
    [JsonProperty("bestracecoins")] public int BestRaceCoins { get; set; }
}
