using App.Toys.Levels;
using Newtonsoft.Json;

namespace App.Data.UserCreations;

/// <summary>The levels that the user has saved. Their photos are separate files.</summary>
public sealed class UserCreationDataStore
{
    public const int CurrentVersion = 7;

    private const int FirstVersionWithEventList = 5;

    /// <summary>The lowest number of a play event.</summary>
    private const int FirstGameEvent = 3;

    private readonly OrderedDictionary<int, UserCreation> userCreations = [];

    [JsonProperty("userCreationDataVersion")] internal int UserCreationDataVersion { get; private set; }
    [JsonProperty("_serializedUserCreations")] private List<UserCreation> SerializedUserCreations { get; set; } = [];

    public void PrepareForSave()
    {
        UserCreationDataVersion = CurrentVersion;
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
            // If two creations have the same number, both are kept and the second one gets a new number.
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

    /// <summary>
    /// Adds a creation and makes sure that it is the newest one, even if the clock has been set back. A creation that was
    /// restored from the same photo is replaced.
    /// </summary>
    public void AddUserCreation(UserCreation creation)
    {
        if (userCreations.Count > 0) creation.ComeAfter(userCreations.Values.Max(static one => one.Timestamp));
        userCreations[creation.GetUID()] = creation;
    }

    public IReadOnlyDictionary<int, UserCreation> GetUserCreations() => userCreations;
    public int GetMostRecentUserCreationUid() =>
        userCreations.Count == 0 ? -1 : userCreations.Values.MaxBy(creation => creation.Timestamp)!.GetUID();
    public void DeleteUserCreation(int uid) => userCreations.Remove(uid);
}
