using System.Diagnostics.CodeAnalysis;
using App.Sets;
using App.FigureManagement;
using App.Utility;
using Engine.Time;
using Newtonsoft.Json;

namespace App.Data.UserData;

/// <summary>
/// All that the app remembers of its user but the saved creations. The names of the file's keys are given beside the
/// fields. Nothing here saves.
/// </summary>
public sealed class UserStateStore
{
    public const int CurrentVersion = 10;

    private const int MostLevelPlaysCounted = 3;

    [JsonProperty] internal int UserStateVersion;
    [JsonProperty("_introFlowCompleted")] private bool introFlowCompleted;
    [JsonProperty("_privacyPolicyAccepted")] private bool privacyPolicyAccepted;
    [JsonProperty("_haveUserBeenConnected")] private bool haveUserBeenConnected;
    [JsonProperty("_userHasLoggedInEver")] private bool userHasLoggedInEver;
    [JsonProperty("_hasShownStoreRatingPopUp")] private bool hasShownStoreRatingPopUp;
    [JsonProperty("_resolvedTutorialSteps")] private List<string>? resolvedTutorialSteps;
    [JsonProperty] private bool hasPeltoBeenOnboarded;
    [JsonProperty] private bool hasVarnoBeenOnboarded;
    [JsonProperty] private bool hasLirraBeenOnboarded;
    [JsonProperty] private bool hasUserBeenPreparedForNewBiomeScroller;
    [JsonProperty("serializedFigureModelVersionsList")] private List<FigureModelVersions> figureModelVersionsList = [];
    [JsonProperty("serializedDigitalCollection")] private List<DigitalCollectionState> digitalCollection = [];
    [JsonProperty("serializedBiomeState")] private List<BiomeState> biomeStates = [];
    [JsonProperty("_serializedExercisesCompleted")] private List<TrainingState> exerciseCollection = [];
    [JsonProperty("_serializedTagsScanned")] private List<float> tagsScanned = [];
    [JsonProperty("_serializedReportedPostIds")] private List<string> reportedPostIds = [];
    [JsonProperty("_serializedFavoriteStates")] private List<FavoriteState> favoriteStates = [];
    [JsonProperty("_removedFavoritesSinceLastSync")] private List<string> removedFavoritesSinceLastSync = [];
    [JsonProperty("_launchCount")] private int launchCount;
    [JsonProperty("_levelPlayCount")] private int levelPlayCount;
    [JsonProperty("_racingStats")] private RacingStats racingStats = new();
    [JsonProperty("_totalCoinCount")] private int totalCoinCount;
    [JsonProperty("_totalCoinCountSinceLastSync")] private int totalCoinCountSinceLastSync;
    [JsonProperty("_launchTime")] private string? launchTime;
    [JsonProperty("_parentalConsentRequestStates")] private List<ParentalConsentRequestState> parentalConsentRequestStates = [];
    [JsonProperty] private string? lastWeeklyChallengeViewed;
    [JsonProperty("_cloudLedger")] internal CloudLedger CloudLedger = new();

    /// <summary>Files of users without an account stay as older apps know them.</summary>
    public bool ShouldSerializeCloudLedger() => CloudLedger.IsInUse;

    /// <summary>After a reset nobody is led through the home field again.</summary>
    public static UserStateStore InitResetUserStateStore() => new() { hasUserBeenPreparedForNewBiomeScroller = true };

    public void PrepareForSave() => UserStateVersion = CurrentVersion;

    public void ProcessPostLoad()
    {
        // Of two favourites with one identifier the first counts.
        favoriteStates = [.. favoriteStates.DistinctBy(favorite => favorite.GetIdentifier())];
    }

    public UserOnboardingProgressData UserOnboardingProgressData => new()
    {
        HasUserSeenIntroVideo = introFlowCompleted,
        HasUserAcceptedPrivacyPolicy = privacyPolicyAccepted,
        HasUserBeenConnectedToFigure = haveUserBeenConnected,
        HasUserBeenLoggedIn = userHasLoggedInEver,
        HasUserSeenStoreRatingPopUp = hasShownStoreRatingPopUp,
        ResolvedTutorialSteps = resolvedTutorialSteps,
        HasPeltoBeenOnboarded = hasPeltoBeenOnboarded,
        HasVarnoBeenOnboarded = hasVarnoBeenOnboarded,
        HasLirraBeenOnboarded = hasLirraBeenOnboarded,
        HasUserBeenPreparedForNewBiomeScroller = hasUserBeenPreparedForNewBiomeScroller,
    };

    public void UpdateUserProgression(UserOnboardingProgressData progress)
    {
        introFlowCompleted = progress.HasUserSeenIntroVideo;
        privacyPolicyAccepted = progress.HasUserAcceptedPrivacyPolicy;
        haveUserBeenConnected = progress.HasUserBeenConnectedToFigure;
        userHasLoggedInEver = progress.HasUserBeenLoggedIn;
        hasShownStoreRatingPopUp = progress.HasUserSeenStoreRatingPopUp;
        resolvedTutorialSteps = progress.ResolvedTutorialSteps;
        hasPeltoBeenOnboarded = progress.HasPeltoBeenOnboarded;
        hasVarnoBeenOnboarded = progress.HasVarnoBeenOnboarded;
        hasLirraBeenOnboarded = progress.HasLirraBeenOnboarded;
        hasUserBeenPreparedForNewBiomeScroller = progress.HasUserBeenPreparedForNewBiomeScroller;
    }

    public int GetTotalCoinCount() => totalCoinCount;
    public int GetTotalCoinCountSinceLastSync() => totalCoinCountSinceLastSync;
    public void ResetTotalCoinCount() => totalCoinCount = 0;
    public void ResetTotalCoinCountSinceLastSync() => totalCoinCountSinceLastSync = 0;

    public void AddToTotalCoinCount(int amount)
    {
        totalCoinCount = (int)Math.Min((long)totalCoinCount + amount, int.MaxValue);
        totalCoinCountSinceLastSync += amount;
    }

    public void ReconcileTotalCoins(int remoteTotal) =>
        totalCoinCount = (int)Math.Clamp((long)remoteTotal + totalCoinCountSinceLastSync, totalCoinCount, int.MaxValue);

    /// <summary>Unsent coins go with the user to the next account; the others stay with the last one.</summary>
    public void OpenAccount(string id)
    {
        if (CloudLedger.AccountId == id) return;
        var isFirst = CloudLedger.AccountId.Length == 0;
        totalCoinCountSinceLastSync = Math.Max(0, totalCoinCountSinceLastSync + CloudLedger.Open(id));
        if (!isFirst) totalCoinCount = totalCoinCountSinceLastSync;
    }

    /// <summary>The cloud has these coins now; what came in while they were under way still waits.</summary>
    public void SettleCoins(int amount) => totalCoinCountSinceLastSync -= CloudLedger.Settle(amount);

    public RacingStats GetRacingStats() => racingStats;

    public void SaveRaceStats(int raceCoins)
    {
        var before = DateTimeUtility.StringToNullableDate(racingStats.LastRaceTimeStamp);
        racingStats.LastRaceCoins = raceCoins;
        racingStats.LastRaceTimeStamp = DateTimeUtility.DateToString(DateTimeUtility.After(Clock.UtcNow, before));
        racingStats.BestRaceCoins = Math.Max(racingStats.BestRaceCoins, raceCoins);
    }

    public void ResetRacingStats() => (racingStats.LastRaceCoins, racingStats.BestRaceCoins) = (0, 0);

    /// <summary>Keeps the best race of both, and the later one as the last.</summary>
    public void ReconcileRacingStats(RacingStats remote)
    {
        var local = racingStats;
        var (localTime, remoteTime) = (DateTimeUtility.StringToNullableDate(local.LastRaceTimeStamp), DateTimeUtility.StringToNullableDate(remote.LastRaceTimeStamp));
        var last = localTime is not null && (remoteTime is null || remoteTime <= localTime) ? local : remote;
        racingStats = new(last.LastRaceCoins, last.LastRaceTimeStamp, Math.Max(local.BestRaceCoins, remote.BestRaceCoins));
    }

    public int IncrementAndGetLevelPlayCount() => levelPlayCount = Math.Min(levelPlayCount + 1, MostLevelPlaysCounted);
    public int IncrementAndGetLaunchCount() => ++launchCount;
    public DateTime GetLaunchTime() => DateTimeUtility.FromGeneralText(launchTime);
    public void SetLaunchTimeToNow() => launchTime = DateTimeUtility.ToGeneralText(Clock.LocalNow);

    public List<float> GetScannedTags() => tagsScanned;
    public bool HasUserEverScannedTag(float tag) => tagsScanned.Contains(tag);

    public bool AddTagScanned(float tag)
    {
        if (HasUserEverScannedTag(tag)) return false;
        tagsScanned.Add(tag);
        return true;
    }

    public List<string> GetReportedPosts() => reportedPostIds;

    public void AddReportedPost(string postId)
    {
        if (!reportedPostIds.Contains(postId)) reportedPostIds.Add(postId);
    }

    public List<TrainingState> GetAllExercises() => exerciseCollection;
    public IEnumerable<TrainingState> GetCompletedExercises() => exerciseCollection.Where(exercise => IsExerciseCompleted(exercise.UID));
    public bool HasEverBeenInExercises(int uid) => FindExercise(uid) is not null;

    public bool IsExerciseCompleted(int uid) =>
        FindExercise(uid) is { CompletedTimestamp: { } completed } exercise && !(completed < exercise.RemovedTimestamp);

    /// <summary>Also forgets that the exercise was removed once.</summary>
    public void SetExerciseCompleted(int uid) =>
        UpsertExercise(new(uid, DateTimeUtility.After(Clock.UtcNow, FindExercise(uid)?.RemovedTimestamp, FindExercise(uid)?.CompletedTimestamp)));

    public void UpsertExercise(int uid, string completedTime, string removedTime) =>
        UpsertExercise(new(uid, DateTimeUtility.StringToNullableDate(completedTime), DateTimeUtility.StringToNullableDate(removedTime)));

    public void UpsertExercise(TrainingState exercise) => Upsert(exerciseCollection, each => each.UID == exercise.UID, exercise);

    public bool RemoveExerciseFromCompleted(int uid)
    {
        if (FindExercise(uid) is not { } exercise) return false;
        exercise.RemoveExercise();
        return true;
    }

    public List<FavoriteState> GetFavorites() => [.. favoriteStates];
    public List<string> GetRemovedFavorites() => [.. removedFavoritesSinceLastSync];
    public void ClearRemovedFavorites() => removedFavoritesSinceLastSync.Clear();
    public bool IsContentFavorite([NotNullWhen(true)] string? identifier) => favoriteStates.Exists(favorite => favorite.GetIdentifier() == identifier);

    public bool AddFavoriteContent(string identifier, string creationTime)
    {
        if (IsContentFavorite(identifier)) return false;
        favoriteStates.Add(new(identifier, creationTime));
        if (userHasLoggedInEver) removedFavoritesSinceLastSync.Remove(identifier);
        return true;
    }

    public bool RemoveFavoriteContent(string identifier)
    {
        if (favoriteStates.RemoveAll(favorite => favorite.GetIdentifier() == identifier) == 0) return false;
        if (userHasLoggedInEver) removedFavoritesSinceLastSync.Add(identifier);
        return true;
    }

    public ParentalConsentRequestState? GetParentalConsentRequestState(string userId) =>
        parentalConsentRequestStates.Find(state => state.GetUserID() == userId);

    public DateTime GetParentalConsentRequestTime(string userId) => GetParentalConsentRequestState(userId)?.GetRequestTime() ?? DateTime.MinValue;

    public void SetParentalConsentRequestTimeToNow(string userId)
    {
        if (GetParentalConsentRequestState(userId) is { } state) state.SetParentalConsentRequestTime();
        else parentalConsentRequestStates.Add(new(userId));
    }

    public IEnumerable<DigitalCollectionState> GetDigitalCollection() => digitalCollection;
    public bool HasEverBeenInDigitalCollection(string contentIdentifier) => FindSet(contentIdentifier) is not null;

    public bool IsInDigitalCollection(string contentIdentifier) => FindSet(contentIdentifier) is { } set && HoldsSinceRemoval(set.AddedTimestamp, set);
    public bool IsUnboxed(string contentIdentifier) => FindSet(contentIdentifier) is { } set && HoldsSinceRemoval(set.UnboxedTimestamp, set);

    public bool WasUnboxAnimationPlayed(string contentIdentifier) =>
        FindSet(contentIdentifier) is { } set && HoldsSinceRemoval(set.UnboxAnimationPlayedTimestamp, set);

    public bool IsPendingUnboxAnimation(string contentIdentifier)
    {
        if (FindSet(contentIdentifier) is not { } set || !HoldsSinceRemoval(set.UnboxedTimestamp, set)) return false;
        if (set.UnboxAnimationPlayedTimestamp is not { } played) return true;
        return set.RemovedTimestamp is not null && set.UnboxedTimestamp > played;
    }

    public DateTime? GetAddedToDigitalCollectionTime(string contentIdentifier) =>
        IsInDigitalCollection(contentIdentifier) ? FindSet(contentIdentifier)!.AddedTimestamp : null;

    public void AddSetToDigitalCollection(string contentIdentifier)
    {
        if (FindSet(contentIdentifier) is { } set) set.AddToCollection();
        else digitalCollection.Add(new(contentIdentifier, Clock.LocalNow));
    }

    public void RemoveFromDigitalCollection(string contentIdentifier) => FindSet(contentIdentifier)?.RemoveFromCollection();

    public void UnboxSet(string contentIdentifier)
    {
        if (FindSet(contentIdentifier) is { } set) set.Unbox();
        else digitalCollection.Add(new(contentIdentifier, Clock.LocalNow, unboxed: Clock.LocalNow));
    }

    public void MarkUnboxAnimationPlayed(string contentIdentifier)
    {
        if (FindSet(contentIdentifier) is { } set) set.MarkUnboxAnimationPlayed();
        else digitalCollection.Add(new(contentIdentifier, Clock.LocalNow, unboxed: Clock.LocalNow, unboxAnimationPlayed: Clock.LocalNow));
    }

    public void UpdateDigitalCollection(string contentIdentifier, string addedTime, string removedTime, string unboxedTime, string unboxAnimationTime) =>
        Upsert(digitalCollection, each => each.Sku == contentIdentifier, new(contentIdentifier,
            DateTimeUtility.StringToNullableDate(addedTime), DateTimeUtility.StringToNullableDate(removedTime),
            DateTimeUtility.StringToNullableDate(unboxedTime), DateTimeUtility.StringToNullableDate(unboxAnimationTime)));

    public IEnumerable<BiomeState> GetBiomeStates() => biomeStates;

    public void AddBiomeType(BiomeType biomeType)
    {
        if (!biomeStates.Exists(state => state.BiomeType == biomeType)) biomeStates.Add(new(biomeType, Clock.LocalNow));
    }

    public void RemoveBiomeType(BiomeType biomeType)
    {
        if (biomeStates.Find(state => state.BiomeType == biomeType) is { } state) biomeStates.Remove(state);
    }

    public void SetLastWeeklyChallengeViewed(string id) => lastWeeklyChallengeViewed = id;
    public string GetLastWeeklyChallengeViewed() => lastWeeklyChallengeViewed ?? "";

    /// <summary>The figure seen last stands last.</summary>
    public void AddFigureModelInfo(FigureModelVersions versions)
    {
        if (figureModelVersionsList.Find(each => each.DeviceId == versions.DeviceId) is { } old) figureModelVersionsList.Remove(old);
        figureModelVersionsList.Add(versions);
    }

    private static bool HoldsSinceRemoval(DateTime? time, DigitalCollectionState set) => time is not null && !(time < set.RemovedTimestamp);

    private static void Upsert<T>(List<T> list, Predicate<T> isSame, T item)
    {
        var place = list.FindIndex(isSame);
        if (place < 0) list.Add(item);
        else list[place] = item;
    }

    private TrainingState? FindExercise(int uid) => exerciseCollection.Find(exercise => exercise.UID == uid);
    private DigitalCollectionState? FindSet(string contentIdentifier) => digitalCollection.Find(set => set.Sku == contentIdentifier);
}
