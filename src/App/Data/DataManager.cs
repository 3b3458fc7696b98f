using System.Diagnostics.CodeAnalysis;
using App.Data.UserCreations;
using App.Data.UserData;
using App.Sets;
using App.Toys;
using App.Toys.Levels;
using App.Utility;

namespace App.Data;

/// <summary>Forwards all calls to the rooms and contains no logic of its own.</summary>
public sealed class DataManager(ProgressFiles files, UserStateFile file, OnboardingRoom onboarding, CoinRoom coins, RaceRoom races,
    TrainingRoom training, FavoriteRoom favorites, CollectionRoom collection, BiomeRoom biomes, CommunityRoom community, FigureRoom figures,
    AccountRoom accounts, LaunchRoom launches, CreationRoom creations, ContentIndex contents) : IDataManager
{
    public const int UserStateVersion = UserStateStore.CurrentVersion;
    public const int UserCreationDataVersion = UserCreationDataStore.CurrentVersion;

    public event Action<string>? OnSkuAddedToDigitalCollection
    {
        add => collection.OnSkuAddedToDigitalCollection += value;
        remove => collection.OnSkuAddedToDigitalCollection -= value;
    }
    public event Action<string>? OnSkuRemovedFromDigitalCollection
    {
        add => collection.OnSkuRemovedFromDigitalCollection += value;
        remove => collection.OnSkuRemovedFromDigitalCollection -= value;
    }
    public event Action<string>? OnSkuUnboxed { add => collection.OnSkuUnboxed += value; remove => collection.OnSkuUnboxed -= value; }
    public event Action? OnExerciseStateChanged
    {
        add => training.OnExerciseStateChanged += value;
        remove => training.OnExerciseStateChanged -= value;
    }
    public event Action<int>? OnCoinCountChanged { add => coins.OnCoinCountChanged += value; remove => coins.OnCoinCountChanged -= value; }
    public event Action<RacingStats>? OnRacingStatsChanged
    {
        add => races.OnRacingStatsChanged += value;
        remove => races.OnRacingStatsChanged -= value;
    }
    public event Action? OnExerciseCompleted
    {
        add => training.OnExerciseCompleted += value;
        remove => training.OnExerciseCompleted -= value;
    }

    public bool SaveAll() => files.Save();
    public bool SaveUserState() => file.Save();
    public void LoadUserState() => file.Load();
    public void DeleteUserStateDataStore() => files.ResetState();
    public void ReloadUserData() => files.Load();

    public UserOnboardingProgressData UserOnboardingProgressData => onboarding.UserOnboardingProgressData;
    public void UpdateUserProgression(UserOnboardingProgressData progress) => onboarding.UpdateUserProgression(_ => progress);
    public void SetUserHasBeenConnectedToFigure() => onboarding.SetUserHasBeenConnectedToFigure();
    public bool HasUserBeenConnectedToFigure(int atOnce = 1) => onboarding.HasUserBeenConnectedToFigure(atOnce);

    public void AddToTotalCoinCount(int amount) => coins.AddToTotalCoinCount(amount);
    public int GetTotalCoinCount() => coins.GetTotalCoinCount();
    public int GetTotalCoinCountSinceLastSync() => coins.GetTotalCoinCountSinceLastSync();
    public void ResetTotalCoinCount() => coins.ResetTotalCoinCount();
    public void ResetTotalCoinCountSinceLastSync() => coins.ResetTotalCoinCountSinceLastSync();
    public void ReconcileTotalCoinCount(int remoteTotal) => coins.ReconcileTotalCoins(remoteTotal);

    public RacingStats GetRacingStats() => races.GetRacingStats();
    public void SaveRace(int raceCoins) => races.SaveRaceStats(raceCoins);
    public void ResetRacingStats() => races.ResetRacingStats();
    public void ReconcileRacingStats(RacingStats remote) => races.ReconcileRacingStats(remote);

    public List<TrainingState> GetAllExercises() => training.GetAllExercises();
    public IEnumerable<TrainingState> GetCompletedExercises() => training.GetCompletedExercises();
    public void SetExerciseCompleted(int uid) => training.SetExerciseCompleted(uid);
    public void UpsertExercise(int uid, string completedTime, string removedTime) =>
        training.UpsertExercise(new(uid, Date(completedTime), Date(removedTime)));

    public bool AddFavoriteContent(string identifier, string creationTime) => favorites.AddFavoriteContent(identifier, creationTime);
    public bool RemoveFavoriteContent(string identifier) => favorites.RemoveFavoriteContent(identifier);
    public bool IsContentFavorite(string? identifier) => favorites.IsContentFavorite(identifier);
    public List<FavoriteState> GetFavorites() => favorites.GetFavorites();
    public List<string> GetRemovedFavorites() => favorites.GetRemovedFavorites();

    public IEnumerable<DigitalCollectionState> GetDigitalCollection() => collection.GetDigitalCollection();
    public IEnumerable<MoskContentData> GetContentDataInDigitalCollection() => collection.GetContentDataInDigitalCollection();
    public bool IsInDigitalCollection(string contentIdentifier) => collection.IsInDigitalCollection(contentIdentifier);
    public bool IsUnboxed(string contentIdentifier) => collection.IsUnboxed(contentIdentifier);
    public bool WasUnboxAnimationPlayed(string contentIdentifier) => collection.WasUnboxAnimationPlayed(contentIdentifier);
    public bool IsPendingUnboxAnimation(string contentIdentifier) => collection.IsPendingUnboxAnimation(contentIdentifier);
    public DateTime? GetAddedToDigitalCollectionTime(string contentIdentifier) =>
        collection.GetAddedToDigitalCollectionTime(contentIdentifier);
    public void AddToDigitalCollection(string contentIdentifier) => collection.AddToDigitalCollection(contentIdentifier);
    public void RemoveFromDigitalCollection(string contentIdentifier) => collection.RemoveFromDigitalCollection(contentIdentifier);
    public void UnboxSet(string contentIdentifier) => collection.UnboxSet(contentIdentifier);
    public void MarkUnboxAnimationPlayed(string contentIdentifier) => collection.MarkUnboxAnimationPlayed(contentIdentifier);

    public void UpdateDigitalCollection(string contentIdentifier, string addedTime, string removedTime, string unboxedTime,
        string unboxAnimationTime) =>
        collection.UpdateDigitalCollection(new(contentIdentifier, Date(addedTime), Date(removedTime), Date(unboxedTime),
            Date(unboxAnimationTime)));

    public IEnumerable<BiomeState> GetActiveBiomeStates() => biomes.GetBiomeStates();
    public void AddBiomeType(BiomeType biomeType) => biomes.AddBiomeType(biomeType);
    public void RemoveBiomeType(BiomeType biomeType) => biomes.RemoveBiomeType(biomeType);

    public List<string> GetReportedPosts() => community.GetReportedPosts();
    public void AddReportedPost(string postId) => community.AddReportedPost(postId);
    public string GetLastWeeklyChallengeViewed() => community.GetLastWeeklyChallengeViewed();
    public void SetLastWeeklyChallengeViewed(string id) => community.SetLastWeeklyChallengeViewed(id);

    public List<float> GetScannedTags() => figures.GetScannedTags();
    public void SaveFigureInfo(FigureModelVersions versions) => figures.AddFigureModelInfo(versions);

    public DateTime GetParentalConsentRequestTime(string userId) => accounts.GetParentalConsentRequestTime(userId);
    public void SetParentalConsentRequestTime(string userId) => accounts.SetParentalConsentRequestTimeToNow(userId);

    public void GetAppLaunchDetails(out int launchCount, out bool isFirstLaunchOfDay) => (launchCount, isFirstLaunchOfDay) = launches.Add();
    public int IncrementAndGetLevelPlayCount() => launches.IncrementAndGetLevelPlayCount();

    public IReadOnlyDictionary<int, UserCreation> GetUserCreations() => creations.GetUserCreations();
    public int GetUserCreationCount() => creations.GetUserCreations().Count;
    public int GetMostRecentUserCreationUid() => creations.GetMostRecentUserCreationUid();
    public UserCreation? GetUserCreation(int uid) => creations.GetUserCreation(uid);
    public void SetUserCreationTitle(int uid, string title) => creations.GetUserCreations()[uid].Title = title;
    public void SetUserCreationGameEventCollection(int uid, LevelPlayGameEventCollection collection) =>
        creations.GetUserCreations()[uid].SetEvents(collection);
    public bool SaveUserCreationDataStore() => creations.Save();
    public void LoadUserCreationDataStore() => creations.Load();
    public void DeleteUserCreationDataStore(IReadOnlySet<int>? among = null) => creations.DeleteOwn(among);
    public bool IsOthersCreation(int uid, out string? maker) => creations.IsOthers(uid, out maker);
    public bool DeleteUserCreation(int uid) => creations.DeleteUserCreation(uid);
    public int SaveNewUserCreationCoinsOnly(int coinCount) => creations.SaveNewUserCreationCoinsOnly(coinCount);
    public int SaveNewUserCreationWithPhoto(UserGeneratedPhoto photo, UserGeneratedPhoto thumbnail) =>
        creations.SaveNewUserCreationWithPhoto(photo, thumbnail);
    public void UpdateUserCreationPhoto(int uid, UserGeneratedPhoto photo, UserGeneratedPhoto thumbnail) =>
        creations.UpdateUserCreationPhoto(uid, photo, thumbnail);
    public bool UserCreationHasPhoto(int uid) => creations.UserCreationHasPhoto(uid);

    public bool LoadUserCreationPhoto(string uid, [NotNullWhen(true)] out UserGeneratedPhoto? photo) =>
        (photo = creations.FindPhoto(uid)) is not null;
    public bool LoadUserCreationThumbnail(string uid, [NotNullWhen(true)] out UserGeneratedPhoto? thumbnail) =>
        (thumbnail = creations.FindThumbnail(uid)) is not null;

    public static string? GetUserCreationFilePath(string? uid, bool thumbnail) => CreationPhotos.PathOf(uid, thumbnail);

    public IReadOnlyDictionary<int, MoskContentData> GetMoskContentData() => contents.All;
    public MoskContentData? GetMoskContentDataByUid(int uid) => contents.All.GetValueOrDefault(uid);
    public Dictionary<int, MoskContentData> GetMoskContentDataListByBundleId(string bundleId) => contents.CollectiblesOf(bundleId);
    public MoskContentData? GetMoskContentDataByContentIdentifier(string contentIdentifier) => contents.FindLast(contentIdentifier);
    public MoskContentData? GetMoskContentDataForCollectibleSeries(string skuNumber) => contents.FindFirst(skuNumber);
    public bool IsLatestWave(int waveNumber) => contents.IsLatestWave(waveNumber);

    public bool GetYesNoUserSetting(YesNoUserSettings setting) => setting.IsYes();
    public void SetYesNoUserSetting(YesNoUserSettings setting, bool value) => setting.Set(value);

    private static DateTime? Date(string text) => DateTimeUtility.StringToNullableDate(text);
}
