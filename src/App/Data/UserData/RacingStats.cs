using App.Utility;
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

    internal DateTime? Time => DateTimeUtility.StringToNullableDate(LastRaceTimeStamp);

    public RacingStats Clone() => new(LastRaceCoins, LastRaceTimeStamp, BestRaceCoins);

    /// <summary>The later one of the last races, and the better one of the best.</summary>
    internal RacingStats With(RacingStats other)
    {
        var last = Time is { } time && !(other.Time > time) ? this : other;
        return new(last.LastRaceCoins, last.LastRaceTimeStamp, Math.Max(BestRaceCoins, other.BestRaceCoins));
    }

    /// <summary>What is left after a reset of which the device with these results did not know.</summary>
    internal RacingStats Since(RacingStats erased)
    {
        var isLastNew = Time is { } time && !(erased.Time >= time);
        var best = BestRaceCoins > erased.BestRaceCoins ? BestRaceCoins : isLastNew ? LastRaceCoins : 0;
        return isLastNew ? new(LastRaceCoins, LastRaceTimeStamp, best) : new(0, "", best);
    }

    /// <summary>Compares only the coins, not the time.</summary>
    public bool Equals(RacingStats? other) =>
        other is not null && (other.LastRaceCoins, other.BestRaceCoins) == (LastRaceCoins, BestRaceCoins);
    public override bool Equals(object? other) => Equals(other as RacingStats);
    public override int GetHashCode() => HashCode.Combine(LastRaceCoins, BestRaceCoins);
}
