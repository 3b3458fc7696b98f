using System.Diagnostics.CodeAnalysis;
using App.Data.UserCreations;
using App.Data.UserData;
using App.Sets;
using App.Toys;
using App.Toys.Levels;

namespace App.Data;

/// <summary>
/// All saved data of the user and the data of the sets in one place, for tests and for code from outside that knows them by this name. The
/// app itself asks for the <see cref="Room"/> that it needs, for the <see cref="CreationRoom"/> or the <see cref="ContentIndex"/>: these
/// also describe what each member does.
/// </summary>
public interface IDataManager
{
    bool SaveAll();
    bool SaveUserState();
    void LoadUserState();
    void DeleteUserStateDataStore();
    void ReloadUserData();

    UserOnboardingProgressData UserOnboardingProgressData { get; }
    void UpdateUserProgression(UserOnboardingProgressData progress);
    void SetUserHasBeenConnectedToFigure();
    bool HasUserBeenConnectedToFigure(int atOnce = 1);

    event Action<int>? OnCoinCountChanged;
    void AddToTotalCoinCount(int amount);
    int GetTotalCoinCount();
    int GetTotalCoinCountSinceLastSync();
    void ResetTotalCoinCount();
    void ResetTotalCoinCountSinceLastSync();
    void ReconcileTotalCoinCount(int remoteTotal);

    event Action<RacingStats>? OnRacingStatsChanged;
    RacingStats GetRacingStats();
    void SaveRace(int raceCoins);
    void ResetRacingStats();
    void ReconcileRacingStats(RacingStats remote);

    event Action? OnExerciseCompleted;
    event Action? OnExerciseStateChanged;
    List<TrainingState> GetAllExercises();
    IEnumerable<TrainingState> GetCompletedExercises();
    void SetExerciseCompleted(int uid);
    void UpsertExercise(int uid, string completedTime, string removedTime);

    bool AddFavoriteContent(string identifier, string creationTime);
    bool RemoveFavoriteContent(string identifier);
    bool IsContentFavorite(string? identifier);
    List<FavoriteState> GetFavorites();
    List<string> GetRemovedFavorites();

    event Action<string>? OnSkuAddedToDigitalCollection;
    event Action<string>? OnSkuRemovedFromDigitalCollection;
    event Action<string>? OnSkuUnboxed;
    IEnumerable<DigitalCollectionState> GetDigitalCollection();
    IEnumerable<MoskContentData> GetContentDataInDigitalCollection();
    bool IsInDigitalCollection(string contentIdentifier);
    bool IsUnboxed(string contentIdentifier);
    bool WasUnboxAnimationPlayed(string contentIdentifier);
    bool IsPendingUnboxAnimation(string contentIdentifier);
    DateTime? GetAddedToDigitalCollectionTime(string contentIdentifier);
    void AddToDigitalCollection(string contentIdentifier);
    void RemoveFromDigitalCollection(string contentIdentifier);
    void UnboxSet(string contentIdentifier);
    void MarkUnboxAnimationPlayed(string contentIdentifier);
    void UpdateDigitalCollection(string contentIdentifier, string addedTime, string removedTime, string unboxedTime,
        string unboxAnimationTime);

    IEnumerable<BiomeState> GetActiveBiomeStates();
    void AddBiomeType(BiomeType biomeType);
    void RemoveBiomeType(BiomeType biomeType);

    List<string> GetReportedPosts();
    void AddReportedPost(string postId);
    string GetLastWeeklyChallengeViewed();
    void SetLastWeeklyChallengeViewed(string id);

    List<float> GetScannedTags();
    void SaveFigureInfo(FigureModelVersions versions);

    DateTime GetParentalConsentRequestTime(string userId);
    void SetParentalConsentRequestTime(string userId);

    void GetAppLaunchDetails(out int launchCount, out bool isFirstLaunchOfDay);
    int IncrementAndGetLevelPlayCount();

    IReadOnlyDictionary<int, UserCreation> GetUserCreations();
    int GetUserCreationCount();
    int GetMostRecentUserCreationUid();
    UserCreation? GetUserCreation(int uid);
    void SetUserCreationTitle(int uid, string title);
    void SetUserCreationGameEventCollection(int uid, LevelPlayGameEventCollection collection);
    bool SaveUserCreationDataStore();
    void LoadUserCreationDataStore();
    void DeleteUserCreationDataStore(IReadOnlySet<int>? among = null);
    bool IsOthersCreation(int uid, out string? maker);
    bool DeleteUserCreation(int uid);
    int SaveNewUserCreationCoinsOnly(int coinCount);
    int SaveNewUserCreationWithPhoto(UserGeneratedPhoto photo, UserGeneratedPhoto thumbnail);
    void UpdateUserCreationPhoto(int uid, UserGeneratedPhoto photo, UserGeneratedPhoto thumbnail);
    bool UserCreationHasPhoto(int uid);
    bool LoadUserCreationPhoto(string uid, [NotNullWhen(true)] out UserGeneratedPhoto? photo);
    bool LoadUserCreationThumbnail(string uid, [NotNullWhen(true)] out UserGeneratedPhoto? thumbnail);

    IReadOnlyDictionary<int, MoskContentData> GetMoskContentData();
    MoskContentData? GetMoskContentDataByUid(int uid);
    Dictionary<int, MoskContentData> GetMoskContentDataListByBundleId(string bundleId);
    MoskContentData? GetMoskContentDataByContentIdentifier(string contentIdentifier);
    MoskContentData? GetMoskContentDataForCollectibleSeries(string skuNumber);
    bool IsLatestWave(int waveNumber);

    bool GetYesNoUserSetting(YesNoUserSettings setting);
    void SetYesNoUserSetting(YesNoUserSettings setting, bool value);
}
