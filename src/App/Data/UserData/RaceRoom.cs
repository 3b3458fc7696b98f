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
            kept.BestSinceSignOut = Math.Max(kept.BestSinceSignOut, raceCoins);
        });
        OnRacingStatsChanged.Call(GetRacingStats());
    }

    public void ResetRacingStats()
    {
        Change<State>(static kept => (kept.RacingStats.LastRaceCoins, kept.RacingStats.BestRaceCoins) = (0, 0));
        OnRacingStatsChanged.Call(new());
    }

    /// <summary>Keeps the best race of both states as the best one, and the later race as the last one.</summary>
    public void ReconcileRacingStats(RacingStats remote) => Change<State>(kept => kept.Merge(remote));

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

    private sealed class State : IOwned
    {
        [JsonProperty("_racingStats", Order = 22)] public RacingStats RacingStats = new();

        /// <summary>The best race may be that of a user who has signed out, so the best one since then is remembered, too.</summary>
        [JsonProperty("_bestRaceSinceSignOut", Order = 34, DefaultValueHandling = DefaultValueHandling.Ignore)]
        public int BestSinceSignOut;

        public void Merge(RacingStats other)
        {
            var time = DateTimeUtility.StringToNullableDate(RacingStats.LastRaceTimeStamp);
            var otherTime = DateTimeUtility.StringToNullableDate(other.LastRaceTimeStamp);
            var last = time is not null && (otherTime is null || otherTime <= time) ? RacingStats : other;
            RacingStats = new(last.LastRaceCoins, last.LastRaceTimeStamp, Math.Max(RacingStats.BestRaceCoins, other.BestRaceCoins));
        }

        public void HasSignedOut() => BestSinceSignOut = 0;

        public void Receive(IOwned shown, IOwned before)
        {
            var (state, old) = ((State)shown, ((State)before).RacingStats);
            var (last, best) = (state.RacingStats, state.RacingStats.BestRaceCoins);
            if (last.LastRaceTimeStamp != old.LastRaceTimeStamp || best > old.BestRaceCoins)
                Merge(new(last.LastRaceCoins, last.LastRaceTimeStamp, best > old.BestRaceCoins ? best : state.BestSinceSignOut));
        }
    }
}

public sealed class MoskSyncRacingStatsState : SynchronizedUserState
{
    [JsonProperty("lastracecoins")] public int LastRaceCoins { get; set; }
    [JsonProperty("lastracetime")] public string LastRaceTimeStamp { get; set; } = "";
    [JsonProperty("bestracecoins")] public int BestRaceCoins { get; set; }
}
