namespace App.Data;

/// <summary>The state of the last full sync with the cloud.</summary>
public enum SyncResult
{
    /// <summary>No sync has run since the start.</summary>
    NotSynced = 0,
    InProgress = 1,
    Success = 2,
    Failure = 3,
}

/// <param name="SyncTimestamp">The local time at which this state began.</param>
public readonly record struct SyncState(SyncResult State, DateTime SyncTimestamp);
