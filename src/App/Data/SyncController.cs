using App.Data.CloudStates;
using App.Data.UserData;
using App.UI.Navigation;
using App.Utility;
using App.Utility.Login;
using App.ZEKORootFacades;
using Engine.Injection;
using Engine.Time;
using Foundation.Logging;
using Newtonsoft.Json.Linq;
using ServiceSdk.AppState;

namespace App.Data;

/// <summary>
/// Each kind of progress is fetched, merged into the local state and sent back. What a merge has changed is saved before
/// it is sent, so that a program that is killed or a connection that breaks costs nothing.
/// </summary>
public sealed partial class SyncController : ISyncController, IDisposable
{
    private const float TimeoutDuration = 10;

    private readonly IMoskLogger logger = new MoskLogger<SyncController>();
    private readonly IDataManager dataManager;
    private readonly ILoginUtility loginUtility;
    private readonly IAppStateServiceFacade appStateService;
    private readonly IProfileServiceFacade profileService;
    private readonly SyncTurns turns = new();
    private int authenticationChanges;
    private bool mergesFavorites, hasEnded;

    public SyncController(IDataManager dataManager, ILoginUtility loginUtility, IAppStateServiceFacade appStateService, IProfileServiceFacade profileService)
    {
        this.dataManager = dataManager;
        this.loginUtility = loginUtility;
        this.appStateService = appStateService;
        this.profileService = profileService;
        dataManager.OnSkuUnboxed += _ => Start(SyncDigitalCollection());
        dataManager.OnSkuAddedToDigitalCollection += _ => Start(SyncDigitalCollection());
        dataManager.OnSkuRemovedFromDigitalCollection += _ => Start(SyncDigitalCollection());
        dataManager.OnExerciseStateChanged += () => Start(SyncTrainingState());
        loginUtility.OnAuthenticationChanged += OnAuthenticationChanged;
    }

    public SyncState SyncState { get; private set; }

    /// <summary>Whoever comes next has read the files already: what is still under way must not write to them.</summary>
    public void Dispose()
    {
        hasEnded = true;
        authenticationChanges++;
    }

    public void SyncAll(bool isLoginSync, Action? onChange)
    {
        if (SyncState.State == SyncResult.InProgress) logger.Warning($"Sync is already in progress. Is authenticated: {loginUtility.IsAuthenticated}.");
        else SyncEverything(isLoginSync, onChange).Unawaited();
    }

    private async Task SyncEverything(bool isLoginSync, Action? onChange)
    {
        logger.Verbose("Syncing all progress.");
        SetState(SyncResult.InProgress);
        var changes = authenticationChanges;
        var results = await Task.WhenAll(
            Finish(SyncCoinCount()), Finish(SyncRacingStats()), Finish(SyncTrainingState()), Finish(SyncFavoriteState(isLoginSync)), Finish(SyncDigitalCollection()));
        if (hasEnded) return;
        var failures = results.Count(result => !result.Success);
        var isLocalOutdated = results.Any(result => result.IsLocalOutdated);
        if (failures == 0) logger.Debug($"Synced all progress. Local state outdated: {isLocalOutdated}.");
        else logger.Error($"Syncing all progress failed. Syncs failed: {failures}/{results.Length}.");
        if (isLocalOutdated)
        {
            // The start button waits for the end of the sync, so nobody's failure may keep it from coming.
            Guard.Run(() => dataManager.SaveUserState());
            if (onChange is not null) Guard.Run(onChange);
            Guard.Run(NavigationEventBus.OnSyncSucceeded.Publish);
        }
        SetState(failures == 0 ? SyncResult.Success : SyncResult.Failure);
        // Who has signed in meanwhile was refused.
        if (changes != authenticationChanges && loginUtility.IsAuthenticated) SyncAll(isLoginSync: true, onChange);
    }

    public Task<AppStateSyncResult> SyncCoinCount() => InTurn(StateSyncType.Coins, SyncCoins);
    public Task<AppStateSyncResult> SyncRacingStats() => InTurn(StateSyncType.RacingStats, SyncRaces);
    public Task<AppStateSyncResult> SyncTrainingState() => InTurn(StateSyncType.Training, SyncExercises);
    public Task<AppStateSyncResult> SyncDigitalCollection() => InTurn(StateSyncType.DigitalCollection, SyncSets);

    public Task<AppStateSyncResult> SyncFavoriteState(bool isLoginSync)
    {
        mergesFavorites |= isLoginSync;
        return InTurn(StateSyncType.Favorite, SyncFavorites);
    }

    private Task<AppStateSyncResult> InTurn(StateSyncType type, Func<Task<AppStateSyncResult>> sync) =>
        turns.Run(type, () => loginUtility.IsAuthenticated && !hasEnded ? sync() : Task.FromResult(AppStateSyncResult.NothingToSync));

    private async Task<AppStateSyncResult> SyncCoins()
    {
        logger.Verbose("Syncing State. State: Coin.");
        var remote = await BeginSync<MoskSyncCoinState>(StateSyncType.Coins);
        var shown = dataManager.GetTotalCoinCount();
        dataManager.OpenAccount(profileService.UserID);
        var (before, earned, ledger) = (dataManager.GetTotalCoinCount(), dataManager.GetTotalCoinCountSinceLastSync(), dataManager.CloudLedger);
        logger.Debug("Reconciling coin count with remote...");
        logger.Debug($"Coin count before reconciling:\ntotalCoinCountLocal={before}\ntotalCoinCountSinceLastsync={earned}\ntotalCoinCountRemote={remote?.Coins}\n");
        dataManager.ReconcileTotalCoinCount(ledger.Merge(remote?.Coins ?? 0, remote?.Earned, before - earned));
        var total = dataManager.GetTotalCoinCount();
        logger.Debug($"Coin count after reconciling:\ntotalCoinCountLocal={total}\n");
        var state = CreateMoskSyncCoinState(DataManager.UserStateVersion, total);
        state.Earned = ledger.Send(earned);
        // After a restart nobody would know that these coins may have arrived.
        if (!dataManager.SaveUserState()) return new(shown != total, Success: false);
        var succeeded = await EndSync(state, StateSyncType.Coins);
        if (succeeded && !hasEnded)
        {
            dataManager.SettleCoins(earned);
            dataManager.SaveUserState();
        }
        return new(shown != total, succeeded);
    }

    private async Task<AppStateSyncResult> SyncRaces()
    {
        logger.Verbose("Syncing State. State: RacingStats.");
        var remote = await BeginSync<MoskSyncRacingStatsState>(StateSyncType.RacingStats);
        var before = dataManager.GetRacingStats().Clone();
        if (remote is not null)
        {
            dataManager.ReconcileRacingStats(new(remote.LastRaceCoins, remote.LastRaceTimeStamp, remote.BestRaceCoins));
            dataManager.SaveUserState();
        }
        var merged = dataManager.GetRacingStats().Clone();
        var succeeded = await EndSync(CreateMoskSyncRacingStatsState(DataManager.UserStateVersion, merged), StateSyncType.RacingStats);
        return new(!merged.Equals(before), succeeded);
    }

    private async Task<AppStateSyncResult> SyncExercises()
    {
        logger.Verbose("Syncing state. State: Training.");
        var remote = await BeginSync<MoskSyncTrainingState>(StateSyncType.Training);
        if (remote is null)
        {
            logger.Verbose("Training State does not exist online for current user.");
            return AppStateSyncResult.NothingToSync;
        }
        var isMigrated = remote.UserStateVersion < DataManager.UserStateVersion;
        if (isMigrated) UserStateUpdater.MigrateVessaroTrainingState(remote);
        var isRemoteOutdated = IsRemoteOutdated(remote);
        var isLocalOutdated = UpsertLocalTrainingStates(remote);
        logger.Debug($"Merged Local and Remote Training States. Was data migrated: {isMigrated}, is remote outdated: {isRemoteOutdated}.");
        if (isLocalOutdated) dataManager.SaveUserState();
        var succeeded = !isMigrated && !isRemoteOutdated ||
            await EndSync(CreateMoskSyncTrainingState(DataManager.UserStateVersion, dataManager.GetAllExercises()), StateSyncType.Training);
        return new(isLocalOutdated, succeeded);
    }

    private bool IsRemoteOutdated(MoskSyncTrainingState remote) => dataManager.GetAllExercises().Exists(local =>
        remote.Exercises.Find(exercise => exercise.UID == local.UID) is not { } other ||
        CompareTimeStamps(Date(other.CompletedTimestamp), local.CompletedTimestamp).IsSecondLater ||
        CompareTimeStamps(Date(other.RemovedTimestamp), local.RemovedTimestamp).IsSecondLater);

    /// <summary>Whether the cloud had anything new.</summary>
    private bool UpsertLocalTrainingStates(MoskSyncTrainingState remote)
    {
        var isLocalOutdated = false;
        foreach (var other in remote.Exercises)
        {
            var local = dataManager.GetAllExercises().Find(exercise => exercise.UID == other.UID);
            var completed = CompareTimeStamps(local?.CompletedTimestamp, Date(other.CompletedTimestamp));
            var removed = CompareTimeStamps(local?.RemovedTimestamp, Date(other.RemovedTimestamp));
            isLocalOutdated |= local is null || completed.IsSecondLater || removed.IsSecondLater;
            dataManager.UpsertExercise(other.UID, completed.Text, removed.Text);
        }
        return isLocalOutdated;
    }

    private async Task<AppStateSyncResult> SyncFavorites()
    {
        logger.Verbose("Syncing state. State: Favorite.");
        // A merge that failed after the sign-in is made up for: this upload would end what the cloud has.
        var isLocalOutdated = (mergesFavorites || !dataManager.CloudLedger.HasFavoritesOf(profileService.UserID)) && await SyncFavoriteStateInitial();
        var state = CreateMoskSyncFavoriteState(DataManager.UserStateVersion, dataManager.GetFavorites());
        return new(isLocalOutdated, await EndSync(state, StateSyncType.Favorite));
    }

    /// <summary>Whether the cloud had favourites that this device neither has nor has just removed.</summary>
    private async Task<bool> SyncFavoriteStateInitial()
    {
        var remote = await BeginSync<MoskSyncFavoriteState>(StateSyncType.Favorite);
        mergesFavorites = false;
        if (remote is null) logger.Verbose("Favorite state does not exist online for current user.");
        var removed = dataManager.GetRemovedFavorites();
        var isLocalOutdated = false;
        foreach (var favorite in remote?.Favorites ?? [])
            if (!removed.Contains(favorite.Identifier)) isLocalOutdated |= dataManager.AddFavoriteContent(favorite.Identifier, favorite.CreationTime);
        dataManager.ClearRemovedFavorites();
        dataManager.CloudLedger.MarkFavoritesOf(profileService.UserID);
        dataManager.SaveUserState();
        return isLocalOutdated;
    }

    private async Task<AppStateSyncResult> SyncSets()
    {
        logger.Verbose("Syncing state. State: Digital Collection.");
        var remote = await BeginSync<MoskSyncDigitalCollectionState>(StateSyncType.DigitalCollection);
        var isLocalOutdated = false;
        foreach (var other in remote?.DigitalCollection ?? []) isLocalOutdated |= MergeSet(other);
        if (remote is null) logger.Verbose("Remote digital collection does not exist for current user!");
        else logger.Debug($"Merged local and remote digital collection. Was local outdated: {isLocalOutdated}.");
        if (isLocalOutdated) dataManager.SaveUserState();
        var state = CreateMoskSyncDigitalCollectionState(DataManager.UserStateVersion, dataManager.GetDigitalCollection());
        return new(isLocalOutdated, await EndSync(state, StateSyncType.DigitalCollection));
    }

    private bool MergeSet(SyncDigitalCollectionState other)
    {
        var local = dataManager.GetDigitalCollection().FirstOrDefault(set => set.Sku == other.Sku);
        var added = CompareTimeStamps(local?.AddedTimestamp, Date(other.AddedTimestamp));
        var removed = CompareTimeStamps(local?.RemovedTimestamp, Date(other.RemovedTimestamp));
        var unboxed = CompareTimeStamps(local?.UnboxedTimestamp, Date(other.UnboxedTimestamp));
        var played = CompareTimeStamps(local?.UnboxAnimationPlayedTimestamp, Date(other.UnboxAnimationTimestamp));
        dataManager.UpdateDigitalCollection(other.Sku, added.Text, removed.Text, unboxed.Text, played.Text);
        return local is null || added.IsSecondLater || removed.IsSecondLater || unboxed.IsSecondLater || played.IsSecondLater;
    }

    public async Task ResetProgress(Action? onChange)
    {
        logger.Verbose("Resetting all synced progress.");
        if (!loginUtility.IsAuthenticated)
        {
            logger.Verbose("Synced progress cannot be reset: Not logged in.");
            return;
        }
        var changes = authenticationChanges;
        await turns.Reset(async () =>
        {
            if (changes != authenticationChanges) throw new OperationCanceledException("The user has signed out or in since.");
            await SendResettingStates(onChange);
        });
    }

    private async Task SendResettingStates(Action? onChange)
    {
        var results = await Task.WhenAll(
            Send(CreateResettingMoskSyncCoinState(), StateSyncType.Coins),
            Send(CreateResettingMoskSyncRacingStatsState(), StateSyncType.RacingStats),
            Send(CreateResettingMoskSyncTrainingState(), StateSyncType.Training),
            Send(CreateResettingMoskSyncFavoriteState(), StateSyncType.Favorite),
            Send(CreateResettingMoskSyncDigitalCollectionState(), StateSyncType.DigitalCollection));
        if (results.All(isReset => isReset)) logger.Debug("All synced progress reset.");
        else logger.Error("Not all synced progress could be reset.");
        if (results.Contains(true)) onChange?.Invoke();
    }

    /// <summary>The cloud's state, if it has one.</summary>
    private async Task<T?> BeginSync<T>(StateSyncType type) where T : SynchronizedUserState, new()
    {
        logger.Verbose($"Downloading state. State: {type}.");
        var changes = authenticationChanges;
        var model = await appStateService.DownloadState(StateSyncTypeToString(type), TimeoutDuration);
        logger.Verbose($"Downloaded state. State: {type}");
        // One user's progress must not reach the next one's.
        if (changes != authenticationChanges) throw new OperationCanceledException("The user has signed out or in since.");
        return CreateUserStateObject<T>(model);
    }

    private async Task<bool> EndSync(SynchronizedUserState state, StateSyncType type)
    {
        logger.Verbose($"Uploading state. State: {type}.");
        var succeeded = await Send(state, type);
        if (succeeded) logger.Verbose($"Uploaded state. State: {type}.");
        else logger.Error($"Uploading state. State: {type}.");
        return succeeded;
    }

    private Task<bool> Send(SynchronizedUserState state, StateSyncType type) =>
        appStateService.UpdateState(StateSyncTypeToString(type), JObject.FromObject(state), TimeoutDuration);

    /// <summary>The later of two times; of two alike the first.</summary>
    private static (string Text, bool IsSecondLater) CompareTimeStamps(DateTime? first, DateTime? second)
    {
        var isSecondLater = second is not null && !(second <= first);
        return (DateTimeUtility.DateToString(isSecondLater ? second : first), isSecondLater);
    }

    private static DateTime? Date(string text) => DateTimeUtility.StringToNullableDate(text);

    private void Start(Task<AppStateSyncResult> sync) => Finish(sync).Unawaited();

    /// <summary>A sync that could not be made is a failed one.</summary>
    private async Task<AppStateSyncResult> Finish(Task<AppStateSyncResult> sync)
    {
        try { return await sync; }
        catch (Exception error)
        {
            logger.Warning($"A sync has failed: {error.Message}");
            return new(IsLocalOutdated: false, Success: false);
        }
    }

    private void OnAuthenticationChanged(bool isAuthenticated)
    {
        authenticationChanges++;
        if (isAuthenticated) SyncAll(isLoginSync: true, onChange: null);
    }

    private void SetState(SyncResult result)
    {
        SyncState = new(result, Clock.LocalNow);
        Guard.Run(NavigationEventBus.OnSyncUpdated.Publish, SyncState);
    }
}

internal sealed class SyncInstaller : Installer
{
    public override void InstallBindings() => Bind<SyncController>().ToInterfaces().AtOnce();
}
