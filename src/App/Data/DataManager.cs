using System.Diagnostics.CodeAnalysis;
using App.Data.UserCreations;
using App.Data.UserData;
using App.FigureManagement;
using App.Game;
using App.Sets;
using App.Utility;
using App.Utility.Sharing;
using Engine.Storage;
using Foundation.Logging;

namespace App.Data;

/// <summary>A front before the rooms. Nothing is decided here.</summary>
public sealed class DataManager(
    UserStateFile file, OnboardingRoom onboarding, CoinRoom coins, RaceRoom races, TrainingRoom training, FavoriteRoom favorites, CollectionRoom collection,
    BiomeRoom biomes, CommunityRoom community, FigureRoom figures, AccountRoom accounts, LaunchRoom launches, CreationRoom creations, ContentIndex contents,
    IFigureModelManager figureModelManager) : IDataManager
{
    public const int UserStateVersion = UserStateStore.CurrentVersion;
    public const int UserCreationDataVersion = 7;

    private readonly IMoskLogger logger = new MoskLogger<DataManager>();

    public event Action<string>? OnSkuAddedToDigitalCollection { add => collection.Added += value; remove => collection.Added -= value; }
    public event Action<string>? OnSkuRemovedFromDigitalCollection { add => collection.Removed += value; remove => collection.Removed -= value; }
    public event Action<string>? OnSkuUnboxed { add => collection.Unboxed += value; remove => collection.Unboxed -= value; }
    public event Action? OnExerciseStateChanged { add => training.Removed += value; remove => training.Removed -= value; }
    public event Action<int>? OnCoinCountChanged { add => coins.Changed += value; remove => coins.Changed -= value; }
    public event Action<RacingStats>? OnRacingStatsChanged { add => races.Changed += value; remove => races.Changed -= value; }
    public event Action? OnExerciseCompleted { add => training.Completed += value; remove => training.Completed -= value; }

    public bool SaveUserState() => file.Save();

    public void LoadUserState()
    {
        file.Load();
        logger.Debug("Loaded user state.");
    }

    public void DeleteUserStateDataStore()
    {
        file.Delete();
        if (figureModelManager.IsFigureConnected) onboarding.SetConnectedToFigure();
    }

    public void ReloadUserData()
    {
        LoadUserState();
        LoadUserCreationDataStore();
    }

    public UserOnboardingProgressData UserOnboardingProgressData => onboarding.Progress;
    public void UpdateUserProgression(UserOnboardingProgressData progress) => onboarding.Update(_ => progress);
    public void SetUserHasBeenConnectedToFigure() => onboarding.SetConnectedToFigure();
    public bool HasUserBeenConnectedToFigure() => onboarding.Progress.HasUserBeenConnectedToFigure;

    public void AddToTotalCoinCount(int amount) => coins.Add(amount);
    public int GetTotalCoinCount() => coins.Total;
    public int GetTotalCoinCountSinceLastSync() => coins.SinceLastSync;
    public void ResetTotalCoinCount() => coins.Reset();
    public void ResetTotalCoinCountSinceLastSync() => coins.ResetSinceLastSync();
    public void ReconcileTotalCoinCount(int remoteTotal) => coins.Reconcile(remoteTotal);

    public RacingStats GetRacingStats() => races.Stats;
    public void SaveRace(int raceCoins) => races.Add(raceCoins);
    public void ResetRacingStats() => races.Reset();
    public void ReconcileRacingStats(RacingStats remote) => races.Reconcile(remote);

    public List<TrainingState> GetAllExercises() => training.All;
    public IEnumerable<TrainingState> GetCompletedExercises() => training.Done;
    public void SetExerciseCompleted(int uid) => training.Complete(uid);
    public void UpsertExercise(int uid, string completedTime, string removedTime) => training.Upsert(new(uid, Date(completedTime), Date(removedTime)));

    public bool AddFavoriteContent(string identifier, string creationTime) => favorites.Add(identifier, creationTime);
    public bool RemoveFavoriteContent(string identifier) => favorites.Remove(identifier);
    public void ClearRemovedFavorites() => favorites.ClearRemoved();
    public bool IsContentFavorite(string? identifier) => favorites.Contains(identifier);
    public List<FavoriteState> GetFavorites() => favorites.All;
    public List<string> GetRemovedFavorites() => favorites.RemovedSinceLastSync;

    public IEnumerable<DigitalCollectionState> GetDigitalCollection() => collection.All;
    public IEnumerable<MoskContentData> GetContentDataInDigitalCollection() => collection.Contents;
    public bool IsInDigitalCollection(string contentIdentifier) => collection.Contains(contentIdentifier);
    public bool IsUnboxed(string contentIdentifier) => collection.IsUnboxed(contentIdentifier);
    public bool WasUnboxAnimationPlayed(string contentIdentifier) => collection.WasUnboxAnimationPlayed(contentIdentifier);
    public bool IsPendingUnboxAnimation(string contentIdentifier) => collection.IsPendingUnboxAnimation(contentIdentifier);
    public DateTime? GetAddedToDigitalCollectionTime(string contentIdentifier) => collection.AddedTime(contentIdentifier);
    public void AddToDigitalCollection(string contentIdentifier) => collection.Add(contentIdentifier);
    public void RemoveFromDigitalCollection(string contentIdentifier) => collection.Remove(contentIdentifier);
    public void UnboxSet(string contentIdentifier) => collection.Unbox(contentIdentifier);
    public void MarkUnboxAnimationPlayed(string contentIdentifier) => collection.MarkUnboxAnimationPlayed(contentIdentifier);

    public void UpdateDigitalCollection(string contentIdentifier, string addedTime, string removedTime, string unboxedTime, string unboxAnimationTime) =>
        collection.Update(new(contentIdentifier, Date(addedTime), Date(removedTime), Date(unboxedTime), Date(unboxAnimationTime)));

    public IEnumerable<BiomeState> GetActiveBiomeStates() => biomes.All;
    public void AddBiomeType(BiomeType biomeType) => biomes.Add(biomeType);
    public void RemoveBiomeType(BiomeType biomeType) => biomes.Remove(biomeType);

    public List<string> GetReportedPosts() => community.ReportedPosts;
    public void AddReportedPost(string postId) => community.Report(postId);
    public string GetLastWeeklyChallengeViewed() => community.LastWeeklyChallengeViewed;
    public void SetLastWeeklyChallengeViewed(string id) => community.ViewWeeklyChallenge(id);

    public List<float> GetScannedTags() => figures.ScannedTags;
    public void SaveFigureInfo(FigureModelVersions versions) => figures.AddSeen(versions);

    public DateTime GetParentalConsentRequestTime(string userId) => accounts.GetConsentRequestTime(userId);
    public void SetParentalConsentRequestTime(string userId) => accounts.SetConsentRequestTimeToNow(userId);

    public void GetAppLaunchDetails(out int launchCount, out bool isFirstLaunchOfDay) => (launchCount, isFirstLaunchOfDay) = launches.Add();
    public int IncrementAndGetLevelPlayCount() => launches.AddLevelPlay();

    public IReadOnlyDictionary<int, UserCreation> GetUserCreations() => creations.All;
    public int GetUserCreationCount() => creations.All.Count;
    public int GetMostRecentUserCreationUid() => creations.MostRecentUid;
    public UserCreation? GetUserCreation(int uid) => creations.Find(uid);
    public void SetUserCreationTitle(int uid, string title) => creations.All[uid].Title = title;
    public void SetUserCreationGameEventCollection(int uid, LevelPlayGameEventCollection collection) => creations.All[uid].SetEvents(collection);
    public bool SaveUserCreationDataStore() => creations.Save();
    public void LoadUserCreationDataStore() => creations.Load();
    public void DeleteUserCreationDataStore() => creations.DeleteAll();
    public bool DeleteUserCreation(int uid) => creations.Delete(uid);
    public int SaveNewUserCreationCoinsOnly(int coinCount) => creations.Add(coinCount);
    public int SaveNewUserCreationWithPhoto(UserGeneratedPhoto photo, UserGeneratedPhoto thumbnail) => creations.Add(photo, thumbnail);
    public void UpdateUserCreationPhoto(int uid, UserGeneratedPhoto photo, UserGeneratedPhoto thumbnail) => creations.SetPhoto(uid, photo, thumbnail);
    public bool UserCreationHasPhoto(int uid) => creations.HasPhoto(uid);

    public bool LoadUserCreationPhoto(string uid, [NotNullWhen(true)] out UserGeneratedPhoto? photo) => (photo = creations.FindPhoto(uid)) is not null;
    public bool LoadUserCreationThumbnail(string uid, [NotNullWhen(true)] out UserGeneratedPhoto? thumbnail) => (thumbnail = creations.FindThumbnail(uid)) is not null;

    public static string? GetUserCreationFilePath(string? uid, bool thumbnail) => CreationPhotos.PathOf(uid, thumbnail);

    public IReadOnlyDictionary<int, MoskContentData> GetMoskContentData() => contents.All;
    public MoskContentData? GetMoskContentDataByUid(int uid) => contents.All.GetValueOrDefault(uid);
    public Dictionary<int, MoskContentData> GetMoskContentDataListByBundleId(string bundleId) => contents.CollectiblesOf(bundleId);
    public MoskContentData? GetMoskContentDataByContentIdentifier(string contentIdentifier) => contents.FindLast(contentIdentifier);
    public MoskContentData? GetMoskContentDataForCollectibleSeries(string skuNumber) => contents.FindFirst(skuNumber);
    public bool IsLatestWave(int waveNumber) => contents.IsLatestWave(waveNumber);

    public bool GetYesNoUserSetting(YesNoUserSettings setting)
    {
        var value = SavedValues.Number($"{setting}", 1) != 0;
        logger.Debug($"Getting Yes/No user setting. Setting: {setting}, value: {value}.");
        return value;
    }

    public void SetYesNoUserSetting(YesNoUserSettings setting, bool value)
    {
        SavedValues.Set($"{setting}", value ? 1 : 0);
        logger.Verbose($"Setting Yes/No user setting. Setting: {setting}, value: {value}.");
        SavedValues.Flush();
    }

    private static DateTime? Date(string text) => DateTimeUtility.StringToNullableDate(text);
}
