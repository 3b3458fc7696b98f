using App.Sets;
using App.Toys.Levels;
using Engine.Time;
using Newtonsoft.Json;

namespace App.Data.UserCreations;

/// <summary>A saved level: its events and coins, with a title and possibly a photo.</summary>
public sealed class UserCreation : IContentData
{
    [JsonProperty("_title")] public string? Title { get; set; }

    /// <summary>The local time of creation in ticks.</summary>
    [JsonProperty("_timestamp")] public long Timestamp { get; private set; }
    [JsonProperty("_levelPlayTime")] public float LevelPlayTime { get; set; }
    [JsonProperty("_uid")] private int Uid { get; set; }
    [JsonProperty("_coinCount")] public int CoinCount { get; set; }
    [JsonProperty("_gameModeType")] public int GameModeActiveHex { get; set; }

    /// <summary>The events in the oldest files: coins, indexed by the event's number.</summary>
    [JsonProperty("_gameEvents")] public int[]? GameEvents { get; private set; }
    [JsonProperty("_playPortalType")] public PlayPortalType PlayPortalType { get; set; }
    [JsonProperty("_userCreationShareData")] public UserCreationShareData? ShareData { get; set; }
    [JsonProperty("_gameEventList")] public List<LevelPlayGameEvent>? GameEventList { get; set; }
    [JsonProperty("_challengeId")] public string? ChallengeId { get; set; }
    [JsonProperty("_customBlockSettings")] public CustomBlockSetting[]? CustomBlockSettings { get; set; }

    /// <summary>The account in which the creation was made; empty if nobody was signed in, and in files of older apps.</summary>
    [JsonProperty("_maker")] internal string Maker { get; set; } = "";

    private UserCreation()
    {
    }

    public UserCreation(int uid, string maker = "")
    {
        (Uid, Maker) = (uid, maker);
        Timestamp = Clock.LocalNow.Ticks;
        CustomBlockSettings = [CustomBlockSetting.NotSet, CustomBlockSetting.NotSet, CustomBlockSetting.NotSet];
    }

    public int GetUID() => Uid;

    /// <summary>The account that has made or shared the creation; empty if that is not known, or was deleted.</summary>
    [JsonIgnore] public string Owner => Maker.Length > 0 ? Maker : ShareData?.UserId ?? "";

    [JsonIgnore] public PhotoStage Stage => ShareData?.Stage ?? PhotoStage.Private;

    /// <summary>
    /// Whether the creation is the account's to share and to reset. What was made while nobody was signed in is everybody's until somebody
    /// shares it.
    /// </summary>
    /// <param name="account">Empty if nobody is signed in.</param>
    public bool BelongsTo(string account) => Owner.Length == 0 || Owner == account;

    public int GetGameEventsCoinCount() => GameEventList?.Sum(each => each.Coins) ?? 0;

    /// <summary>Returns the level's events for the recap.</summary>
    public LevelPlayGameEventCollection GetLevelPlayGameEventCollection() =>
        new(GameModeActiveHex, [new FigureLevelPlayEventCollection(figureModel: null, GameEventList, CustomBlockSettings)]);

    /// <summary>Takes over the events of the first and the last figure in the level, and the block settings of the first one.</summary>
    public void SetEvents(LevelPlayGameEventCollection collection)
    {
        var figures = collection.FigureLevelPlayEvents;
        GameEventList = figures is [var first, ..] ? [.. first.LevelPlayGameEvents.Union(figures[^1].LevelPlayGameEvents)] : [];
        CustomBlockSettings = figures is [var owner, ..] ? owner.CustomBlockSettings : [];
    }

    /// <summary>The account's posts were deleted with it.</summary>
    internal void Release(string account)
    {
        if (Maker == account) Maker = "";
        if (ShareData?.UserId == account) ShareData = null;
    }

    internal void GiveNewUid(int uid) => Uid = uid;
    internal void ComeAfter(long timestamp) => Timestamp = Math.Max(Timestamp, Math.Min(timestamp, DateTime.MaxValue.Ticks - 1) + 1);
}
