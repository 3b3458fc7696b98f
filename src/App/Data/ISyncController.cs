namespace App.Data;

/// <param name="IsLocalOutdated">Whether the cloud had data that this device did not have.</param>
/// <param name="Success">Whether the cloud now has all data of this device.</param>
public sealed record AppStateSyncResult(bool IsLocalOutdated, bool Success)
{
    internal static readonly AppStateSyncResult NothingToSync = new(IsLocalOutdated: false, Success: true);
}

/// <summary>How a reset of all progress has ended.</summary>
public enum ResetResult
{
    Done,

    /// <summary>Nothing was deleted: this device's files cannot be written, so that the next start would bring everything back.</summary>
    NotWritable,

    /// <summary>Nothing was deleted: the account's progress could not be read as a whole.</summary>
    NotReached,

    /// <summary>Perhaps the account was emptied, and only the answer is missing. The next sync then also empties this device.</summary>
    Unclear,
}

/// <summary>
/// Synchronizes the signed-in user's progress between all devices. Without an account every call succeeds immediately. Each sync merges, so
/// it makes no difference whether one follows a sign-in.
/// </summary>
public interface ISyncController
{
    /// <summary>The result of the last full sync.</summary>
    SyncState SyncState { get; }

    /// <summary>Starts a sync of all data unless one is already running.</summary>
    /// <param name="onChange">Called if local progress changed.</param>
    void SyncAll(bool isLoginSync, Action? onChange);
    Task<AppStateSyncResult> SyncCoinCount();
    Task<AppStateSyncResult> SyncRacingStats();
    Task<AppStateSyncResult> SyncTrainingState();
    Task<AppStateSyncResult> SyncFavoriteState(bool isLoginSync);

    /// <summary>Deletes the progress in the cloud, but not on this device.</summary>
    /// <param name="onChange">Called if any data was deleted.</param>
    /// <returns><see cref="ResetResult.Done"/> also without an account.</returns>
    Task<ResetResult> ResetProgress(Action? onChange);
}
