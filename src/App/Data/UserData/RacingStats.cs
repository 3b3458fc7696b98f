using Newtonsoft.Json;

namespace App.Data.UserData;

/// <summary>The results of the last race and the best one.</summary>
public sealed class RacingStats : IEquatable<RacingStats>
{
    [JsonProperty("lastRaceCoins")] public int LastRaceCoins { get; internal set; }
    [JsonProperty("bestRaceCoins")] public int BestRaceCoins { get; internal set; }

    /// <summary>When the last race ended, in UTC.</summary>
    [JsonProperty("lastRaceTimeStamp")] public string LastRaceTimeStamp { get; internal set; } = "";

    public RacingStats()
    {
    }

    public RacingStats(int lastRaceCoins, string lastRaceTimeStamp, int bestRaceCoins)
    {
        LastRaceCoins = lastRaceCoins;
        LastRaceTimeStamp = lastRaceTimeStamp;
        BestRaceCoins = bestRaceCoins;
    }

    public RacingStats Clone() => new(LastRaceCoins, LastRaceTimeStamp, BestRaceCoins);

    /// <summary>Compares only the coins, not the time.</summary>
    public bool Equals(RacingStats? other) =>
        other is not null && (other.LastRaceCoins, other.BestRaceCoins) == (LastRaceCoins, BestRaceCoins);
    public override bool Equals(object? other) => Equals(other as RacingStats);
    public override int GetHashCode() => HashCode.Combine(LastRaceCoins, BestRaceCoins);
}
