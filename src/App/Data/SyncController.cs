using App.AccountService;
using App.Data.CloudStates;
using App.Data.UserData;
using App.Utility;
using Engine.Injection;
using Engine.Time;
using Foundation.Logging;
using Newtonsoft.Json.Linq;

namespace App.Data;

/// <summary>
/// Synchronizes every <see cref="ISyncedRoom"/> with the cloud: its state is downloaded, merged and uploaded. Merged data is
/// saved before the upload, so that nothing is lost if the program is killed or the connection breaks.
/// </summary>
public sealed class SyncController : ISyncController, IInitialize, IDisposable
{
    private const float TimeoutDuration = 10;

    private readonly IMoskLogger logger = new MoskLogger<SyncController>();
    private readonly UserStateFile file;
    private readonly OwnerRoom owners;
    private readonly ISyncedRoom[] rooms;
    private readonly ILoginUtility loginUtility;
    private readonly IAppStateServiceFacade appStateService;
    private readonly IProfileServiceFacade profileService;
    private readonly SyncTurns turns;
    private readonly SyncRetry retry;
    private int authenticationChanges;
    private bool hasEnded;

    public SyncController(
        UserStateFile file, OwnerRoom owners, IEnumerable<ISyncedRoom> rooms, ILoginUtility loginUtility,
        IAppStateServiceFacade appStateService, IProfileServiceFacade profileService)
    {
        this.file = file;
        this.owners = owners;
        this.rooms = [.. rooms];
        this.loginUtility = loginUtility;
        this.appStateService = appStateService;
        this.profileService = profileService;
        turns = new(this.rooms);
        retry = new(SyncAgain);
        foreach (var room in this.rooms) room.SyncWanted += () => Finish(Sync(room)).Unawaited();
        loginUtility.OnAuthenticationChanged += OnAuthenticationChanged;
        loginUtility.SigningOut += SendEverything;
    }

    public SyncState SyncState { get; private set; }

    /// <summary>Starts a sync for a user who signed in before this class could listen for it.</summary>
    public void Initialize()
    {
        ShowOwner();
        if (loginUtility.IsAuthenticated) SyncAll(isLoginSync: true, onChange: null);
    }

    /// <summary>Prevents running syncs from writing to the files, which the next instance has already read.</summary>
    public void Dispose()
    {
        hasEnded = true;
        authenticationChanges++;
        retry.Dispose();
    }

    public void SyncAll(bool isLoginSync, Action? onChange)
    {
        if (SyncState.State == SyncResult.InProgress)
            logger.Warning($"Sync is already in progress. Is authenticated: {loginUtility.IsAuthenticated}.");
        else SyncEverything(onChange).Unawaited();
    }

    private async Task SyncEverything(Action? onChange)
    {
        logger.Verbose("Syncing all progress.");
        SetState(SyncResult.InProgress);
        var changes = authenticationChanges;
        var results = await Task.WhenAll(rooms.Select(room => Finish(Sync(room))));
        if (hasEnded) return;
        var failures = results.Count(result => !result.Success);
        var isLocalOutdated = results.Any(result => result.IsLocalOutdated);
        if (failures == 0) logger.Debug($"Synced all progress. Local state outdated: {isLocalOutdated}.");
        else logger.Error($"Syncing all progress failed. Syncs failed: {failures}/{results.Length}.");
        if (isLocalOutdated) TellChange(onChange);
        SetState(failures == 0 ? SyncResult.Success : SyncResult.Failure);
        // If the user signed in during this sync, the sync for that sign-in was refused and is started now.
        if (changes != authenticationChanges && loginUtility.IsAuthenticated) SyncAll(isLoginSync: true, onChange);
    }

    private void TellChange(Action? onChange)
    {
        // The start button waits for the end of the sync, so an error in a listener must not prevent it.
        Guard.Run(() => file.Save());
        if (onChange is not null) Guard.Run(onChange);
        Guard.Run(NavigationEventBus.OnSyncSucceeded.Publish);
    }

    /// <summary>Repeats failed syncs. After that a full sync shows the user that everything has arrived.</summary>
    private async Task SyncAgain(IReadOnlyList<ISyncedRoom> failed)
    {
        var results = await Task.WhenAll(failed.Select(room => Finish(Sync(room))));
        if (hasEnded) return;
        if (results.Any(static result => result.IsLocalOutdated)) TellChange(onChange: null);
        if (SyncState.State == SyncResult.Failure && results.All(static result => result.Success)) SyncAll(isLoginSync: false, null);
    }

    /// <summary>Sends the user's progress before a sign-out; what does not arrive waits on this device.</summary>
    private async Task SendEverything()
    {
        owners.CountCoins();
        await Task.WhenAll(rooms.Select(room => Finish(Sync(room))));
    }

    public Task<AppStateSyncResult> SyncCoinCount() => Sync(Find<CoinRoom>());
    public Task<AppStateSyncResult> SyncRacingStats() => Sync(Find<RaceRoom>());
    public Task<AppStateSyncResult> SyncTrainingState() => Sync(Find<TrainingRoom>());

    public Task<AppStateSyncResult> SyncFavoriteState(bool isLoginSync) => Sync(Find<FavoriteRoom>());

    private ISyncedRoom Find<T>() where T : ISyncedRoom => rooms.OfType<T>().First();

    private Task<AppStateSyncResult> Sync(ISyncedRoom room) =>
        turns.Run(room, () => retry.Watch(room,
            loginUtility.IsAuthenticated && !hasEnded ? FetchMergeAndSend(room) : Task.FromResult(AppStateSyncResult.NothingToSync)));

    private async Task<AppStateSyncResult> FetchMergeAndSend(ISyncedRoom room)
    {
        logger.Verbose(room.Type.Opening);
        ShowOwner();
        var merged = room.Merge(await BeginSync(room));
        var state = merged.IsRemoteOutdated ? room.MakeState() : null;
        if (!file.SaveChanges() && room.MustBeSavedFirst) return new(merged.IsLocalOutdated, Success: false);
        if (state is null) return new(merged.IsLocalOutdated, Success: true);
        var succeeded = await EndSync(room, state);
        if (succeeded && !hasEnded) room.HasArrived();
        return new(merged.IsLocalOutdated, succeeded);
    }

    public async Task<ResetResult> ResetProgress(Action? onChange)
    {
        logger.Verbose("Resetting all synced progress.");
        if (!loginUtility.IsAuthenticated)
        {
            logger.Verbose("Synced progress cannot be reset: Not logged in.");
            return ResetResult.Done;
        }
        var changes = authenticationChanges;
        ResetResult[] results = [];
        await turns.Reset(async () =>
        {
            RequireNoChangeSince(changes);
            ShowOwner();
            // A reset also concerns what only other devices have sent: nothing is deleted as long as that is unknown.
            if ((await Task.WhenAll(rooms.Select(room => Learn(room, changes)))).Contains(false)) return;
            results = await Task.WhenAll(rooms.Select(Empty));
            RequireNoChangeSince(changes);
            if (!results.Contains(ResetResult.Done)) return;
            foreach (var room in rooms) room.HasBeenReset();
            file.SaveChanges();
        });
        if (results.Length > 0 && results.All(static result => result == ResetResult.Done)) logger.Debug("All synced progress reset.");
        else logger.Error("Not all synced progress could be reset.");
        if (!results.Contains(ResetResult.Done)) return results.Length > 0 ? ResetResult.Unclear : ResetResult.NotReached;
        // A later sync also resets what could not be reached.
        foreach (var (room, result) in rooms.Zip(results)) if (result != ResetResult.Done) Finish(Sync(room)).Unawaited();
        onChange?.Invoke();
        return ResetResult.Done;
    }

    /// <summary>Adds what the cloud has to the room; false if that cannot be reached.</summary>
    private async Task<bool> Learn(ISyncedRoom room, int changes)
    {
        try
        {
            var remote = await BeginSync(room);
            RequireNoChangeSince(changes);
            room.Merge(remote);
            return true;
        }
        catch (Exception error) when (error is not OperationCanceledException)
        {
            RequireNoChangeSince(changes);
            logger.Warning($"{room.Type.Name} could not be reset: {error.Message}");
            return false;
        }
    }

    /// <summary>Empties the room's state in the cloud, perhaps even if no answer comes.</summary>
    private async Task<ResetResult> Empty(ISyncedRoom room)
    {
        var state = room.MakeEmptyState();
        try { return await Send(room, state) ? ResetResult.Done : ResetResult.Unclear; }
        catch (Exception error) when (error is not OperationCanceledException)
        {
            logger.Warning($"{room.Type.Name} could not be reset: {error.Message}");
            return ResetResult.Unclear;
        }
    }

    /// <summary>Ends a reset whose user has signed out: the device now shows nobody's progress, or another user's.</summary>
    private void RequireNoChangeSince(int changes)
    {
        if (changes != authenticationChanges) throw new OperationCanceledException("The user has signed out or in since.");
    }

    /// <summary>
    /// Downloads the room's state. Returns null if the stored state is empty, and an empty object if the service has no
    /// entry.
    /// </summary>
    private async Task<string?> BeginSync(ISyncedRoom room)
    {
        logger.Verbose($"Downloading state. State: {room.Type.Name}.");
        var model = await appStateService.DownloadState(room.Type.StateName, TimeoutDuration);
        logger.Verbose($"Downloaded state. State: {room.Type.Name}");
        if (hasEnded) throw new OperationCanceledException("The next instance has read the files.");
        if (model.Content is null) logger.Info("AppStateModel.Content was null, returning default object.");
        if (model.Content?.TryGetValue("content", out var content) != true) return "{}";
        return $"{content}" is { Length: > 0 } text ? text : null;
    }

    private async Task<bool> EndSync(ISyncedRoom room, SynchronizedUserState state)
    {
        logger.Verbose($"Uploading state. State: {room.Type.Name}.");
        state.UserStateVersion = UserStateStore.CurrentVersion;
        var succeeded = await Send(room, state);
        if (succeeded) logger.Verbose($"Uploaded state. State: {room.Type.Name}.");
        else logger.Error($"Uploading state. State: {room.Type.Name}.");
        return succeeded;
    }

    private Task<bool> Send(ISyncedRoom room, SynchronizedUserState state)
    {
        state.Timestamp = DateTimeUtility.ToGeneralText(Clock.UtcNow);
        return appStateService.UpdateState(room.Type.StateName, JObject.FromObject(state), TimeoutDuration);
    }

    /// <summary>Converts an exception into a failed result.</summary>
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
        ShowOwner();
        if (!isAuthenticated) return;
        SyncAll(isLoginSync: true, onChange: null);
    }

    /// <summary>Shows the progress of the user who is signed in, and keeps that of others for them.</summary>
    private void ShowOwner()
    {
        BuildingProgress.Divide(owners.Known, owners.Shown, account => CollectionRoom.SetsOf(account, owners));
        if (!loginUtility.IsAuthenticated)
        {
            BuildingProgress.SignOut(owners.Shown);
            owners.SignOut();
        }
        else if (profileService.HasUserProfile)
        {
            BuildingProgress.SignIn(profileService.UserID);
            if (owners.SignIn(profileService.UserID)) Guard.Run(NavigationEventBus.OnOwnerChanged.Publish);
            owners.SetName(profileService.UserID, profileService.DisplayName);
        }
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
