using System.Globalization;
using Newtonsoft.Json;

namespace App.Toys.Levels;

/// <summary>The effect of a customizable block in a level.</summary>
public enum CustomBlockSetting
{
    NotSet = -1,
    StarBonus = 0,
    ZedevuZareruze = 1,
    Rivovedo = 2,
    CoinsFromCustomBlock1 = 3,
    CoinsFromCustomBlock2 = 4,
    Add10Seconds = 5,
    Add15Seconds = 6,
    Add30Seconds = 7,
    EnterHurryUpMode = 8,
    Count = 9,
}

/// <summary>An event in a level, with the coins that it gave.</summary>
public sealed class LevelPlayGameEvent
{
    [JsonProperty("_value")] public int Coins { get; private init; }

    /// <summary>The seconds between the app's start and the event.</summary>
    [JsonProperty("_timestamp")] public float Timestamp { get; private init; }
    [JsonProperty("_eventType")] public GameEvent GameEvent { get; private init; }
    [JsonProperty("_customBlockSetting")] public CustomBlockSetting CustomBlockSettings { get; private init; }

    private LevelPlayGameEvent()
    {
    }

    public LevelPlayGameEvent(GameEvent gameEvent, int coins, float timestamp, CustomBlockSetting customBlockSetting)
    {
        GameEvent = gameEvent;
        Coins = coins;
        Timestamp = timestamp;
        CustomBlockSettings = customBlockSetting;
    }

    public override string ToString() => string.Create(CultureInfo.InvariantCulture,
        $"{GameEvent} - Coins: {Coins} TimeStamp: {Timestamp} CustomBlockSettings: {CustomBlockSettings}");
}
