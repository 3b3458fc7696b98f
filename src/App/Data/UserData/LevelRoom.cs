using App.Play.Events;
using Newtonsoft.Json;

namespace App.Data.UserData;

/// <summary>
/// Coins on their way from the figures to the total: those of a level that is still played, and those that figures earned
/// alone, which come with the next level's. Figures tell of them once, so that all is saved as it comes.
/// </summary>
public sealed class LevelRoom(UserStateFile file) : Room(file)
{
    public int CoinsEarnedAlone => Get<State>().CoinsEarnedAlone;

    /// <summary>Of the level that is still played, or that nobody has ended.</summary>
    public int CoinsOfLevel => Get<State>().CoinsOfLevel;

    public void KeepEarnedAlone(int coins)
    {
        Change<State>(kept => kept.CoinsEarnedAlone += coins);
        Save();
    }

    /// <param name="total">Of this kind since the figure's level began.</param>
    public void KeepOfLevel(string deviceId, GameEvent kind, int total, int newCoins)
    {
        Note(deviceId, kind, total);
        Change<State>(kept => kept.CoinsOfLevel += newCoins);
        Save();
    }

    /// <summary>The figure has told of these coins. Does not save.</summary>
    public void Note(string deviceId, GameEvent kind, int total) => Change<State>(kept =>
    {
        if (!kept.Told.TryGetValue(deviceId, out var told)) kept.Told.Add(deviceId, told = []);
        told[(int)kind] = total;
    });

    /// <summary>What the figure has told of a level that it may still be playing, by kind.</summary>
    public Dictionary<GameEvent, int> ToldOfLevel(string deviceId) =>
        Get<State>().Told.TryGetValue(deviceId, out var told) ? told.ToDictionary(static kind => (GameEvent)kind.Key, static kind => kind.Value) : [];

    /// <summary>The figure's next level counts from nothing. Does not save.</summary>
    public void ForgetLevelOf(string deviceId)
    {
        if (Get<State>().Told.ContainsKey(deviceId)) Change<State>(kept => kept.Told.Remove(deviceId));
    }

    /// <summary>Nobody has ended the last level, as after a kill. Does not save.</summary>
    /// <param name="taken">So many of its coins have joined the total. Those of a file that is still to be opened come with those earned alone.</param>
    public void LeaveLevel(int taken) => Change<State>(kept => (kept.CoinsEarnedAlone, kept.CoinsOfLevel) = (kept.CoinsEarnedAlone + kept.CoinsOfLevel - taken, 0));

    /// <summary>The running level is counted from its beginning again.</summary>
    public void CountLevelAgain() => Change<State>(static kept =>
    {
        kept.CoinsOfLevel = 0;
        kept.Told.Clear();
    });

    /// <summary>All coins are about to join the total. Does not save, so that one save moves them.</summary>
    public void Empty() => Change<State>(static kept => (kept.CoinsEarnedAlone, kept.CoinsOfLevel) = (0, 0));

    private sealed class State : IKept
    {
        [JsonProperty("_coinsEarnedAlone", Order = 29, DefaultValueHandling = DefaultValueHandling.Ignore)] public int CoinsEarnedAlone;
        [JsonProperty("_coinsOfLevel", Order = 30, DefaultValueHandling = DefaultValueHandling.Ignore)] public int CoinsOfLevel;

        /// <summary>By figure and kind.</summary>
        [JsonProperty("_toldOfLevel", Order = 31)] public Dictionary<string, Dictionary<int, int>> Told = [];

        public bool ShouldSerializeTold() => Told.Count > 0;
    }
}
