using App.Toys.Levels;
using App.Utility;
using Engine.Time;
using Newtonsoft.Json;

namespace App.Data.UserData;

/// <summary>
/// Coins that are not part of the total yet: those of the current level, and those that figures earned without the app, which
/// are added at the end of the next level. Figures report them only once, so every change is saved immediately.
/// </summary>
public sealed class LevelRoom(UserStateFile file) : Room(file)
{
    /// <summary>When each figure last reported a total in this run, in seconds since the program's start.</summary>
    private readonly Dictionary<string, double> heard = [];

    public int CoinsEarnedAlone => Get<State>().CoinsEarnedAlone;

    /// <summary>The coins of the current level, or of the last one if it was never ended.</summary>
    public int CoinsOfLevel => Get<State>().CoinsOfLevel;

    public void KeepEarnedAlone(int coins)
    {
        Change<State>(kept => kept.CoinsEarnedAlone += coins);
        Save();
    }

    /// <summary>Returns these coins, which are not kept any longer. Does not save.</summary>
    public int TakeEarnedAlone()
    {
        var coins = CoinsEarnedAlone;
        if (coins > 0) Change<State>(static kept => kept.CoinsEarnedAlone = 0);
        return coins;
    }

    /// <inheritdoc cref="TakeEarnedAlone()"/>
    internal static int TakeEarnedAlone(UserStateStore store)
    {
        var kept = store.Get<State>();
        (var coins, kept.CoinsEarnedAlone) = (kept.CoinsEarnedAlone, 0);
        return coins;
    }

    /// <param name="total">The total of this kind since the figure's level began.</param>
    public void KeepOfLevel(string deviceId, GameEvent kind, int total, int newCoins)
    {
        Note(deviceId, kind, total);
        Change<State>(kept => kept.CoinsOfLevel += newCoins);
        Save();
    }

    /// <summary>Adds coins to the current level that were taken for those of an earlier one, and saves.</summary>
    public void KeepOfLevel(int coins)
    {
        Change<State>(kept => kept.CoinsOfLevel += coins);
        Save();
    }

    /// <summary>Records the total that the figure has reported. Does not save.</summary>
    public void Note(string deviceId, GameEvent kind, int total)
    {
        heard[deviceId] = Clock.Running;
        var now = DateTimeUtility.DateToString(Clock.UtcNow);
        Change<State>(kept =>
        {
            if (!kept.Told.TryGetValue(deviceId, out var told)) kept.Told.Add(deviceId, told = []);
            told[(int)kind] = total;
            kept.ToldAt[deviceId] = now;
        });
    }

    /// <summary>
    /// Returns the seconds since the figure last reported a total; infinity if that is not known. The program's own seconds count if they
    /// are more than those between the two dates: somebody may have set the clock back.
    /// </summary>
    public double SecondsSinceTold(string deviceId) =>
        DateTimeUtility.StringToNullableDate(Get<State>().ToldAt.GetValueOrDefault(deviceId)) is { } at
            ? Math.Max((Clock.UtcNow - at).TotalSeconds, Clock.Running - heard.GetValueOrDefault(deviceId))
            : double.PositiveInfinity;

    /// <summary>Returns the totals that the figure has reported for the level that it may still be playing, by kind.</summary>
    public Dictionary<GameEvent, int> ToldOfLevel(string deviceId) =>
        Get<State>().Told.TryGetValue(deviceId, out var told)
            ? told.ToDictionary(static kind => (GameEvent)kind.Key, static kind => kind.Value)
            : [];

    /// <summary>Called when the figure's next level begins, because its totals start again at 0. Does not save.</summary>
    public void ForgetLevelOf(string deviceId)
    {
        if (!Get<State>().Told.ContainsKey(deviceId)) return;
        Change<State>(kept =>
        {
            kept.Told.Remove(deviceId);
            kept.ToldAt.Remove(deviceId);
        });
    }

    /// <summary>Discards the coins counted so far, because the current level is counted again from its beginning.</summary>
    public void CountLevelAgain() => Change<State>(static kept =>
    {
        kept.CoinsOfLevel = 0;
        kept.Told.Clear();
        kept.ToldAt.Clear();
    });

    /// <summary>Called when the level's coins are added to the total. Does not save, so that a single save moves them.</summary>
    public void EndLevel() => Change<State>(static kept => kept.CoinsOfLevel = 0);

    private sealed class State : IKept
    {
        [JsonProperty("_coinsEarnedAlone", Order = 29, DefaultValueHandling = DefaultValueHandling.Ignore)] public int CoinsEarnedAlone;
        [JsonProperty("_coinsOfLevel", Order = 30, DefaultValueHandling = DefaultValueHandling.Ignore)] public int CoinsOfLevel;

        /// <summary>The reported totals by figure and kind.</summary>
        [JsonProperty("_toldOfLevel", Order = 31)] public Dictionary<string, Dictionary<int, int>> Told = [];

        /// <summary>When each figure has last reported one of them.</summary>
        [JsonProperty("_toldOfLevelAt", Order = 41)] public Dictionary<string, string> ToldAt = [];

        public bool ShouldSerializeTold() => Told.Count > 0;
        public bool ShouldSerializeToldAt() => ToldAt.Count > 0;

        /// <summary>A figure that still plays goes on with its totals; without those it has told, all its coins would come back.</summary>
        public bool TakeOver(IKept before)
        {
            (Told, ToldAt) = (((State)before).Told, ((State)before).ToldAt);
            return Told.Count > 0;
        }
    }
}
