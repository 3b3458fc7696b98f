using System.Diagnostics.CodeAnalysis;
using App.Data.UserCreations;
using App.Data.UserData;
using App.Sets;
using App.Toys;
using App.Toys.Levels;

namespace App.Data;

/// <summary>
/// Access to all saved data of the user and to the data of the sets, kept for existing callers; new code uses the rooms
/// directly. May only be called on the main thread. Methods save only if their description says so; otherwise the caller
/// does.
/// </summary>
public interface IDataManager
{
    UserOnboardingProgressData UserOnboardingProgressData { get; }

    /// <summary>Saves all files with the user's things; false if one of them could not be written.</summary>
    bool SaveAll();

    /// <summary>Returns false if the file could not be written; the changes are then kept for the next save.</summary>
    bool SaveUserState();
    void LoadUserState();

    /// <summary>Resets the user's data, except what is known from a connected figure.</summary>
    void DeleteUserStateDataStore();

    /// <summary>Notifies listeners, but does not save.</summary>
    void AddToTotalCoinCount(int amount);
    int GetTotalCoinCount();
    int GetTotalCoinCountSinceLastSync();
    void ResetTotalCoinCount();
    void ResetTotalCoinCountSinceLastSync();
    void ReconcileTotalCoinCount(int remoteTotal);

    RacingStats GetRacingStats();
    void SaveRace(int raceCoins);
    void ResetRacingStats();
    void ReconcileRacingStats(RacingStats remote);

    /// <summary>Counts up to three at most.</summary>
    int IncrementAndGetLevelPlayCount();

    List<float> GetScannedTags();

    List<TrainingState> GetAllExercises();

    /// <summary>Saves.</summary>
    void SetExerciseCompleted(int uid);
    IEnumerable<TrainingState> GetCompletedExercises();
    void UpsertExercise(int uid, string completedTime, string removedTime);

    /// <summary>Saves on the first call.</summary>
    void SetUserHasBeenConnectedToFigure();

    /// <param name="atOnce">2 for friends.</param>
    bool HasUserBeenConnectedToFigure(int atOnce = 1);

    /// <summary>Saves.</summary>
    void AddReportedPost(string postId);
    List<string> GetReportedPosts();

    void SetUserCreationTitle(int uid, string title);

    /// <summary>Returns the number of the new creation.</summary>
    int SaveNewUserCreationCoinsOnly(int coinCount);

    /// <summary>
    /// Writes the pictures immediately and returns the number of the new creation. The creation itself is written by
    /// <see cref="SaveUserCreationDataStore"/>.
    /// </summary>
    int SaveNewUserCreationWithPhoto(UserGeneratedPhoto photo, UserGeneratedPhoto thumbnail);
    void UpdateUserCreationPhoto(int uid, UserGeneratedPhoto photo, UserGeneratedPhoto thumbnail);
    bool LoadUserCreationPhoto(string uid, [NotNullWhen(true)] out UserGeneratedPhoto? photo);

    /// <summary>Provides the photo if there is no thumbnail.</summary>
    bool LoadUserCreationThumbnail(string uid, [NotNullWhen(true)] out UserGeneratedPhoto? thumbnail);
    bool UserCreationHasPhoto(int uid);

    /// <inheritdoc cref="CreationRoom.IsOthers"/>
    bool IsOthersCreation(int uid, out string? maker);

    /// <summary>Saves. Returns the result of <see cref="SaveUserCreationDataStore"/>.</summary>
    bool DeleteUserCreation(int uid);

    /// <summary>Returns false if something could not be written; the changes are then kept for the next save.</summary>
    bool SaveUserCreationDataStore();
    void LoadUserCreationDataStore();

    /// <inheritdoc cref="CreationRoom.DeleteOwn"/>
    void DeleteUserCreationDataStore(IReadOnlySet<int>? among = null);
    IReadOnlyDictionary<int, UserCreation> GetUserCreations();
    int GetUserCreationCount();

    /// <summary>Returns -1 if there are no creations.</summary>
    int GetMostRecentUserCreationUid();
    UserCreation? GetUserCreation(int uid);

    /// <summary>Reads both files again. Changes that have never been saved are lost.</summary>
    void ReloadUserData();
    void SetUserCreationGameEventCollection(int uid, LevelPlayGameEventCollection collection);

    IReadOnlyDictionary<int, MoskContentData> GetMoskContentData();
    MoskContentData? GetMoskContentDataByUid(int uid);

    /// <summary>Returns the collectibles of a bundle by their numbers.</summary>
    Dictionary<int, MoskContentData> GetMoskContentDataListByBundleId(string bundleId);
    MoskContentData? GetMoskContentDataByContentIdentifier(string contentIdentifier);
    MoskContentData? GetMoskContentDataForCollectibleSeries(string skuNumber);

    /// <summary>Returns whether the post was not a favourite before.</summary>
    bool AddFavoriteContent(string identifier, string creationTime);
    bool RemoveFavoriteContent(string identifier);
    bool IsContentFavorite(string? identifier);
    List<FavoriteState> GetFavorites();
    List<string> GetRemovedFavorites();

    /// <summary>Counts this launch and saves.</summary>
    void GetAppLaunchDetails(out int launchCount, out bool isFirstLaunchOfDay);

    /// <summary>Saves.</summary>
    void UpdateUserProgression(UserOnboardingProgressData progress);

    /// <summary>Raised with the set's content identifier, like <see cref="OnSkuRemovedFromDigitalCollection"/>.</summary>
    event Action<string>? OnSkuAddedToDigitalCollection;
    event Action<string>? OnSkuRemovedFromDigitalCollection;

    /// <summary>Raised with the set's number; for a collectible this is the number of its bundle.</summary>
    event Action<string>? OnSkuUnboxed;

    /// <summary>Raised when completed exercises were removed together with their set.</summary>
    event Action? OnExerciseStateChanged;

    /// <summary>Raised with the number of added coins, 0 after a reset.</summary>
    event Action<int>? OnCoinCountChanged;
    event Action<RacingStats>? OnRacingStatsChanged;
    event Action? OnExerciseCompleted;

    /// <summary>Returns <see cref="DateTime.MinValue"/> if consent has never been requested.</summary>
    DateTime GetParentalConsentRequestTime(string userId);
    void SetParentalConsentRequestTime(string userId);

    bool IsInDigitalCollection(string contentIdentifier);
    bool IsUnboxed(string contentIdentifier);
    bool WasUnboxAnimationPlayed(string contentIdentifier);
    bool IsPendingUnboxAnimation(string contentIdentifier);

    /// <summary>Adds the content and the set of which it is a part. Saves.</summary>
    void AddToDigitalCollection(string contentIdentifier);

    /// <summary>Saves.</summary>
    void AddBiomeType(BiomeType biomeType);

    /// <summary>Saves.</summary>
    void RemoveBiomeType(BiomeType biomeType);
    IEnumerable<BiomeState> GetActiveBiomeStates();
    void UpdateDigitalCollection(string contentIdentifier, string addedTime, string removedTime, string unboxedTime,
        string unboxAnimationTime);

    /// <summary>Removes the set with all its parts, its completed exercises and its progress in the building instructions. Saves.</summary>
    void RemoveFromDigitalCollection(string contentIdentifier);

    /// <summary>Marks the content and the set of which it is a part as unboxed. Saves.</summary>
    void UnboxSet(string contentIdentifier);

    /// <summary>Saves.</summary>
    void MarkUnboxAnimationPlayed(string contentIdentifier);
    DateTime? GetAddedToDigitalCollectionTime(string contentIdentifier);

    /// <summary>Returns all entries, including removed sets, which have the time of their removal.</summary>
    IEnumerable<DigitalCollectionState> GetDigitalCollection();
    IEnumerable<MoskContentData> GetContentDataInDigitalCollection();
    bool IsLatestWave(int waveNumber);

    bool GetYesNoUserSetting(YesNoUserSettings setting);

    /// <summary>Saves.</summary>
    void SetYesNoUserSetting(YesNoUserSettings setting, bool value);

    void SetLastWeeklyChallengeViewed(string id);
    string GetLastWeeklyChallengeViewed();

    /// <summary>Saves.</summary>
    void SaveFigureInfo(FigureModelVersions versions);
}
