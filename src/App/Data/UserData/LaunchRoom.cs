using App.Utility;
using Engine.Time;
using Newtonsoft.Json;

namespace App.Data.UserData;

/// <summary>Counts the starts of the app and the played levels.</summary>
public sealed class LaunchRoom(UserStateFile file) : Room(file)
{
    private const int MostLevelPlaysCounted = 3;

    public int Count => Get<State>().LaunchCount;

    /// <summary>Counts this start. Saves.</summary>
    public (int Count, bool IsFirstOfDay) Add()
    {
        var (now, last) = (Clock.LocalNow, DateTimeUtility.FromGeneralText(Get<State>().LaunchTime));
        Change<State>(kept =>
        {
            kept.LaunchCount++;
            kept.LaunchTime = DateTimeUtility.ToGeneralText(now);
        });
        Save();
        return (Count, last.Date != now.Date);
    }

    /// <summary>Counts up to three at most. Does not save.</summary>
    public int IncrementAndGetLevelPlayCount()
    {
        Change<State>(static kept => kept.LevelPlayCount = Math.Min(kept.LevelPlayCount + 1, MostLevelPlaysCounted));
        return Get<State>().LevelPlayCount;
    }

    private sealed class State : IKept
    {
        [JsonProperty("_launchCount", Order = 20)] public int LaunchCount;
        [JsonProperty("_levelPlayCount", Order = 21)] public int LevelPlayCount;
        [JsonProperty("_launchTime", Order = 25)] public string? LaunchTime;
    }
}
