namespace App.Data;

/// <summary>How the last full sync with the cloud went.</summary>
public enum SyncResult
{
    /// <summary>None has run since the start.</summary>
    NotSynced = 0,
    InProgress = 1,
    Success = 2,
    Failure = 3,
}

/// <param name="SyncTimestamp">Local time at which this state began.</param>
public readonly record struct SyncState(SyncResult State, DateTime SyncTimestamp);
