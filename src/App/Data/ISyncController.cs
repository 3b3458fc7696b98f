namespace App.Data;

/// <param name="IsLocalOutdated">The cloud knew something that this device did not.</param>
/// <param name="Success">The cloud now has what this device has.</param>
public sealed record AppStateSyncResult(bool IsLocalOutdated, bool Success)
{
    internal static readonly AppStateSyncResult NothingToSync = new(IsLocalOutdated: false, Success: true);
}

/// <summary>Keeps the signed-in user's progress on all devices alike. Without an account everything succeeds at once.</summary>
public interface ISyncController
{
    /// <summary>How the last full sync went.</summary>
    SyncState SyncState { get; }

    /// <summary>Starts a sync of everything unless one is running.</summary>
    /// <param name="onChange">Called if local progress changed.</param>
    void SyncAll(bool isLoginSync, Action? onChange);
    Task<AppStateSyncResult> SyncCoinCount();
    Task<AppStateSyncResult> SyncRacingStats();
    Task<AppStateSyncResult> SyncTrainingState();

    /// <summary>Merges only after a sign-in; otherwise the cloud takes this device's favourites.</summary>
    Task<AppStateSyncResult> SyncFavoriteState(bool isLoginSync);

    /// <summary>Empties the cloud, not this device.</summary>
    /// <param name="onChange">Called if anything was emptied.</param>
    /// <returns>Whether nothing is left there, as without an account.</returns>
    Task<bool> ResetProgress(Action? onChange);
}
