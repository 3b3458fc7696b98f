using System.Diagnostics.CodeAnalysis;
using App.Data.Serialization;
using App.Data.UserCreations;
using App.Data.UserData;
using App.Sets;
using App.FigureManagement;
using App.UI.Community;
using App.ZORV;
using Engine.Storage;
using Engine.Time;
using Foundation.Logging;
using Newtonsoft.Json.Linq;

namespace App.Data;

/// <summary>The user's files, settings and progress. The sets and the saved creations have files of their own.</summary>
public sealed partial class DataManager : IDataManager
{
    public const int UserStateVersion = UserStateStore.CurrentVersion;
    public const int UserCreationDataVersion = 7;

    private const int LastOldUserStateVersion = 9;

    private readonly IMoskLogger logger = new MoskLogger<DataManager>();
    private readonly string persistentUserStateFilename, persistentUserCreationDataFilename;
    private readonly ISerializer<UserStateStore> userStateSerializer;
    private readonly ISerializer<UserCreationDataStore> userCreationDataSerializer;
    private readonly IFigureModelManager figureModelManager;
    private readonly ZORVLauncher zorvLauncher;
    private readonly OrderedDictionary<int, MoskContentData> loadedMoskContentData = [];

    private UserStateStore? userStateStore;
    private bool hasUnsavedState;
    private UserCreationDataStore? userCreationDataStore;

    public DataManager(
        string persistentUserStateFilename, string persistentUserCreationDataFilename, ISerializer<UserStateStore> userStateSerializer,
        ISerializer<UserCreationDataStore> userCreationDataSerializer, IFigureModelManager figureModelManager, ZORVLauncher zorvLauncher)
    {
        this.persistentUserStateFilename = persistentUserStateFilename;
        this.persistentUserCreationDataFilename = persistentUserCreationDataFilename;
        this.userStateSerializer = userStateSerializer;
        this.userCreationDataSerializer = userCreationDataSerializer;
        this.figureModelManager = figureModelManager;
        this.zorvLauncher = zorvLauncher;
        LoadMoskContentData();
        figureModelManager.TagIdSubscription.Subscribe((_, tag) =>
        {
            if (UserState.AddTagScanned((int)tag)) SaveUserState();
        });
    }

    public event Action<string>? OnSkuAddedToDigitalCollection;
    public event Action<string>? OnSkuRemovedFromDigitalCollection;
    public event Action<string>? OnSkuUnboxed;
    public event Action? OnExerciseStateChanged;
    public event Action<int>? OnCoinCountChanged;
    public event Action<RacingStats>? OnRacingStatsChanged;
    public event Action? OnExerciseCompleted;

    // Whoever comes first has the file read: a save before that would write an empty state over it.

    private UserStateStore UserState
    {
        get
        {
            if (userStateStore is null) LoadUserState();
            return userStateStore;
        }
    }

    private UserCreationDataStore UserCreationData
    {
        get
        {
            if (userCreationDataStore is null) LoadUserCreationDataStore();
            return userCreationDataStore;
        }
    }

    public bool SaveUserState()
    {
        UserState.PrepareForSave();
        try
        {
            userStateSerializer.Save(UserState, persistentUserStateFilename, Folders.Data);
        }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException)
        {
            // The disk is full, perhaps. The child plays on, and the next save may succeed.
            logger.Error("The user state could not be saved.", error);
            hasUnsavedState = true;
            return false;
        }
        hasUnsavedState = false;
        logger.Debug("Saved user state.");
        return true;
    }

    [MemberNotNull(nameof(userStateStore))]
    public void LoadUserState()
    {
        // What should be in the file by now must not be lost with the rest.
        if (hasUnsavedState && userStateStore is not null && !SaveUserState()) return;
        userStateStore = Read(persistentUserStateFilename, LoadAndMigrate) ?? userStateStore ?? new();
        logger.Debug("Loaded user state.");
        if (hasUnsavedState) SaveUserState();
    }

    private UserStateStore? LoadAndMigrate()
    {
        // What stands under one key has changed its form between versions.
        if (userStateSerializer.LoadOverwrite<UserStateUpdater.AnyUserStateStore>(persistentUserStateFilename, Folders.Data, null) is not { } found) return null;
        var store = found.UserStateVersion <= LastOldUserStateVersion
            ? Migrate(found.UserStateVersion)
            : userStateSerializer.Load(persistentUserStateFilename, Folders.Data)!;
        store.ProcessPostLoad();
        return store;
    }

    private UserStateStore Migrate(int version)
    {
        logger.Info("User data is outdated and needs to be updated...");
        var old = userStateSerializer.LoadOverwrite<JObject>(persistentUserStateFilename, Folders.Data, null)!;
        var store = userStateSerializer.Deserialize(UserStateUpdater.MigrateLocalData(version, $"{old}"));
        hasUnsavedState = true;
        return store;
    }

    /// <summary>A file that nobody can read is set aside, and the app goes on as if there were none.</summary>
    private T? Read<T>(string filename, Func<T?> read) where T : class
    {
        try { return read(); }
        catch (Exception error)
        {
            logger.Error($"The file {filename} cannot be read.", error);
            SafeFile.SetAside(Path.Combine(Folders.Data, filename), error);
            return null;
        }
    }

    public void DeleteUserStateDataStore()
    {
        userStateSerializer.Delete(persistentUserStateFilename, Folders.Data);
        userStateStore = UserStateStore.InitResetUserStateStore();
        if (figureModelManager.IsFigureConnected) SetUserHasBeenConnectedToFigure();
    }

    public void ReloadUserData()
    {
        LoadUserState();
        LoadUserCreationDataStore();
    }

    public UserOnboardingProgressData UserOnboardingProgressData => UserState.UserOnboardingProgressData;

    public void UpdateUserProgression(UserOnboardingProgressData progress)
    {
        UserState.UpdateUserProgression(progress);
        SaveUserState();
    }

    public bool HasUserBeenConnectedToFigure() => UserOnboardingProgressData.HasUserBeenConnectedToFigure;

    public void SetUserHasBeenConnectedToFigure()
    {
        if (!HasUserBeenConnectedToFigure()) UpdateUserProgression(UserOnboardingProgressData with { HasUserBeenConnectedToFigure = true });
    }

    public void GetAppLaunchDetails(out int launchCount, out bool isFirstLaunchOfDay)
    {
        launchCount = UserState.IncrementAndGetLaunchCount();
        isFirstLaunchOfDay = UserState.GetLaunchTime().Date != Clock.LocalNow.Date;
        UserState.SetLaunchTimeToNow();
        SaveUserState();
    }

    public void SaveFigureInfo(FigureModelVersions versions)
    {
        UserState.AddFigureModelInfo(versions);
        SaveUserState();
    }

    public void AddToTotalCoinCount(int amount)
    {
        UserState.AddToTotalCoinCount(amount);
        OnCoinCountChanged?.Invoke(amount);
    }

    public void ResetTotalCoinCount()
    {
        UserState.ResetTotalCoinCount();
        OnCoinCountChanged?.Invoke(0);
    }

    public int GetTotalCoinCount() => UserState.GetTotalCoinCount();
    public int GetTotalCoinCountSinceLastSync() => UserState.GetTotalCoinCountSinceLastSync();
    public void ResetTotalCoinCountSinceLastSync() => UserState.ResetTotalCoinCountSinceLastSync();
    public void ReconcileTotalCoinCount(int remoteTotal) => UserState.ReconcileTotalCoins(remoteTotal);
    public CloudLedger CloudLedger => UserState.CloudLedger;
    public void OpenAccount(string id) => UserState.OpenAccount(id);
    public void SettleCoins(int amount) => UserState.SettleCoins(amount);

    public RacingStats GetRacingStats() => UserState.GetRacingStats();
    public void ReconcileRacingStats(RacingStats remote) => UserState.ReconcileRacingStats(remote);

    public void SaveRace(int raceCoins)
    {
        UserState.SaveRaceStats(raceCoins);
        OnRacingStatsChanged?.Invoke(GetRacingStats());
    }

    public void ResetRacingStats()
    {
        UserState.ResetRacingStats();
        OnRacingStatsChanged?.Invoke(new());
    }

    public int IncrementAndGetLevelPlayCount() => UserState.IncrementAndGetLevelPlayCount();

    public List<TrainingState> GetAllExercises() => UserState.GetAllExercises();
    public IEnumerable<TrainingState> GetCompletedExercises() => UserState.GetCompletedExercises();
    public void UpsertExercise(int uid, string completedTime, string removedTime) => UserState.UpsertExercise(uid, completedTime, removedTime);

    public void SetExerciseCompleted(int uid)
    {
        UserState.SetExerciseCompleted(uid);
        try { OnExerciseCompleted?.Invoke(); }
        finally { SaveUserState(); }
    }

    public List<float> GetScannedTags() => UserState.GetScannedTags();
    public List<string> GetReportedPosts() => UserState.GetReportedPosts();

    public void AddReportedPost(string postId)
    {
        UserState.AddReportedPost(postId);
        SaveUserState();
    }

    public bool AddFavoriteContent(string identifier, string creationTime)
    {
        if (!UserState.AddFavoriteContent(identifier, creationTime)) return false;
        FavoriteManager.OnFavoriteAdded.Publish(identifier);
        return true;
    }

    public bool RemoveFavoriteContent(string identifier)
    {
        if (!UserState.RemoveFavoriteContent(identifier)) return false;
        FavoriteManager.OnFavoriteRemoved.Publish(identifier);
        return true;
    }

    public void ClearRemovedFavorites() => UserState.ClearRemovedFavorites();
    public bool IsContentFavorite(string? identifier) => UserState.IsContentFavorite(identifier);
    public List<FavoriteState> GetFavorites() => UserState.GetFavorites();
    public List<string> GetRemovedFavorites() => UserState.GetRemovedFavorites();

    public DateTime GetParentalConsentRequestTime(string userId) => UserState.GetParentalConsentRequestTime(userId);
    public void SetParentalConsentRequestTime(string userId) => UserState.SetParentalConsentRequestTimeToNow(userId);
    public void SetLastWeeklyChallengeViewed(string id) => UserState.SetLastWeeklyChallengeViewed(id);
    public string GetLastWeeklyChallengeViewed() => UserState.GetLastWeeklyChallengeViewed();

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
}
