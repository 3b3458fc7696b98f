namespace App.Creations;

/// <summary>What became of a creation, as its screens show it.</summary>
public enum SharingState
{
    LoggedOut,
    Unshared,

    /// <summary>A grown-up has not yet agreed to shared photos.</summary>
    AccountUpgradeNeeded,
    AwaitingApproval,
    ShareAccepted,
    ShareRejected,
    SharingFailed,
    SharingDisabled,
    AlreadySharedByAnotherAccount,

    /// <summary>Posted; the service knows how it stands.</summary>
    WaitingForBackend,
    Uploading,
    None,
}

public sealed record ModerationStatus(SharingState State, bool IsAppealed = false, IReadOnlyList<string>? Reasons = null)
{
    public IReadOnlyList<string> RejectionReasons => Reasons ?? [];
}
