using App.Play;
using App.Play.Events;
using Newtonsoft.Json;

namespace App.Data.UserCreations;

/// <summary>The levels that the user keeps. Their photos are files of their own.</summary>
public sealed class UserCreationDataStore
{
    private const int FirstVersionWithEventList = 5;

    /// <summary>No play event has a lower number.</summary>
    private const int FirstGameEvent = 3;

    private readonly OrderedDictionary<int, UserCreation> userCreations = [];

    [JsonProperty("userCreationDataVersion")] internal int UserCreationDataVersion { get; private set; }
    [JsonProperty("_serializedUserCreations")] private List<UserCreation> SerializedUserCreations { get; set; } = [];

    public void PrepareForSave()
    {
        UserCreationDataVersion = DataManager.UserCreationDataVersion;
        SerializedUserCreations = [.. userCreations.Values];
    }

    public void ProcessPostLoad(int loadedVersion, int currentVersion)
    {
        foreach (var creation in SerializedUserCreations)
        {
            if (loadedVersion < FirstVersionWithEventList && currentVersion >= FirstVersionWithEventList)
            {
                CreateGameEventListFromArray(creation);
                creation.CustomBlockSettings = [.. Enumerable.Repeat(CustomBlockSetting.NotSet, 4)];
            }
            // Of two with one number both are kept.
            if (userCreations.ContainsKey(creation.GetUID())) creation.GiveNewUid(DataUtility.GetUniqueID(SerializedUserCreations));
            userCreations.Add(creation.GetUID(), creation);
        }
    }

    public static UserCreation CreateGameEventListFromArray(UserCreation creation)
    {
        var coins = creation.GameEvents ?? [];
        creation.GameEventList = [.. coins.Index().Skip(FirstGameEvent)
            .Select(each => new LevelPlayGameEvent((GameEvent)each.Index, each.Item, each.Index, CustomBlockSetting.NotSet))];
        return creation;
    }

    /// <summary>What is new stays the newest, also when the clock has been set back. Its photo may have been found before it.</summary>
    public void AddUserCreation(UserCreation creation)
    {
        if (userCreations.Count > 0) creation.ComeAfter(userCreations.Values.Max(static one => one.Timestamp));
        userCreations[creation.GetUID()] = creation;
    }

    public IReadOnlyDictionary<int, UserCreation> GetUserCreations() => userCreations;
    public int GetMostRecentUserCreationUid() => userCreations.Count == 0 ? -1 : userCreations.Values.MaxBy(creation => creation.Timestamp)!.GetUID();
    public void DeleteUserCreation(int uid) => userCreations.Remove(uid);
}
