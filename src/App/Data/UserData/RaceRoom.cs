using App.Data.CloudStates;
using App.Utility;
using Engine.Time;
using Newtonsoft.Json;

namespace App.Data.UserData;

/// <summary>The results of the user's races.</summary>
public sealed class RaceRoom(UserStateFile file)
    : SyncedRoom<MoskSyncRacingStatsState>(file, new("RacingStats", "moskracingstate", "Syncing State. State: RacingStats."))
{
    private string reset = "";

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
            // Later than all races that were deleted, even if those come from a device whose clock is ahead.
            stats.LastRaceTimeStamp = DateTimeUtility.DateToString(DateTimeUtility.After(now, stats.Time, kept.Erased.Time));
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
    public void ReconcileRacingStats(RacingStats remote) => Change<State>(kept => kept.RacingStats = kept.RacingStats.With(remote));

    protected override Merged Merge(MoskSyncRacingStatsState? remote)
    {
        var before = GetRacingStats().Clone();
        if (remote is not null)
        {
            var theirs = new RacingStats(remote.LastRaceCoins, remote.LastRaceTimeStamp, remote.BestRaceCoins);
            var known = DateTimeUtility.StringToNullableDate(Get<State>().ResetTime);
            if (new LaterTime(known, remote.ResetTime).IsSecond) Change<State>(kept =>
                (kept.RacingStats, kept.ResetTime, kept.Erased) =
                    (kept.RacingStats.Since(remote.Erased), remote.ResetTime, remote.Erased));
            else if (new LaterTime(remote.ResetTime, known).IsSecond) theirs = theirs.Since(Get<State>().Erased);
            ReconcileRacingStats(theirs);
        }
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
            ResetTime = Get<State>().ResetTime,
            Erased = Get<State>().Erased,
        };
    }

    protected override MoskSyncRacingStatsState ForReset()
    {
        reset = DateTimeUtility.DateToString(
            DateTimeUtility.After(Clock.UtcNow, DateTimeUtility.StringToNullableDate(Get<State>().ResetTime)));
        return new() { ResetTime = reset, Erased = Get<State>().ErasedByNow };
    }

    public override void HasBeenReset() => Change<State>(kept =>
        (kept.RacingStats, kept.ResetTime, kept.Erased) = (new(), reset, kept.ErasedByNow));

    private sealed class State : IOwned
    {
        [JsonProperty("_racingStats", Order = 22)] public RacingStats RacingStats = new();

        /// <summary>The best race may be that of a user who has signed out, so the best one since then is remembered, too.</summary>
        [JsonProperty("_bestRaceSinceSignOut", Order = 34, DefaultValueHandling = DefaultValueHandling.Ignore)]
        public int BestSinceSignOut;

        /// <summary>When the results were last reset, on any device.</summary>
        [JsonProperty("_racesReset", Order = 36)] public string ResetTime = "";

        /// <summary>The results that were deleted then, or by a reset before.</summary>
        [JsonProperty("_erasedRaces", Order = 37)] public RacingStats Erased = new();

        /// <summary>Other devices may not have heard of the last reset yet, and only hear of the next one.</summary>
        public RacingStats ErasedByNow => Erased.With(RacingStats);

        public bool ShouldSerializeResetTime() => ResetTime.Length > 0;
        public bool ShouldSerializeErased() => ResetTime.Length > 0;

        public bool TakeOver(IKept before)
        {
            (ResetTime, Erased) = (((State)before).ResetTime, ((State)before).Erased);
            return false;
        }

        public void HasSignedOut() => BestSinceSignOut = 0;

        public void Receive(IOwned shown, IOwned before)
        {
            var (state, old) = ((State)shown, ((State)before).RacingStats);
            var (last, best) = (state.RacingStats, state.RacingStats.BestRaceCoins);
            if (last.LastRaceTimeStamp != old.LastRaceTimeStamp || best > old.BestRaceCoins)
                RacingStats = RacingStats.With(
                    new(last.LastRaceCoins, last.LastRaceTimeStamp, best > old.BestRaceCoins ? best : state.BestSinceSignOut));
        }
    }
}

public sealed class MoskSyncRacingStatsState : SynchronizedUserState
{
    [JsonProperty("lastracecoins")] public int LastRaceCoins { get; set; }
    [JsonProperty("lastracetime")] public string LastRaceTimeStamp { get; set; } = "";
    [JsonProperty("bestracecoins")] public int BestRaceCoins { get; set; }

    /// <summary>When the results were last reset. Devices that did not know of it then delete the erased ones.</summary>
    [JsonProperty("resettime")] public string ResetTime { get; set; } = "";
    [JsonProperty("erased")] public RacingStats Erased { get; set; } = new();

    public bool ShouldSerializeResetTime() => ResetTime.Length > 0;
    public bool ShouldSerializeErased() => ResetTime.Length > 0;
}
