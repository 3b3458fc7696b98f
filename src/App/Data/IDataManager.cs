using System.Diagnostics.CodeAnalysis;
using App.Creations;
using App.Data.UserCreations;
using App.Data.UserData;
using App.Figures;
using App.Play;
using App.Sets;

namespace App.Data;

/// <summary>
/// All that the app remembers of its user, and what it knows of the sets, for those who have always asked here: one call for
/// each of what the rooms offer. What is new asks the room. For the main thread. What does not say that it saves leaves that
/// to the caller.
/// </summary>
public interface IDataManager
{
    UserOnboardingProgressData UserOnboardingProgressData { get; }

    /// <summary>False if the file could not be written; everything is still there for the next save then.</summary>
    bool SaveUserState();
    void LoadUserState();

    /// <summary>Starts anew, with nothing but what a connected figure has shown.</summary>
    void DeleteUserStateDataStore();

    /// <summary>Tells listeners, but does not save.</summary>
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

    /// <summary>Counts to three and no further.</summary>
    int IncrementAndGetLevelPlayCount();

    List<float> GetScannedTags();

    List<TrainingState> GetAllExercises();

    /// <summary>Saves.</summary>
    void SetExerciseCompleted(int uid);
    IEnumerable<TrainingState> GetCompletedExercises();
    void UpsertExercise(int uid, string completedTime, string removedTime);

    /// <summary>Saves when it is the first time.</summary>
    void SetUserHasBeenConnectedToFigure();
    bool HasUserBeenConnectedToFigure();

    /// <summary>Saves.</summary>
    void AddReportedPost(string postId);
    List<string> GetReportedPosts();

    void SetUserCreationTitle(int uid, string title);

    /// <summary>Answers the new creation's number, as its sibling does.</summary>
    int SaveNewUserCreationCoinsOnly(int coinCount);

    /// <summary>Writes the pictures at once; the creation itself waits for <see cref="SaveUserCreationDataStore"/>.</summary>
    int SaveNewUserCreationWithPhoto(UserGeneratedPhoto photo, UserGeneratedPhoto thumbnail);
    void UpdateUserCreationPhoto(int uid, UserGeneratedPhoto photo, UserGeneratedPhoto thumbnail);
    bool LoadUserCreationPhoto(string uid, [NotNullWhen(true)] out UserGeneratedPhoto? photo);

    /// <summary>Gives the photo where there is no thumbnail.</summary>
    bool LoadUserCreationThumbnail(string uid, [NotNullWhen(true)] out UserGeneratedPhoto? thumbnail);
    bool UserCreationHasPhoto(int uid);

    /// <summary>Saves, and answers as <see cref="SaveUserCreationDataStore"/>.</summary>
    bool DeleteUserCreation(int uid);

    /// <summary>False if something could not be written; everything is still there for the next save then.</summary>
    bool SaveUserCreationDataStore();
    void LoadUserCreationDataStore();
    void DeleteUserCreationDataStore();
    IReadOnlyDictionary<int, UserCreation> GetUserCreations();
    int GetUserCreationCount();

    /// <summary>-1 when there is none.</summary>
    int GetMostRecentUserCreationUid();
    UserCreation? GetUserCreation(int uid);

    /// <summary>Reads both files again. What nobody has tried to save is lost.</summary>
    void ReloadUserData();
    void SetUserCreationGameEventCollection(int uid, LevelPlayGameEventCollection collection);

    IReadOnlyDictionary<int, MoskContentData> GetMoskContentData();
    MoskContentData? GetMoskContentDataByUid(int uid);

    /// <summary>The collectibles of a bundle by their uids.</summary>
    Dictionary<int, MoskContentData> GetMoskContentDataListByBundleId(string bundleId);
    MoskContentData? GetMoskContentDataByContentIdentifier(string contentIdentifier);
    MoskContentData? GetMoskContentDataForCollectibleSeries(string skuNumber);

    /// <summary>Whether it was none yet.</summary>
    bool AddFavoriteContent(string identifier, string creationTime);
    bool RemoveFavoriteContent(string identifier);
    void ClearRemovedFavorites();
    bool IsContentFavorite(string? identifier);
    List<FavoriteState> GetFavorites();
    List<string> GetRemovedFavorites();

    /// <summary>Counts this launch and saves.</summary>
    void GetAppLaunchDetails(out int launchCount, out bool isFirstLaunchOfDay);

    /// <summary>Saves.</summary>
    void UpdateUserProgression(UserOnboardingProgressData progress);

    /// <summary>With the set's content identifier, as <see cref="OnSkuRemovedFromDigitalCollection"/>.</summary>
    event Action<string>? OnSkuAddedToDigitalCollection;
    event Action<string>? OnSkuRemovedFromDigitalCollection;

    /// <summary>With the set's number: a collectible tells its bundle's.</summary>
    event Action<string>? OnSkuUnboxed;

    /// <summary>Exercises went with a set that was removed.</summary>
    event Action? OnExerciseStateChanged;

    /// <summary>With what was added, 0 after a reset.</summary>
    event Action<int>? OnCoinCountChanged;
    event Action<RacingStats>? OnRacingStatsChanged;
    event Action? OnExerciseCompleted;

    /// <summary>The earliest time there is when nobody asked yet.</summary>
    DateTime GetParentalConsentRequestTime(string userId);
    void SetParentalConsentRequestTime(string userId);

    bool IsInDigitalCollection(string contentIdentifier);
    bool IsUnboxed(string contentIdentifier);
    bool WasUnboxAnimationPlayed(string contentIdentifier);
    bool IsPendingUnboxAnimation(string contentIdentifier);

    /// <summary>With the set that it is part of; saves.</summary>
    void AddToDigitalCollection(string contentIdentifier);

    /// <summary>Saves.</summary>
    void AddBiomeType(BiomeType biomeType);

    /// <summary>Saves.</summary>
    void RemoveBiomeType(BiomeType biomeType);
    IEnumerable<BiomeState> GetActiveBiomeStates();
    void UpdateDigitalCollection(string contentIdentifier, string addedTime, string removedTime, string unboxedTime, string unboxAnimationTime);

    /// <summary>With everything that is part of it, its exercises and its progress in the instructions; saves.</summary>
    void RemoveFromDigitalCollection(string contentIdentifier);

    /// <summary>With the set that it is part of; saves.</summary>
    void UnboxSet(string contentIdentifier);

    /// <summary>Saves.</summary>
    void MarkUnboxAnimationPlayed(string contentIdentifier);
    DateTime? GetAddedToDigitalCollectionTime(string contentIdentifier);

    /// <summary>Removed sets are still in it, with the time of their removal.</summary>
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
